#include "ui/cards/teams/team_level.h"

#include <algorithm>
#include <cmath>
#include <string>
#include <utility>

#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/tables/player/player.h"
#include "model/heroes/heroes_exps.h"
#include "model/player/current_player.h"
#include "platform/animation/animator.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/label.h"
#include "ui/cards/teams/team_might.h"
#include "ui/toolkit/audio/play_audio.h"
#include "ui/toolkit/bars/progress_bar.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/looks/animator_callback_helper.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<TeamLevelBehaviour> registered;

}  // namespace

TeamLevelBehaviour::Level TeamLevelBehaviour::PlayersLevel() const {
  const Tables::Player& player = Services().DataRoot()->CurrentPlayer().Get();
  return {.Number = player.TeamLevel(), .Exp = player.TeamExp()};
}

void TeamLevelBehaviour::CustomStart() {
  SceneObject::CustomStart();
  if (!_upgrade) Setup();
}

void TeamLevelBehaviour::CustomOnDisable() {
  EndUpgrade();
  BlockInput(false);
  SceneObject::CustomOnDisable();
}

void TeamLevelBehaviour::Setup() {
  _barLevel = PlayersLevel().Number;
  Setup(PlayersLevel(), true);
}

void TeamLevelBehaviour::Setup(const Level& level, bool isAnimated, bool savesForUpgrade) {
  EndUpgrade();
  if (_barLevel == 0) _barLevel = level.Number;
  _levelLabel->SetText(std::to_string(level.Number));
  const int32_t levels = level.Number + level.Modifier - _barLevel;
  SetupForLevel(
      {static_cast<uint16_t>(_barLevel), level.Exp, levels},
      {.IsAnimated = isAnimated,
       .StepTime = _totalPreUpgradeBarAnimationTime / static_cast<float>(std::abs(levels) + 1)});
  if (_modifier) _modifier->Setup(level.Modifier);
  if (savesForUpgrade) _upgrade = level;
}

void TeamLevelBehaviour::OnCancelUpgrade() {
  if (_onUpgraded) return;  // the bar is already moving to the player's new level
  if (_animatorCallbackHelper && _animatorCallbackHelper->Animator()) {
    _animatorCallbackHelper->Animator()->Rebind();
  }
  if (_teamMightTracker) _teamMightTracker->UpdateValues(true);
  _barLevel = PlayersLevel().Number;
  Setup(PlayersLevel(), false, false);
}

// Moves the bar up or down by `level.Modifier` levels, one level after the other.
void TeamLevelBehaviour::SetupForLevel(Level level, const BarAnimation& animation) {
  if (!animation.IsAnimated) level.Number = static_cast<uint16_t>(level.Number + level.Modifier);
  _barLevel = level.Number;
  if (animation.CountsLevels) _levelLabel->SetText(std::to_string(level.Number));
  const auto target =
      Services().DataRoot()->HeroesExpsCache().Find(static_cast<uint16_t>(level.Number + 1));
  if (_maxLevelReachedSwitch) _maxLevelReachedSwitch->SetState(!target);
  const float value = _expBar->CurrentValue();
  const int32_t rest = animation.IsAnimated ? level.Modifier : 0;
  if (target && _expValueSetter) _expValueSetter->SetText({level.Exp, target->Data().Exp()});
  if (!target && rest >= 0) {
    _expBar->SetupValue(1, {.IsAnimated = animation.IsAnimated,
                            .OnEnd = animation.OnEnded,
                            .Duration = animation.StepTime * (1 - value)});
    return;
  }
  if (rest == 0) {
    const float share = target->Data().Exp() == 0 ? 1
                                                  : static_cast<float>(level.Exp) /
                                                        static_cast<float>(target->Data().Exp());
    _expBar->SetupValue(std::min(share, 1.0F),
                        {.IsAnimated = animation.IsAnimated,
                         .OnEnd = animation.OnEnded,
                         .Duration = animation.StepTime * std::abs(value - share)});
    return;
  }
  const int32_t step = rest > 0 ? 1 : -1;
  const auto passLevel = [this, level, animation, step] {
    if (step > 0 && _expBarAudio) _expBarAudio->Play();
    _expBar->SetupValue(step > 0 ? 0 : 1, {.IsAnimated = false});
    SetupForLevel({static_cast<uint16_t>(level.Number + step), level.Exp, level.Modifier - step},
                  animation);
  };
  _expBar->SetupValue(
      step > 0 ? 1 : 0,
      {.OnEnd = passLevel, .Duration = animation.StepTime * (step > 0 ? 1 - value : value)});
}

void TeamLevelBehaviour::StartUpgradeAnimation(bool isLevelUp, Base::Callback<void()> onCompleted) {
  EndUpgrade();
  _onUpgraded = std::move(onCompleted);
  if (!Object().IsActiveInHierarchy()) return EndUpgrade();
  const auto* const animator =
      _animatorCallbackHelper ? _animatorCallbackHelper->Animator().Get() : nullptr;
  if (!isLevelUp || !animator || !animator->IsActiveAndEnabled()) {
    OnAnimationUpgradeStart();
    if (isLevelUp && _teamMightTracker) _teamMightTracker->UpdateValues(false);
    return UpgradeSetup([this] { EndUpgrade(); });
  }
  BlockInput(true);
  _animatorCallbackHelper->SetTrigger("levelUp", {this, [this] {
                                                    BlockInput(false);
                                                    EndUpgrade();
                                                  }});
}

// Calls the upgrade's `onCompleted` once, even if something else is shown before the bar has
// arrived.
void TeamLevelBehaviour::EndUpgrade() {
  if (const auto onUpgraded = std::exchange(_onUpgraded, {})) onUpgraded();
}

void TeamLevelBehaviour::OnAnimationUpgradeStart() {
  if (_sacrificeEffectAudio) _sacrificeEffectAudio->Play();
}

void TeamLevelBehaviour::OnAnimationTriggerUpgradeBar() {
  if (_teamMightTracker) _teamMightTracker->UpdateLevel(false);
  UpgradeSetup({});
}

void TeamLevelBehaviour::OnAnimationTriggerUpgradeTeamPower() {
  if (!_teamMightTracker) return BlockInput(false);
  _teamMightTracker->UpdateMaxTeamMight(false, {this, [this] { BlockInput(false); }});
}

// Moves the bar from the level before the upgrade to the player's current level.
void TeamLevelBehaviour::UpgradeSetup(Base::Callback<void()> onCompleted) {
  const Level now = PlayersLevel();
  const int32_t from = _upgrade ? _upgrade->Number : now.Number;
  if (_modifier) _modifier->Setup(0);
  const int32_t levels = now.Number - from;
  SetupForLevel(
      {static_cast<uint16_t>(from), now.Exp, levels},
      {.IsAnimated = _animated,
       .CountsLevels = true,
       .StepTime = _totalPostUpgradeBarAnimationTime / static_cast<float>(std::abs(levels) + 1),
       .OnEnded = std::move(onCompleted)});
  _upgrade = now;
}

void TeamLevelBehaviour::BlockInput(bool isBlocked) const {
  if (_inputBlocker) _inputBlocker->SetActive(isBlocked);
}

void TeamLevelBehaviour::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_levelLabel, _expBar, _expValueSetter, _modifier, _animated,
                _totalPreUpgradeBarAnimationTime, _totalPostUpgradeBarAnimationTime));
  fields.Optional(FIELDS(_maxLevelReachedSwitch, _teamMightTracker, _inputBlocker,
                         _animatorCallbackHelper, _expBarAudio, _sacrificeEffectAudio));
  fields.Call("OnAnimationUpgradeStart", &TeamLevelBehaviour::OnAnimationUpgradeStart);
  fields.Call("OnAnimationTriggerUpgradeBar", &TeamLevelBehaviour::OnAnimationTriggerUpgradeBar);
  fields.Call("OnAnimationTriggerUpgradeTeamPower",
              &TeamLevelBehaviour::OnAnimationTriggerUpgradeTeamPower);
  fields.Cue({.Trigger = "levelUp",
              .Events = {"OnAnimationUpgradeStart", "OnAnimationTriggerUpgradeBar",
                         "OnAnimationTriggerUpgradeTeamPower"}});
}

}  // namespace Brannick::Ui
