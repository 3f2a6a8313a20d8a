/*
 * Plays the explosion of a bomb and decides when each chained command of its destruction runs.
 * DoCommand resets the shared state, `_command` and `_isReleased`, and then awaits the Explode of
 * the concrete behaviour. Explode shows the effects and calls Release for each consequence whose
 * moment has come. Finish then releases whatever is left, so an Explode may leave commands to it
 * but has to wait for those that need their own timing. Durations are mostly divided by Speed(),
 * and distances are measured between the places that the grid returns for slots.
 */
#include "battle/scene/bombs/destroy_bomb_behaviours.h"

#include <algorithm>

#include "app/contract/audio.h"
#include "app/contract/service_locator.h"
#include "app/contract/sounds.h"
#include "battle/engine/bombs/bombs.h"
#include "battle/engine/core/commands_gatherer.h"
#include "battle/engine/grid/battle_grid.h"
#include "battle/scene/bombs/bomb_blast.h"
#include "battle/scene/grid/vantic_grid.h"
#include "battle/scene/items/item_picture.h"
#include "battle/scene/screen/vantic_game_controller.h"
#include "platform/fields/class_info.h"
#include "platform/frame/runtime.h"
#include "ui/toolkit/configs/battle_configs.h"

namespace Brannick::BattleScene {

namespace {

using Direction = DestroyDiodeBombBehaviour::RocketPartDirection;
using Platform::Vector2;

const Platform::Registered<DestroyDiodeBombBehaviour, DestroyRadialBombBehaviour,
                           DestroySmallCrossBombBehaviour, DestroyColorBombBehaviour,
                           DestroyGiantColorBombBehaviour>
    registered;

constexpr float kCell = VanticGrid::kSlotSize;
constexpr float kBlastTime = 0.42F;

// Returns nullopt if both slots are the same, or in different rows and columns.
std::optional<Direction> DirectionTo(Battle::Point2Int from, Battle::Point2Int to) {
  if (from == to) return std::nullopt;
  if (from.X == to.X) return to.Y > from.Y ? Direction::Down : Direction::Up;
  if (from.Y == to.Y) return to.X > from.X ? Direction::Right : Direction::Left;
  return std::nullopt;
}

// Any bomb that is neither horizontal nor vertical counts as a cross. The first pass adds four
// parts that start at the bomb itself, and only a BigCrossBomb goes on to the rows and columns
// beside it, which makes twelve parts.
std::vector<DestroyDiodeBombBehaviour::RocketPartData> PartsOf(const Battle::ItemBase& bomb) {
  using enum Direction;
  if (bomb.Is<Battle::HorizontalBomb>()) return {{Left}, {Right}};
  if (bomb.Is<Battle::VerticalBomb>()) return {{Up}, {Down}};
  std::vector<DestroyDiodeBombBehaviour::RocketPartData> parts;
  for (const int32_t aside : {0, -1, 1}) {
    for (const Direction along : {Left, Right})
      parts.push_back({along, {0, aside}});
    for (const Direction along : {Up, Down})
      parts.push_back({along, {aside, 0}});
    if (!bomb.Is<Battle::BigCrossBomb>()) break;
  }
  return parts;
}

// The look has to be set on every use, because it replaces all fields, including those that the
// caller leaves at their defaults.
void ShowBlast(VanticGrid& grid, Vector2 at, const BombBlast::Look& look,
               float seconds = kBlastTime) {
  auto& blast = GridEffect::Take<BombBlast>(grid.EffectsContainer());
  blast.SetLook(look);
  blast.Play(at, seconds);
}

}  // namespace

// While no command is running, the behaviour counts as over, so IsDestroyAnimationEnded doesn't
// hold anything up before the first explosion.
void DestroyBombBehaviourBase::Init(VanticItemBase& vanticItem) {
  _isOver = true;
  WaitForEndAnimationBehaviourBase::Init(vanticItem);
}

void DestroyBombBehaviourBase::Describe(Platform::Fields& fields) {
  WaitForEndAnimationBehaviourBase::Describe(fields);
  fields(FIELDS(_battleDestroyGridItemsAnimationsSpeedName));
  fields.Call("OnDestroyAnimationUnblockOtherAnimations",
              &DestroyBombBehaviourBase::OnDestroyAnimationUnblockOtherAnimations);
  fields.Call("OnDestroyAnimationEnded", &DestroyBombBehaviourBase::OnDestroyAnimationEnded);
}

Platform::Routine DestroyBombBehaviourBase::DoCommand(
    Battle::Ref<const Battle::CommandDestroyItem> command) {
  _command = command;
  // CommandsCount() is the size of this vector, so it has to match the chained commands before
  // Explode starts.
  _isReleased.assign(command->ChainedCommands->Size(), false);
  _isOver = false;
  // Declared before `exploding`, so it is destroyed after that routine.
  const Platform::Finally finish({this, &DestroyBombBehaviourBase::Finish});
  VanticItem().Animator().SetFloat(_battleDestroyGridItemsAnimationsSpeedName, Speed());
  Platform::Routine exploding = Explode();
  co_await exploding;
}

// Called from DoCommand's `finish` and from DoAfterCommandExecutionConfirmed. `_isOver` makes the
// second call do nothing, so the item retires once per explosion. The flag is set last, after the
// remaining commands have been started.
void DestroyBombBehaviourBase::Finish() {
  if (_isOver) return;
  VanticItem().Retire();
  ReleaseRest();
  _isOver = true;
}

void DestroyBombBehaviourBase::DoAfterCommandExecutionConfirmed(
    const Battle::CommandDestroyItem& /*command*/) {
  // Starts any commands that are still held back before the item goes back to its pool.
  Finish();
  VanticItem().ReturnToPool();
}

const Battle::CommandDestroyItem* DestroyBombBehaviourBase::DestructionAt(size_t index) const {
  return (*_command->ChainedCommands)[index].As<Battle::CommandDestroyItem>();
}

void DestroyBombBehaviourBase::Release(size_t index) {
  if (_isReleased[index]) return;
  // Marked before the command is played, so neither a later ReleaseRest nor a call made during
  // playback can play it twice.
  _isReleased[index] = true;
  CommandsManager().PlayInternalCommand(&(*_command->ChainedCommands)[index]);
}

void DestroyBombBehaviourBase::ReleaseOthers() {
  // The index is unsigned, so the loop tests it before decreasing it. Three commands are visited
  // as 2, 1, 0, and an empty list is skipped.
  for (size_t i = CommandsCount(); i-- > 0;) {
    if (!DestructionAt(i)) Release(i);
  }
}

void DestroyBombBehaviourBase::ReleaseRest() {
  for (size_t i = 0; i < CommandsCount(); ++i)
    Release(i);
}

float DestroyBombBehaviourBase::Speed() const {
  return Grid().VanticGameController().BattleSpeedConfig()->BattleDestroyGridItemsAnimationsSpeed();
}

Vector2 DestroyBombBehaviourBase::Place() const {
  return Grid().PlaceOf(_command->Position);
}

// Returns the items that the rocket parts destroy, sorted by distance. If an item lies in the way
// of several parts, its distance to the first of these parts counts.
auto DestroyDiodeBombBehaviour::TakeEntries() const -> std::vector<Entry> {
  std::vector<Entry> entries;
  for (size_t i = 0; i < CommandsCount(); ++i) {
    const auto* const destruction = DestructionAt(i);
    if (!destruction) continue;
    const auto part = std::ranges::find_if(_rocketPartsData, [&](const RocketPartData& data) {
      return DirectionTo(Command().Position + data.Offset, destruction->Position) == data.Direction;
    });
    if (part == _rocketPartsData.end()) continue;
    const Vector2 start = Grid().PlaceOf(Command().Position + part->Offset);
    entries.push_back({i, (Grid().PlaceOf(destruction->Position) - start).Length()});
  }
  std::ranges::stable_sort(entries, {}, &Entry::Distance);
  return entries;
}

Platform::Routine DestroyDiodeBombBehaviour::Explode() {
  _rocketPartsData = PartsOf(*VanticItem().Item());
  const std::vector<Entry> entries = TakeEntries();
  // Whatever no rocket part will reach is released at once, before the bomb swells. Otherwise it
  // would wait for Finish, after the last item has burst.
  for (size_t i = 0; i < CommandsCount(); ++i) {
    if (std::ranges::find(entries, i, &Entry::Index) == entries.end()) Release(i);
  }
  Platform::Routine swelling = PlayAnimation();
  co_await swelling;
  ShowBeams();
  // A single line has two parts and a cross has at least four.
  PlaySound(_rocketPartsData.size() > 2 ? Sounds::BlastCross : Sounds::BlastLine);
  const float speed = Speed() * _partSpeed;
  // One distance stands for all parts, since they start together and move equally fast. The
  // entries have to be sorted, because each one waits for those before it. At Speed() 1, an item
  // 270 units away bursts after (270 - 70) / 2000 = 0.1 seconds, rounded up to a frame, and
  // several items can burst in the same frame.
  float reached = _minDistance;
  for (const Entry& entry : entries) {
    while (entry.Distance > reached) {
      co_await Platform::NextFrame();
      reached += speed * Platform::Runtime::Current().Time().DeltaTime;
    }
    Release(entry.Index);
  }
}

// Draws one beam per row or column instead of one per part, since a beam spreads both ways. The
// twelve parts of a big cross give three rows and three columns. Next to the edge of the board,
// lines outside it are left out.
void DestroyDiodeBombBehaviour::ShowBeams() const {
  const Battle::Point2Int size = Grid().Grid().Size();
  std::vector<std::pair<bool, int32_t>> lines;  // for each line: whether it is a row, and its index
  for (const RocketPartData& part : _rocketPartsData) {
    const bool isRow = part.Direction == Direction::Left || part.Direction == Direction::Right;
    const int32_t line =
        isRow ? Command().Position.Y + part.Offset.Y : Command().Position.X + part.Offset.X;
    if (line < 0 || line >= (isRow ? size.Y : size.X)) continue;
    if (std::ranges::find(lines, std::pair(isRow, line)) != lines.end()) continue;
    lines.emplace_back(isRow, line);
    const Vector2 at = Grid().PlaceOf(isRow ? Battle::Point2Int{Command().Position.X, line}
                                            : Battle::Point2Int{line, Command().Position.Y});
    // The lower left and upper right slots. Places grow upwards while the grid's Y grows
    // downwards, so the last row is the lower one.
    const Vector2 lower = Grid().PlaceOf({0, size.Y - 1});
    const Vector2 upper = Grid().PlaceOf({size.X - 1, 0});
    auto& beam = GridEffect::Take<BombBeam>(Grid().EffectsContainer());
    const float back = isRow ? at.X - lower.X : at.Y - lower.Y;
    const float front = isRow ? upper.X - at.X : upper.Y - at.Y;
    const float seconds = kBlastTime / Speed();
    // The time a rocket part needs to the farther edge, as a fraction of the beam's duration, so
    // that the beam keeps pace with the bursting items. Speed() cancels out: 630 units give 630 /
    // 2000 / 0.42 = 0.75 at any speed. More than 840 units would exceed 1 and are limited to it.
    // The lower limit keeps BombBeam::Draw from dividing by 0 when both distances are 0.
    const float runTime = std::max(back, front) / (_partSpeed * Speed()) / seconds;
    beam.SetLook({.IsRow = isRow,
                  .Back = back + kCell * 0.4F,
                  .Front = front + kCell * 0.4F,
                  .Width = kCell * 0.86F,
                  .RunTime = std::clamp(runTime, 0.05F, 1.0F)});
    beam.Play(at, seconds);
  }
  ShowBlast(Grid(), Place(), {.Size = kCell * (lines.size() > 1 ? 1.25F : 0.85F)},
            kBlastTime / Speed());
}

// Releases no destruction itself. The items burst together when this routine ends and Finish
// releases the rest, which is right after the blast appears.
Platform::Routine DestroyRadialBombBehaviour::Explode() {
  PlaySound(Sounds::BlastRadial);
  ReleaseOthers();
  Platform::Routine swelling = PlayAnimation();
  co_await swelling;
  const auto* const bomb = VanticItem().Item()->As<Battle::RadialBomb>();
  // Half a cell for the bomb's own slot plus whole cells around it: a destroy radius of 1 gives
  // 1.5 cells. Bombs of other kinds that get this behaviour also count as 1.
  const float radius = (0.5F + static_cast<float>(bomb ? bomb->GetDestroyRadius() : 1)) * kCell;
  ShowBlast(Grid(), Place(), {.Size = radius * 0.75F, .RingRadius = radius * 1.15F},
            kBlastTime / Speed());
}

Platform::Routine DestroySmallCrossBombBehaviour::Explode() {
  PlaySound(Sounds::BlastCross);
  ReleaseOthers();
  std::optional<size_t> far;
  for (size_t i = 0; i < CommandsCount() && !far; ++i) {
    const auto* const destruction = DestructionAt(i);
    if (!destruction) continue;
    const int32_t x = destruction->Position.X - Command().Position.X;
    const int32_t y = destruction->Position.Y - Command().Position.Y;
    // The squared distance is 1 for a direct neighbour and 2 for a diagonal one, so the first item
    // that isn't a direct neighbour becomes the projectile's target.
    if (x * x + y * y > 1) far = i;
  }
  // Started without waiting, so that the flight and the swelling run side by side.
  if (far) StartRoutine(Fly(*far));
  Platform::Routine swelling = PlayAnimation();
  co_await swelling;
  ShowBlast(Grid(), Place(), {.Size = kCell * 1.25F}, kBlastTime / Speed());
  for (size_t i = 0; i < CommandsCount(); ++i) {
    // If `far` is empty, it differs from every index, so all commands are released here.
    if (i != far) Release(i);
  }
  // Without this wait the routine could end during the flight, and Finish would burst the target
  // before the bolt arrives.
  co_await Platform::WaitUntil([this, far] { return !far || IsReleased(*far); });
}

void DestroySmallCrossBombBehaviour::Describe(Platform::Fields& fields) {
  DestroyBombBehaviourBase::Describe(fields);
  fields(FIELDS(_projectileAnimationTime));
}

// Shows the projectile as a bolt of lightning. The bolt leaves as soon as the bomb begins to swell,
// and stays visible until its target has burst.
Platform::Routine DestroySmallCrossBombBehaviour::Fly(size_t index) {
  constexpr float kStay = 1.4F;
  // Unlike other animations, this flight gets slower at a higher battle speed, so that it remains
  // visible.
  const float seconds = _projectileAnimationTime * Speed();
  auto& bolt = GridEffect::Take<LightningEffect>(Grid().EffectsContainer());
  bolt.SetColor({1, 0.7F, 0.2F, 1});
  bolt.SetEndPosition(Grid().PlaceOf(DestructionAt(index)->Position) - Place());
  // The bolt plays 1.4 times as long as it flies, so growing takes 1 / 1.4 of its duration and
  // ends exactly when the target is released. A flight of 0.2 seconds is shown for 0.28.
  bolt.SetAnimation(1 / kStay);
  bolt.Play(Place(), seconds * kStay);
  co_await Platform::WaitSeconds(seconds);
  Release(index);
}

void DestroyColorBombBehaviour::Describe(Platform::Fields& fields) {
  DestroyBombBehaviourBase::Describe(fields);
  fields(FIELDS(_lightningDuration, _lightningDelayBetween, _additionalWaitTimeAfterAllLightning));
}

// The index must belong to the destruction of an item, because the result of DestructionAt is used
// unchecked.
void DestroyColorBombBehaviour::PlayBounce(size_t index, AnimationStateEnum state) const {
  CommandsManager().PlayInternalCommand(
      Grid().Grid().CommandsGatherer().Create<CommandBounceLightning>(
          DestructionAt(index)->ItemToDestroy(), state));
}

Platform::Routine DestroyColorBombBehaviour::Strike(size_t index, float delay,
                                                    float lightningTime) {
  co_await Platform::WaitSeconds(delay);
  const Vector2 at = Place();
  const auto* const bomb = VanticItem().Item()->As<Battle::ColorBomb>();
  auto& lightning = GridEffect::Take<LightningEffect>(Grid().EffectsContainer());
  lightning.SetColor(bomb ? ColorOf(bomb->Color()) : Platform::Color{1, 1, 1, 1});
  lightning.SetEndPosition(Grid().PlaceOf(DestructionAt(index)->Position) - at);
  // SetAnimation expects a fraction, so the grow time is divided by the bolt's whole duration.
  lightning.SetAnimation(_lightningDuration / Speed() / lightningTime);
  lightning.Play(at, lightningTime);
  co_await Platform::WaitSeconds(_lightningDuration);
  // Explode sends Stop to all items after the blast, so an item must not start to shake once the
  // explosion has begun.
  if (!_isExploding) PlayBounce(index, AnimationStateEnum::Start);
}

float DestroyColorBombBehaviour::CreateLightnings() {
  std::vector<size_t> struck;
  for (size_t i = 0; i < CommandsCount(); ++i) {
    const auto* const destruction = DestructionAt(i);
    if (destruction && destruction->ItemToDestroy()->Is<Battle::IColorBombReaction>()) {
      struck.push_back(i);
    }
  }
  const float delay = _lightningDelayBetween / Speed();
  const float charge = delay * static_cast<float>(struck.size()) +
                       (_lightningDuration + _additionalWaitTimeAfterAllLightning) / Speed();
  for (size_t i = 0; i < struck.size(); ++i) {
    const float start = delay * static_cast<float>(i);
    StartRoutine(Strike(struck[i], start, charge - start + 0.1F / Speed()));
  }
  return charge;
}

Platform::Routine DestroyColorBombBehaviour::Explode() {
  // Reset for each explosion, before the first Strike can read it.
  _isExploding = false;
  ReleaseOthers();
  VanticItem().Animator().SetTrigger("Charge");
  PlaySound(Sounds::BombCharge);
  co_await Platform::WaitSeconds(CreateLightnings());
  _isExploding = true;
  Platform::Routine swelling = PlayAnimation();
  co_await swelling;
  Services().AudioManager()->StopSound(AudioResource(std::string(Sounds::BombCharge)), this);
  PlaySound(Sounds::BlastColor);
  const bool isMerged = VanticItem().Item()->Is<Battle::ColorCrossBomb>();
  ShowBlast(
      Grid(), Place(),
      {.Size = kCell * 1.3F, .RingRadius = kCell * (isMerged ? 3.5F : 2.2F), .IsRainbow = true},
      kBlastTime / Speed());
  // Ends the shaking before this routine finishes and Finish releases the destructions.
  for (size_t i = 0; i < CommandsCount(); ++i) {
    if (DestructionAt(i)) PlayBounce(i, AnimationStateEnum::Stop);
  }
}

// Unlike its siblings, it doesn't release the other consequences early, so they wait for Finish
// along with any item that the circle hasn't reached.
Platform::Routine DestroyGiantColorBombBehaviour::Explode() {
  Platform::Routine swelling = PlayAnimation();
  co_await swelling;
  PlaySound(Sounds::BlastColor);
  const float seconds = _growTime / Speed();
  ShowBlast(Grid(), Place(),
            {.Size = kCell * 2.2F, .RingRadius = _destroyRadius, .IsRainbow = true}, seconds);
  float time = 0;
  while (time < seconds) {
    // Halfway through, `left` is 0.5 and the radius is 800 * 0.75 = 600. The match with the ring
    // relies on a StartRadius of 0 and on both using the same `seconds`.
    const float left = 1 - time / seconds;
    // The ring that BombBlast draws has the same radius, so items burst when it reaches them.
    const float radius = _destroyRadius * (1 - left * left);
    for (size_t i = 0; i < CommandsCount(); ++i) {
      const auto* const destruction = DestructionAt(i);
      if (!destruction || IsReleased(i)) continue;
      if ((Grid().PlaceOf(destruction->Position) - Place()).Length() <= radius) Release(i);
    }
    co_await Platform::NextFrame();
    time += Platform::Runtime::Current().Time().DeltaTime;
  }
}

// The first matching kind wins, so a special kind has to be tested before a more general one that
// it also belongs to. A kind that matches nothing gets the radial blast.
void AddDestroyBombBehaviour(Platform::GameObject& object, const Battle::ItemBase& bomb) {
  const auto& kind = bomb.Class();
  if (kind.Is(Battle::DiodeBomb::kClass) || kind.Is(Battle::CrossBomb::kClass)) {
    object.Add<DestroyDiodeBombBehaviour>();
  } else if (kind.Is(Battle::SmallCrossBomb::kClass)) {
    object.Add<DestroySmallCrossBombBehaviour>().SetProjectileTime(0.2F);
  } else if (kind.Is(Battle::GiantColorBomb::kClass)) {
    object.Add<DestroyGiantColorBombBehaviour>();
  } else if (kind.Is(Battle::ColorBomb::kClass)) {
    auto& behaviour = object.Add<DestroyColorBombBehaviour>();
    behaviour.SetTimes(0.2F, 0.06F, 0.15F);
    // A ColorCrossBomb causes further blasts, which have to wait until its own blast is over.
    behaviour.SetBlockingAction(kind.Is(Battle::ColorCrossBomb::kClass));
  } else {
    object.Add<DestroyRadialBombBehaviour>();
  }
}

}  // namespace Brannick::BattleScene
