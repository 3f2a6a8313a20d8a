#include "battle/scene/items/item_behaviours.h"

#include "app/contract/sounds.h"
#include "battle/engine/bombs/bombs_controller_config.h"
#include "battle/engine/core/battle_commands.h"
#include "battle/engine/core/commands_gatherer.h"
#include "battle/engine/grid/battle_grid.h"
#include "battle/scene/bombs/destroy_bomb_behaviours.h"
#include "battle/scene/grid/grid_effect.h"
#include "battle/scene/grid/vantic_grid.h"
#include "battle/scene/items/item_picture.h"
#include "battle/scene/screen/vantic_game_controller.h"
#include "platform/effects/texture.h"
#include "platform/fields/class_info.h"
#include "platform/ui/rect_transform.h"
#include "ui/toolkit/configs/battle_configs.h"

namespace Brannick::BattleScene {

namespace {

const Platform::Registered<DestroyItemBehaviour, DestroyItemWithStatesBehaviour,
                           RotateDiodeBombBehaviour, RemoveItemBehaviour, MoveItemBehaviour,
                           ReshuffleBehaviour, MergeBombBehaviour, ColorItemMatchBombBehaviour,
                           ColorItemMatchNoBombBehaviour, ImpulseItemBehaviour, WrongTapBehaviour,
                           ColorItemRefreshIconsBehaviour, CommandRefreshHintBehaviour,
                           BounceLightningBehaviour>
    registered;

const Ui::BattleSpeedConfig& SpeedsOf(const VanticItemBase& vanticItem) {
  return *vanticItem.VanticGrid().VanticGameController().BattleSpeedConfig();
}

constexpr auto kPicture = "Picture";

Platform::Curve Keys(std::string_view text) {
  Platform::Curve curve;
  ParseField(text, curve);
  return curve;
}

// Returns the animation clips of items. All items share them.
Platform::AnimatorTable ItemClips() {
  using Platform::AnimatorRule;
  using Platform::ClipTrack;
  Platform::AnimatorTable table;
  const auto scale = [](std::string_view x) {
    return std::vector<ClipTrack>{{.Object = kPicture,
                                   .Component = "RectTransform",
                                   .Field = "localScale.X",
                                   .Values = Keys(x)},
                                  {.Object = kPicture,
                                   .Component = "RectTransform",
                                   .Field = "localScale.Y",
                                   .Values = Keys(x)}};
  };
  const auto path = [](std::string behaviour, std::string_view keys) {
    return std::vector<ClipTrack>{
        {.Component = std::move(behaviour), .Field = "PositionNormalized", .Values = Keys(keys)}};
  };
  const auto add = [&](Platform::AnimationClip clip) {
    table.Rules.push_back(
        {.On = AnimatorRule::Cause::Trigger, .Name = clip.Name, .Clip = clip.Name});
    table.Clips.push_back(std::move(clip));
  };
  add({.Name = "ShowAnimation", .Duration = 0.2F, .Tracks = scale("0 0.3, 0.13 1.12, 0.2 1")});
  add({.Name = "Destroy",
       .Duration = 0.2F,
       .SpeedParameter = "BattleDestroyGridItemsAnimationsSpeed",
       .Tracks = scale("0 1, 0.05 1.18, 0.2 0"),
       .Events = {{.Time = 0.05F, .Operation = "OnDestroyAnimationUnblockOtherAnimations"},
                  {.Time = 0.2F, .Operation = "OnDestroyAnimationEnded"}}});
  // A bomb swells and vanishes. From then on, only its blast is visible.
  add({.Name = "Explode",
       .Duration = 0.14F,
       .SpeedParameter = "BattleDestroyGridItemsAnimationsSpeed",
       .Tracks = scale("0 1, 0.09 1.35, 0.1 0, 0.14 0"),
       .Events = {{.Time = 0.09F, .Operation = "OnDestroyAnimationUnblockOtherAnimations"},
                  {.Time = 0.14F, .Operation = "OnDestroyAnimationEnded"}}});
  add({.Name = "Charge",
       .Duration = 0.24F,
       .IsLooping = true,
       .Tracks = scale("0 1, 0.12 1.14, 0.24 1")});
  table.Rules.push_back(
      {.On = AnimatorRule::Cause::Trigger, .Name = "Explode", .Stops = {"Charge", "ShowHint"}});
  add({.Name = "BounceLightningStart",
       .Duration = 0.12F,
       .IsLooping = true,
       .Tracks = {{.Object = kPicture,
                   .Component = "RectTransform",
                   .Field = "localRotation",
                   .Values = Keys("0 0, 0.03 7, 0.09 -7, 0.12 0")}}});
  table.Rules.push_back({.On = AnimatorRule::Cause::Trigger,
                         .Name = "BounceLightningEnd",
                         .Stops = {"BounceLightningStart"}});
  add({.Name = "Rotate",
       .Duration = 0.16F,
       .SpeedParameter = "BattleDestroyGridItemsAnimationsSpeed",
       .Tracks = {{.Object = kPicture,
                   .Component = "RectTransform",
                   .Field = "localRotation",
                   .Values = Keys("0 0, 0.16 90")}},
       .Events = {{.Time = 0.16F, .Operation = "OnRotateAnimationEnded"}}});
  add({.Name = "Remove",
       .Duration = 0.14F,
       .Tracks = scale("0 1, 0.14 0"),
       .Events = {{.Time = 0.14F, .Operation = "OnRemoveAnimationEnded"}}});
  // The item speeds up, lands and bounces a little.
  add({.Name = "Move",
       .Duration = 0.28F,
       .SpeedParameter = "BattleGridGravitySpeed",
       .Tracks = path("MoveItemBehaviour", "0 0 0 0, 0.2 1 9 -0.9, 0.24 0.975 0 0, 0.28 1 0.9 0"),
       .Events = {{.Time = 0.2F, .Operation = "OnLanded"},
                  {.Time = 0.28F, .Operation = "OnMoveAnimationEnded"}}});
  // Marks a bomb that could merge with its neighbour.
  add({.Name = "ShowHint",
       .Duration = 1,
       .IsLooping = true,
       .Tracks = scale("0 1, 0.2 1.1, 0.4 1, 1 1")});
  add({.Name = "HideHint", .Duration = 0.05F, .Tracks = scale("0 1, 0.05 1")});
  table.Rules.push_back(
      {.On = AnimatorRule::Cause::Trigger, .Name = "HideHint", .Stops = {"ShowHint"}});
  add({.Name = "Reshuffle",
       .Duration = 0.35F,
       .Tracks = path("ReshuffleBehaviour", "0 0 0 0, 0.35 1 0 0"),
       .Events = {{.Time = 0.35F, .Operation = "OnReshuffleAnimationEnded"}}});
  add({.Name = "Merge",
       .Duration = 0.16F,
       .Tracks = path("MergeBombBehaviour", "0 0 0 0, 0.16 1 9 0"),
       .Events = {{.Time = 0.16F, .Operation = "OnBombMergeAnimationEnded"}}});
  add({.Name = "MatchNoBomb",
       .Duration = 0.12F,
       .SpeedParameter = "BattleMergeGridItemsAnimationSpeed",
       .Tracks = path("ColorItemMatchNoBombBehaviour", "0 0 0 0, 0.12 1 12 0"),
       .Events = {{.Time = 0.12F, .Operation = "OnItemMatchNoBombAnimationEnded"}}});
  // Tiles that become a bomb swell on their way.
  auto toBomb = path("ColorItemMatchBombBehaviour", "0 0 0 0, 0.12 1 12 0");
  for (ClipTrack& track : scale("0 1, 0.08 1.2, 0.12 1"))
    toBomb.push_back(std::move(track));
  add({.Name = "MatchBomb",
       .Duration = 0.12F,
       .SpeedParameter = "BattleMergeGridItemsAnimationSpeed",
       .Tracks = std::move(toBomb),
       .Events = {{.Time = 0.12F, .Operation = "OnItemMatchBombAnimationEnded"}}});
  add({.Name = "WrongTap",
       .Duration = 0.2F,
       .Tracks = {{.Object = kPicture,
                   .Component = "RectTransform",
                   .Field = "localRotation",
                   .Values = Keys("0 0, 0.05 9, 0.15 -9, 0.2 0")}},
       .Events = {{.Time = 0.2F, .Operation = "OnWrongTapAnimationEnd"}}});
  const auto impulse = [&](std::string name, std::string_view keys) {
    add({.Name = std::move(name),
         .Duration = 0.14F,
         .Tracks = {{.Component = "ImpulseItemBehaviour",
                     .Field = "PositionNormalized",
                     .Values = Keys(keys)},
                    {.Component = "ImpulseItemBehaviour",
                     .Field = "ScaleNormalized",
                     .Values = Keys(keys)}},
         .Events = {{.Time = 0.14F, .Operation = "OnEndImpulseAnimation"}}});
  };
  impulse("ImpulseExplosion", "0 0, 0.07 0.77, 0.14 0");
  impulse("ImpulseDiodeBomb", "0 0, 0.07 0.54, 0.14 0");
  impulse("ImpulseGiantBomb", "0 0, 0.07 1, 0.14 0");
  impulse("ImpulseMerge", "0 0, 0.07 0.35, 0.14 0");
  impulse("ImpulseBigCrossBomb", "0 0, 0.07 1, 0.14 0");
  return table;
}

// Returns the sound of a blocker that breaks, or an empty name for other items.
Sounds::Name SoundOf(std::string_view kind) {
  static constexpr std::pair<std::string_view, Sounds::Name> kSounds[] = {
      {"Ice", Sounds::Ice},        {"Chains", Sounds::Chains},
      {"Cloud", Sounds::Cloud},    {"Shield", Sounds::Shield},
      {"Wall", Sounds::Wall},      {"IronShield", Sounds::IronShield},
      {"Garbage", Sounds::Rubble}, {"Poison", Sounds::PoisonPool},
  };
  const auto* const found =
      std::ranges::find(kSounds, kind, [](const auto& entry) { return entry.first; });
  return found == std::end(kSounds) ? Sounds::Name() : found->second;
}

// Returns a guard whose destructor calls `release(command)`. The call is thus made even if the
// animation is cut off.
template <typename Behaviour, typename Command>
Platform::Finally Later(Behaviour* behaviour, void (Behaviour::*release)(const Command&),
                        const Battle::Ref<const Command>& command) {
  return Platform::Finally(
      {behaviour, [behaviour, release, command] { (behaviour->*release)(*command); }});
}

}  // namespace

VanticCommandsManager& CommandsOf(const VanticItemBase& vanticItem) {
  return vanticItem.VanticGrid().VanticGameController().VanticCommandsManager();
}

Platform::Vector2 PlaceOf(const VanticItemBase& vanticItem, Battle::Point2Int position) {
  const VanticGrid& grid = vanticItem.VanticGrid();
  const Battle::Point2Int last =
      position + vanticItem.Item()->GetSize() + Battle::Point2Int{-1, -1};
  return (grid.PlaceOf(position) + grid.PlaceOf(last)) / 2;
}

void DestroyItemBehaviour::Init(VanticItemBase& vanticItem) {
  _isReleased = true;
  WaitForEndAnimationBehaviourBase::Init(vanticItem);
}

Platform::Routine DestroyItemBehaviour::DoCommand(
    Battle::Ref<const Battle::CommandDestroyItem> command) {
  _isReleased = false;
  const Platform::Finally release = Later(this, &DestroyItemBehaviour::Release, command);
  VanticItem().Animator().SetFloat(_battleDestroyGridItemsAnimationsSpeedName,
                                   SpeedsOf(VanticItem()).BattleDestroyGridItemsAnimationsSpeed());
  IItemCollector* const collector =
      VanticItem().VanticGrid().VanticGameController().ItemCollector();
  if (collector && collector->IsNeedAnimation(*command->ItemToDestroy())) {
    const Platform::RoutineHandle flight = collector->PlayAnimation(VanticItem());
    co_await Platform::WaitWhile([&flight] { return flight.IsRunning(); });
  }
  ShowShards(*command);
  Platform::Routine playing = PlayAnimation();
  co_await playing;
}

void DestroyItemBehaviour::ShowShards(const Battle::CommandDestroyItem& command) const {
  const auto& look = VanticItem().Picture().Look();
  auto& shards = GridEffect::Take<TileShards>(VanticItem().VanticGrid().EffectsContainer());
  shards.SetLook(look.Color ? ColorOf(*look.Color) : Platform::Color{0.75F, 0.79F, 0.88F, 1},
                 static_cast<uint32_t>(command.Position.X * 31 + command.Position.Y * 7));
  // The shards appear at the view's current position, because a matched tile has moved to the
  // tapped slot.
  const Platform::Vector3 at = Transform().LocalPosition();
  shards.Play({at.X, at.Y}, 0.45F);
  if (const Sounds::Name sound = SoundOf(look.Kind); !sound.empty()) PlaySound(sound);
}

void DestroyItemBehaviour::Release(const Battle::CommandDestroyItem& command) {
  if (std::exchange(_isReleased, true)) {
    CommandsManager().PlayInternalCommands(*command.ChainedCommands);
    return;
  }
  VanticItem().Retire();
  CommandsManager().PlayInternalCommands(*command.ChainedCommands);
  AfterRelease(command);
}

void DestroyItemBehaviour::OnDestroyAnimationEnded() {
  VanticItem().ReturnToPool();
}

void DestroyItemBehaviour::Describe(Platform::Fields& fields) {
  WaitForEndAnimationBehaviourBase::Describe(fields);
  fields(FIELDS(_battleDestroyGridItemsAnimationsSpeedName));
  fields.Call("OnDestroyAnimationUnblockOtherAnimations",
              &DestroyItemBehaviour::OnDestroyAnimationUnblockOtherAnimations);
  fields.Call("OnDestroyAnimationEnded", &DestroyItemBehaviour::OnDestroyAnimationEnded);
}

void DestroyItemWithStatesBehaviour::AfterRelease(const Battle::CommandDestroyItem& command) {
  Battle::ItemBase* const item = command.ItemToDestroy();
  if (item->Slots().empty()) return;
  // Creates the new view where this one is now. The item itself may already have fallen in the
  // rules engine.
  CommandsManager().PlayInternalCommand(
      VanticItem().VanticGrid().Grid().CommandsGatherer().Create<Battle::CommandCreateItem>(
          item, VanticItem().Position(), false, false));
}

void RotateDiodeBombBehaviour::Init(VanticItemBase& vanticItem) {
  _isReleased = true;
  WaitForEndAnimationBehaviourBase::Init(vanticItem);
}

bool RotateDiodeBombBehaviour::OnCommandReceiveBase(const Battle::CommandRotateDiodeBomb& command) {
  SetBlockingAction(command.IsBlockingAnimation);
  return WaitForEndAnimationBehaviourBase::OnCommandReceiveBase(command);
}

Platform::Routine RotateDiodeBombBehaviour::DoCommand(
    Battle::Ref<const Battle::CommandRotateDiodeBomb> command) {
  _isReleased = false;
  const Platform::Finally release = Later(this, &RotateDiodeBombBehaviour::Release, command);
  VanticItem().Animator().SetFloat(_battleDestroyGridItemsAnimationsSpeedName,
                                   SpeedsOf(VanticItem()).BattleDestroyGridItemsAnimationsSpeed());
  // Updates the combo counter before the animation, because the combo changes as soon as the bomb
  // is hit.
  const auto& chained = *command->ChainedCommands;
  for (size_t i = chained.Size(); i-- > 0;) {
    if (chained[i].Is<Battle::CommandChangeComboMultiplier>()) {
      CommandsManager().PlayInternalCommand(&chained[i]);
    }
  }
  Platform::Routine playing = PlayAnimation();
  co_await playing;
}

void RotateDiodeBombBehaviour::Release(const Battle::CommandRotateDiodeBomb& command) {
  _isReleased = true;
  // The turned bomb is a new item, whose view replaces this one.
  VanticItem().Retire();
  const auto blast = Battle::CommandList::New();
  // The records of what follows the blast: items fall, other bombs explode.
  const auto rest = Battle::CommandList::New();
  bool isOff = false;
  for (const auto& chained : *command.ChainedCommands) {
    if (chained->Is<Battle::CommandChangeComboMultiplier>()) continue;
    (isOff ? rest : blast)->Add(chained);
    isOff |= chained->Is<Battle::CommandDestroyItem>();
  }
  CommandsManager().PlayAtOnce(*blast);
  CommandsManager().PlayNext(*rest);
  VanticItem().ReturnToPool();
}

void RotateDiodeBombBehaviour::Describe(Platform::Fields& fields) {
  WaitForEndAnimationBehaviourBase::Describe(fields);
  fields(FIELDS(_battleDestroyGridItemsAnimationsSpeedName));
  fields.Call("OnRotateAnimationEnded", &RotateDiodeBombBehaviour::OnRotateAnimationEnded);
}

Platform::Routine RemoveItemBehaviour::DoCommand(
    Battle::Ref<const Battle::CommandRemoveItem> /*command*/) {
  const Platform::Finally retire({&VanticItem(), &VanticItemBase::Retire});
  Platform::Routine playing = PlayAnimation();
  co_await playing;
}

void RemoveItemBehaviour::DoAfterCommandExecutionConfirmed(const Battle::CommandRemoveItem&) {
  VanticItem().ReturnToPool();
}

void RemoveItemBehaviour::Describe(Platform::Fields& fields) {
  WaitForEndAnimationBehaviourBase::Describe(fields);
  fields.Call("OnRemoveAnimationEnded", &RemoveItemBehaviour::OnRemoveAnimationEnded);
}

void MoveItemBehaviour::Move(Platform::Vector2 end) {
  VanticItem().Animator().SetFloat(_battleGridGravitySpeedName,
                                   SpeedsOf(VanticItem()).BattleGridGravitySpeed());
  MoveTo(end);
}

Platform::Routine MoveItemBehaviour::DoCommand(Battle::Ref<const Battle::CommandMoveItem> command) {
  if (!VanticItem().VanticGrid().TakeMove(VanticItem().Item(), *command)) co_return;
  VanticItem().SetPosition(command->EndPosition);
  VanticItem().SetSortingOrder();
  Move(PlaceOf(VanticItem(), command->EndPosition));
  co_await Platform::WaitUntil([this] { return IsAnimationEnded(); });
}

void MoveItemBehaviour::OnLanded() const {
  VanticItem().VanticGrid().OnItemLanded();
}

void MoveItemBehaviour::Describe(Platform::Fields& fields) {
  MovableBehaviourBase::Describe(fields);
  fields(FIELDS(_battleGridGravitySpeedName));
  fields.Call("OnLanded", &MoveItemBehaviour::OnLanded);
  fields.Call("OnMoveAnimationEnded", &MoveItemBehaviour::OnMoveAnimationEnded);
}

Platform::Routine ReshuffleBehaviour::DoCommand(
    Battle::Ref<const Battle::CommandReshuffleItem> command) {
  if (!VanticItem().VanticGrid().TakeMove(VanticItem().Item(), *command)) co_return;
  VanticItem().SetPosition(command->EndPosition);
  VanticItem().SetSortingOrder();
  Platform::Routine moving = MovableBehaviourBase::DoCommand(command);
  co_await moving;
}

void ReshuffleBehaviour::Describe(Platform::Fields& fields) {
  MovableBehaviourBase::Describe(fields);
  fields.Call("OnReshuffleAnimationEnded", &ReshuffleBehaviour::OnReshuffleAnimationEnded);
}

void MergeBombBehaviour::Describe(Platform::Fields& fields) {
  MovableBehaviourBase::Describe(fields);
  fields.Call("OnBombMergeAnimationEnded", &MergeBombBehaviour::OnBombMergeAnimationEnded);
}

bool ColorItemMatchBehaviourBase::MakesBomb(const Battle::CommandMatchColorItems& command) const {
  return std::ssize(command.Items) >=
         VanticItem().VanticGrid().BombsControllerConfig().GetMatchesCountToSpawnBomb();
}

Platform::Routine ColorItemMatchBehaviourBase::DoCommand(
    Battle::Ref<const Battle::CommandMatchColorItems> command) {
  if (!CanPlayAnimation(*command)) co_return;
  VanticItem().Animator().SetFloat(_battleMergeGridItemsAnimationSpeedName,
                                   SpeedsOf(VanticItem()).BattleMergeGridItemsAnimationSpeed());
  const Platform::Finally burst({this, &ColorItemMatchBehaviourBase::Burst});
  Platform::Routine moving = MovableBehaviourBase::DoCommand(command);
  co_await moving;
}

void ColorItemMatchBehaviourBase::Burst() {
  if (!VanticItem().Item()) return;
  CommandsManager().PlayInternalCommand(
      VanticItem().VanticGrid().Grid().CommandsGatherer().Create<Battle::CommandDestroyItem>(
          VanticItem().Item(), VanticItem().Position()));
}

void ColorItemMatchBehaviourBase::Describe(Platform::Fields& fields) {
  MovableBehaviourBase::Describe(fields);
  fields(FIELDS(_battleMergeGridItemsAnimationSpeedName));
}

void ColorItemMatchBombBehaviour::Describe(Platform::Fields& fields) {
  ColorItemMatchBehaviourBase::Describe(fields);
  fields.Call("OnItemMatchBombAnimationEnded",
              &ColorItemMatchBombBehaviour::OnItemMatchBombAnimationEnded);
}

void ColorItemMatchNoBombBehaviour::Describe(Platform::Fields& fields) {
  ColorItemMatchBehaviourBase::Describe(fields);
  fields.Call("OnItemMatchNoBombAnimationEnded",
              &ColorItemMatchNoBombBehaviour::OnItemMatchNoBombAnimationEnded);
}

namespace {

// How far a blast pushes its neighbours. Items farther away move less.
constexpr float kStrongestPush = 26;
constexpr float kStrongestSwell = 0.12F;

std::string_view TriggerOf(Battle::ImpulseType type) {
  switch (type) {
    case Battle::ImpulseType::ExplosionImpulse:
      return "ImpulseExplosion";
    case Battle::ImpulseType::DiodeBombImpulse:
      return "ImpulseDiodeBomb";
    case Battle::ImpulseType::GiantBombImpulse:
      return "ImpulseGiantBomb";
    case Battle::ImpulseType::MergeImpulse:
      return "ImpulseMerge";
    case Battle::ImpulseType::BigCrossBombImpulse:
      return "ImpulseBigCrossBomb";
    default:
      return "";
  }
}

// Returns whether two bombs are of similar kinds. Such bombs can merge if they touch.
bool AreAlike(const Battle::ItemBase& first, const Battle::ItemBase& found) {
  const auto& one = first.Class();
  const auto& other = found.Class();
  return &one == &other || one.base == other.base || one.Is(other);
}

}  // namespace

void CommandRefreshHintBehaviour::Init(VanticItemBase& vanticItem) {
  VanticItemBehaviourBase::Init(vanticItem);
  _isShowingHint = false;
  SetHint();
}

Platform::Routine CommandRefreshHintBehaviour::DoCommand(
    Battle::Ref<const Battle::CommandRefreshHint> /*command*/) {
  SetHint();
  co_return;
}

void CommandRefreshHintBehaviour::SetHint() {
  const Battle::ItemBase* const item = VanticItem().Item();
  const VanticGrid& grid = VanticItem().VanticGrid();
  // If bombs can't merge in this battle, there is nothing to hint at.
  if (item->Slots().empty() ||
      dynamic_cast<const Battle::BombsControllerWithoutCombinationsConfig*>(
          &grid.BombsControllerConfig())) {
    return;
  }
  Battle::SlotsList slots;
  grid.Grid().GetMatchedItems<Battle::BombBase>(slots, *item->Slots().front(), *item, true,
                                                &AreAlike);
  const bool shows = slots.size() >= _minItemsCount;
  if (std::exchange(_isShowingHint, shows) == shows) return;
  VanticItem().Animator().SetTrigger(shows ? _showHintTriggerName : _hideHintTriggerName);
}

Platform::Routine BounceLightningBehaviour::DoCommand(
    Battle::Ref<const CommandBounceLightning> command) {
  VanticItem().Animator().SetTrigger(command->AnimationState == AnimationStateEnum::Start
                                         ? _animatorStartTriggerName
                                         : _animatorEndTriggerName);
  co_return;
}

void ImpulseItemBehaviour::Init(VanticItemBase& vanticItem) {
  VanticItemBehaviourBase::Init(vanticItem);
  _positionNormalized = _scaleNormalized = 0;
  _isAnimationEnded = true;
}

Platform::Routine ImpulseItemBehaviour::DoCommand(
    Battle::Ref<const Battle::CommandImpulseItem> command) {
  const std::string_view trigger = TriggerOf(command->Type);
  if (trigger.empty() || !_isAnimationEnded) co_return;
  const Platform::Vector2 way = PlaceOf(VanticItem(), VanticItem().Position()) -
                                VanticItem().VanticGrid().PlaceOf(command->ImpulsePoint);
  const float distance = way.Length();
  if (distance <= 0) co_return;
  const float nearness = VanticGrid::kSlotSize / distance;
  _diffPosition = way / distance * (kStrongestPush * nearness);
  _diffScale = kStrongestSwell * nearness;
  _positionNormalized = _scaleNormalized = 0;
  _isAnimationEnded = false;
  VanticItem().Animator().SetTrigger(trigger);
}

void ImpulseItemBehaviour::OnAnimationApplied() {
  if (_isAnimationEnded) return;
  const Platform::Vector2 at = _diffPosition * _positionNormalized;
  VanticItem().Picture().Transform().SetLocalPosition({at.X, at.Y, 0});
  const float size = 1 + _diffScale * _scaleNormalized;
  Transform().SetLocalScale({size, size, 1});
}

void ImpulseItemBehaviour::OnEndImpulseAnimation() {
  if (std::exchange(_isAnimationEnded, true)) return;
  _positionNormalized = _scaleNormalized = 0;
  VanticItem().Picture().Transform().SetLocalPosition({});
  Transform().SetLocalScale({1, 1, 1});
}

// Disabling the view cuts off its clip, so the animation ends here.
void ImpulseItemBehaviour::CustomOnDisable() {
  VanticItemBehaviourBase::CustomOnDisable();
  OnEndImpulseAnimation();
}

void ImpulseItemBehaviour::Describe(Platform::Fields& fields) {
  VanticItemBehaviourBase::Describe(fields);
  fields.Animated("PositionNormalized", _positionNormalized);
  fields.Animated("ScaleNormalized", _scaleNormalized);
  fields.Call("OnEndImpulseAnimation", &ImpulseItemBehaviour::OnEndImpulseAnimation);
}

void WrongTapBehaviour::Describe(Platform::Fields& fields) {
  WaitForEndAnimationBehaviourBase::Describe(fields);
  fields.Call("OnWrongTapAnimationEnd", &WrongTapBehaviour::OnWrongTapAnimationEnd);
}

Platform::Routine ColorItemRefreshIconsBehaviour::DoCommand(
    Battle::Ref<const Battle::CommandRefreshColorItemIcons> command) {
  const auto* const tile = VanticItem().Item()->As<Battle::ColorItem>();
  for (const auto& group : command->Groups) {
    if (!group.IsItemInGroup(tile)) continue;
    if (group.NeedRefresh) VanticItem().Picture().SetIcon(group.BombIconType);
    break;
  }
  co_return;
}

Platform::GameObject& MakeItemTemplate(const Battle::ItemBase& item, Platform::GameObject& parent) {
  Platform::GameObject& object =
      Platform::GameObject::Create(std::string(item.Class().name), &parent, false);
  const Battle::Point2Int size = item.GetSize();
  const Platform::Vector2 cell{VanticGrid::kSlotSize * static_cast<float>(size.X),
                               VanticGrid::kSlotSize * static_cast<float>(size.Y)};
  object.Transform().AsRectangle()->SetSize(cell);
  Platform::GameObject& picture = Platform::GameObject::Create(kPicture, &object);
  picture.Transform().AsRectangle()->SetSize(cell * 0.96F);
  picture.Add<VanticItemPicture>();
  object.Add<Platform::Animator>().SetTable(ItemClips());
  object.Add<VanticItemBase>();
  const bool isBomb = item.Is<Battle::BombBase>();
  if (isBomb) {
    AddDestroyBombBehaviour(object, item);
    object.Add<MergeBombBehaviour>();
    object.Add<CommandRefreshHintBehaviour>();
  } else if (item.Is<Battle::ItemBaseWithStatesBase>() || item.Is<Battle::Caster1X1>()) {
    object.Add<DestroyItemWithStatesBehaviour>();
  } else {
    object.Add<DestroyItemBehaviour>();
  }
  object.Add<BounceLightningBehaviour>();
  object.Add<RemoveItemBehaviour>();
  object.Add<MoveItemBehaviour>();
  object.Add<ReshuffleBehaviour>();
  object.Add<ImpulseItemBehaviour>();
  object.Add<WrongTapBehaviour>();
  if (item.Is<Battle::ColorItem>()) {
    object.Add<ColorItemMatchBombBehaviour>();
    object.Add<ColorItemMatchNoBombBehaviour>();
    object.Add<ColorItemRefreshIconsBehaviour>();
  }
  if (item.Is<Battle::DiodeBomb>()) object.Add<RotateDiodeBombBehaviour>();
  return object;
}

}  // namespace Brannick::BattleScene
