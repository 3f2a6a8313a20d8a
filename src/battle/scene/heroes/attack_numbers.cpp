/*
 * Turns a combatant's health changes into numbers that pop up, rise and fade. Commands are queued
 * in groups by type, and a routine takes one group at a time, adds it up and shows it in a label
 * from a pool. The new label first computes where its upper edge will end up; the older labels are
 * then pushed up from newest to oldest, each starting from the edge of the one below it. Labels
 * stay in the list of visible instances until their fade ends or the combatant returns to its
 * pool, and that list also decides whether a new label must wait for room.
 */
#include "battle/scene/heroes/attack_numbers.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numeric>
#include <ranges>

#include "app/contract/service_locator.h"
#include "app/contract/sounds.h"
#include "base/format.h"
#include "battle/engine/controllers/game_config.h"
#include "battle/setup/records/battle_game_config.h"
#include "framework/core/engine/prefab_pool.h"
#include "model/texts/localization.h"
#include "platform/animation/tweens.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/label.h"
#include "platform/ui/rect_transform.h"
#include "services/log/glog.h"

namespace Brannick::BattleScene {
namespace {

using Battle::ChangeHealthType;
using Paint = Platform::Color;

const Platform::Registered<AttackNumbersVisualizer, AttackNumbersAnimator> registered;

struct Look {
  ChangeHealthType Type;
  std::string_view Tag;
  Paint Color;
  float Scale = 1;
  Sounds::Name Sound;
};
// Sizes at scale 1. The layout code multiplies them by a label's current scale.
constexpr float kHalfNumber = 46;  // half the width of most numbers
constexpr float kHalfHeight = 35;
constexpr float kRoomSeconds = 0.1F;  // time in which older numbers make room for a new one
// A number that would have to shrink below this to fit under the ceiling fades out instead.
constexpr float kSmallestScale = 0.5F;
constexpr Platform::Vector2 kCornerDisplays{200, 76};  // size of the displays in both upper corners
constexpr Paint kWhite{};
constexpr Paint kGrey{0.78F, 0.82F, 0.93F, 1};
constexpr Paint kOrange{1, 0.66F, 0.36F, 1};

// The first entry is also the fallback for unknown types, so it must remain the normal attack.
constexpr std::array kLooks{
    Look{ChangeHealthType::NormalAttack, "NORMAL_ATTACK", kWhite},
    Look{ChangeHealthType::WeakAttack, "WEAK_ATTACK", kGrey, 0.8F},
    Look{ChangeHealthType::StrongAttack, "STRONG_ATTACK", kOrange, 1.15F},
    Look{ChangeHealthType::CriticalAttack,
         "CRITICAL_ATTACK",
         {1, 0.84F, 0.25F, 1},
         1.7F,
         Sounds::Critical},
    Look{ChangeHealthType::Heal, "HEAL", {0.6F, 0.95F, 0.45F, 1}},
    Look{ChangeHealthType::HeroMissing, "HERO_MISSING", kGrey, 0.9F},
    Look{ChangeHealthType::Miss, "MISS", kGrey, 0.9F, Sounds::Miss},
    Look{ChangeHealthType::Resist, "RESIST", kGrey, 0.9F, Sounds::Ward},
    Look{ChangeHealthType::SharedDamage, "SHARED_DAMAGE", {1, 0.62F, 0.8F, 1}},
    Look{ChangeHealthType::ReflectedDamage,
         "REFLECT_DAMAGE",
         {0.55F, 0.93F, 0.97F, 1},
         1,
         Sounds::Ward},
    Look{ChangeHealthType::Poison, "POISON", {0.72F, 0.92F, 0.3F, 1}},
    Look{ChangeHealthType::Frost, "FROST", {0.62F, 0.87F, 1, 1}},
    Look{ChangeHealthType::Burn, "BURN", {1, 0.55F, 0.25F, 1}},
    Look{ChangeHealthType::Bleed, "BLEED", {1, 0.42F, 0.45F, 1}},
    Look{ChangeHealthType::Delirium, "DELIRIUM", {0.83F, 0.62F, 1, 1}},
    Look{ChangeHealthType::Immune, "IMMUNE", kGrey, 0.9F, Sounds::Ward},
};

// Unknown types look like a normal attack, but without a text.
Look LookOf(ChangeHealthType type) {
  const auto* const known = std::ranges::find(kLooks, type, &Look::Type);
  if (known != kLooks.end()) return *known;
  GLog::Warning(Base::Format("undefined attack type to visualize {0}", static_cast<int32_t>(type)));
  Look look = kLooks.front();
  look.Tag = "";
  return look;
}

}  // namespace

void AttackNumbersVisualizer::Setup(const Records& records, Manner manner,
                                    Action onAnimationFinished) {
  // With no records there is no type to look up, so the label stays unchanged and the passed
  // callback is never called.
  if (records.empty()) return;
  _onAnimationFinished = std::move(onAnimationFinished);
  const int64_t sum = std::accumulate(
      records.begin(), records.end(), int64_t{0},
      [](int64_t total, const auto& record) { return total + record->ChangeValue; });
  const Look look = LookOf(records.front()->ChangeHealthType);
  _numbers->SetText(std::to_string(sum));
  _numbers->SetColor(look.Color);
  // The text below remains visible, so a miss with a change of 0 shows its word alone.
  _numbers->Object().SetActive(sum != 0);  // a sum of 0 isn't shown
  _info->SetText(look.Tag.empty() ? ""
                                  : Services().Localization()->Translate("I_BATTLE_ATTACK_INFO_" +
                                                                         std::string(look.Tag)));
  _info->SetColor(Platform::Lerp(look.Color, kWhite, 0.35F));
  if (!look.Sound.empty()) PlaySound(look.Sound);
  // Must be set before Float(), which derives the position limits and the upper edge from the
  // scale.
  _scale = look.Scale * manner.Scale;
  _hasFreeTop = manner.HasFreeTop;
  Float(manner.IsAlone);
}

// Expects the label to be placed at its starting point already, as that position is read and then
// corrected. Tweens left from an earlier use are stopped first, since they would compete with the
// new ones.
void AttackNumbersVisualizer::Float(bool isAlone) {
  Platform::RectTransform& place = *Transform().AsRectangle();
  Platform::Tween::KillAllOf(place);
  Platform::Tween::KillAllOf(*_canvasGroup);
  _canvasGroup->SetAlpha(1);
  _hasMadeRoom = false;
  // Numbers near the edge must stay on the screen.
  const Platform::Vector2 room = place.Parent()->AsRectangle()->Size() / 2;
  const float edge = std::max(room.X - kHalfNumber * _scale, 0.0F);
  const Platform::Vector2 from = place.AnchoredPosition();
  // True if the number is so far to the side that it would overlap a corner display horizontally.
  // It must then stay below the displays, even if the middle of the upper edge is free.
  const bool isBelowSigns = std::abs(from.X) > room.X - kCornerDisplays.X - kHalfNumber * _scale;
  const float ceiling = isBelowSigns ? room.Y - kCornerDisplays.Y : Ceiling();
  // The number's lower edge starts at the given point unless the ceiling forces it down. With a
  // starting Y of 0, a scale of 1 and a rise of 16, the centre starts at 35 and ends at 51, so the
  // upper edge ends at 86.
  const float height =
      std::min(from.Y + kHalfHeight * _scale, ceiling - _rise - kHalfHeight * _scale);
  // Stores the edge after the rise, not the current one, so that older numbers can move to their
  // final place at once.
  _top = height + _rise + kHalfHeight * _scale;
  place.SetAnchoredPosition({std::clamp(from.X, -edge, edge), height});
  // A lone number pops up immediately from 40% of its size. Otherwise it stays invisible at size 0
  // until the older ones have moved away.
  const float begin = isAlone ? _scale * 0.4F : 0;
  place.SetLocalScale({begin, begin, 1});
  Platform::Tweens::Scale(place, _scale, 0.18F)
      .SetDelay(isAlone ? 0 : kRoomSeconds)
      .SetEase(Platform::Ease::OutBack);
  Platform::Tweens::AnchoredY(place, height + _rise, _animationSeconds);
  // Delay and fade add up to the whole animation: with 0.9 seconds, the fade begins after 0.63 and
  // lasts 0.27. Its end reports the label as finished.
  Platform::Tweens::Alpha(*_canvasGroup, 0, _animationSeconds * 0.3F)
      .SetDelay(_animationSeconds * 0.7F)
      .OnComplete({this, &AttackNumbersVisualizer::AnimationFinished});
}

float AttackNumbersVisualizer::Ceiling() const {
  const float top = Transform().Parent()->AsRectangle()->Size().Y / 2;
  return _hasFreeTop ? top : top - kCornerDisplays.Y;
}

void AttackNumbersVisualizer::RiseAbove(float edge) {
  Platform::RectTransform& place = *Transform().AsRectangle();
  const Platform::Vector2 room = place.Parent()->AsRectangle()->Size() / 2;
  // The largest scale at which the number still fits between `edge` and the ceiling. A gap of 56
  // gives 0.8.
  const float fitting = (Ceiling() - edge) / (2 * kHalfHeight);
  // The exchange comes first in the condition, so the flag is set even if the space is too small.
  if (std::exchange(_hasMadeRoom, true) || fitting < kSmallestScale) {
    Platform::Tween::KillAllOf(*_canvasGroup);
    Platform::Tweens::Alpha(*_canvasGroup, 0, kRoomSeconds)
        .OnComplete({this, &AttackNumbersVisualizer::AnimationFinished});
  } else {
    _scale = std::min(_scale * 0.8F, fitting);
  }
  // The lower edge goes to `edge`, or stays higher if the shrunken number already has room there.
  // With an old top of 86, a new scale of 0.8 and an edge of 86, the centre moves to 114 and the
  // top to 142. With an edge of 20, the top stays at 86.
  const float height = std::max(edge, _top - 2 * kHalfHeight * _scale) + kHalfHeight * _scale;
  _top = height + kHalfHeight * _scale;
  // Stops the rise and the pop-up, which would pull the number back. The fade belongs to the
  // canvas group and keeps running, so making room doesn't prolong a number's life.
  Platform::Tween::KillAllOf(place);
  Platform::Tweens::Scale(place, _scale, kRoomSeconds);
  Platform::Tweens::AnchoredY(place, height, kRoomSeconds);
  if (_top <= room.Y - kCornerDisplays.Y) return;
  // Moves the number between the displays in the upper corners, where there is free space.
  const float middle = std::max(room.X - kCornerDisplays.X - kHalfNumber * _scale, 0.0F);
  const float x = std::clamp(place.AnchoredPosition().X, -middle, middle);
  Platform::Tweens::AnchoredX(place, x, kRoomSeconds);
}

void AttackNumbersVisualizer::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_numbers, _info, _canvasGroup, _animationSeconds, _rise));
}

void AttackNumbersAnimator::Show(const Battle::CommandChangeHealth& command) {
  // No group is ever empty, as it is created with its first record and removed as a whole, so
  // front() is valid. Two waiting poison changes of 10 and 5 become one number, 15.
  const auto group = std::ranges::find_if(_commandsToPlay, [&](const auto& records) {
    return records.front()->ChangeHealthType == command.ChangeHealthType;
  });
  if (group == _commandsToPlay.end()) {
    _commandsToPlay.push_back({&command});
  } else {
    group->push_back(&command);
  }
  if (!_playAnimationsEnumerator.IsRunning())
    _playAnimationsEnumerator = StartRoutine(PlayAnimations());
}

Platform::Routine AttackNumbersAnimator::PlayAnimations() {
  while (!_commandsToPlay.empty()) {
    const auto records = std::move(_commandsToPlay.front());
    // The group leaves the queue before the wait, so a later change of the same type starts a new
    // group instead of joining a number that is already shown.
    _commandsToPlay.erase(_commandsToPlay.begin());
    GenerateLabel(records);
    // Also waits after the last group. A change that arrives meanwhile finds the routine running
    // and is just queued, which keeps the distance between numbers.
    co_await Platform::WaitSeconds(_nextDelay);
  }
}

// Returns whether the middle of the screen's upper edge is free. In some battles, collected items,
// goals or the opponent's team are displayed there.
bool AttackNumbersAnimator::HasFreeTop() const {
  const auto& controller = View().VanticGameController();
  const auto& battle = controller.VanticBattleGameConfig();
  return !controller.GameConfig().AsGoals() && battle.CollectablesData.empty() &&
         battle.LevelType != Tables::LevelType::PvP;
}

void AttackNumbersAnimator::GenerateLabel(const AttackNumbersVisualizer::Records& records) {
  if (!_pool) {
    GLog::Warning("cannot generate label, pool is null");
    return;
  }
  Platform::GameObject* const object =
      _pool->GetOrCreate(&View().VanticGameController().AnimationsContainer());
  if (!object) return;
  // Setup() reads this position as the starting point, so it must be set before.
  object->Transform().SetPosition(_positioner->Position());
  object->SetActive(true);
  auto& label = *object->Get<AttackNumbersVisualizer>();
  // Must be evaluated before the label joins `_instances`, or no number would ever count as alone.
  const AttackNumbersVisualizer::Manner manner{_scale, _instances.empty(), HasFreeTop()};
  _instances.emplace_back(&label);
  // The handle lets the callback do nothing if the label has been destroyed in the meantime.
  label.Setup(records, manner, {this, [this, shown = Platform::Handle(&label)] {
                                  if (shown) ReturnLabel(*shown);
                                }});
  // Needs the upper edge that Setup() has just computed.
  MakeRoom(label);
}

void AttackNumbersAnimator::MakeRoom(const AttackNumbersVisualizer& newest) const {
  float edge = newest.Top();
  // The list is in order of creation, so going backwards visits the newest first. Each label moves
  // before its edge is read for the next older one.
  for (const auto& older : _instances | std::views::reverse) {
    if (!older || older.Get() == &newest) continue;
    older->RiseAbove(edge);
    edge = older->Top();
  }
}

void AttackNumbersAnimator::ReturnLabel(AttackNumbersVisualizer& label) {
  // A label that is already back in its pool may still report the end of its animation.
  if (std::erase(_instances, Platform::Handle(&label)) == 0) return;
  label.Object().SetActive(false);
  if (_pool) _pool->Return(&label.Object());
}

void AttackNumbersAnimator::ReturnToPool() {
  // Stopped first, so that no further labels appear while the visible ones are returned.
  _playAnimationsEnumerator.Stop();
  _commandsToPlay.clear();
  // Iterates over a copy because ReturnLabel() erases from `_instances`. The handles of destroyed
  // labels are skipped here and removed by the clear() below.
  for (const auto& label : std::vector(_instances))
    if (label) ReturnLabel(*label);
  _instances.clear();
}

void AttackNumbersAnimator::Describe(Platform::Fields& fields) {
  VanticHeroBehaviourBase::Describe(fields);
  fields(FIELDS(_positioner, _nextDelay, _scale));
}

}  // namespace Brannick::BattleScene
