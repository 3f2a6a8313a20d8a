#include "ui/cards/teams/team_might.h"

#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/tables/player/player.h"
#include "model/heroes/heroes_inventory.h"
#include "model/heroes/heroes_teams.h"
#include "model/player/current_player.h"
#include "model/texts/string_formatter.h"
#include "platform/animation/animator.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/label.h"
#include "ui/toolkit/animations/bump_behaviour.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/switches/multi_switches.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<StatModifier, TeamLevelAnimation, TeamPowerAnimation, TeamMightTracker>
    registered;

}  // namespace

void StatModifier::Setup(int64_t value) {
  if (!_value) return;
  _value->SetText((value < 0 ? "" : "+") + std::to_string(value));
  if (_isValueNegativeSwitch) _isValueNegativeSwitch->SetState(value < 0);
  if (_animator && _prevValue != value) {
    _animator->SetTrigger("Update");
    _prevValue = value;
  }
}

void StatModifier::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields.SameObject(FIELDS(_value));
  fields.Optional(FIELDS(_isValueNegativeSwitch, _animator));
}

void TeamLevelAnimation::UpdateLevel(uint32_t value, bool isInstant, float seconds) {
  _counter.Update(value, isInstant ? 0 : seconds, {.OnUpdate = [this](int64_t level) {
                    UpdateLevelLabel(static_cast<uint32_t>(level));
                  }});
  if (isInstant) _counter.Complete();
  if (isInstant) UpdateLevelLabel(value);
}

void TeamLevelAnimation::UpdateLevelLabel(uint32_t value) {
  _teamLevelText->SetText(std::to_string(value));
}

void TeamLevelAnimation::CustomOnDisable() {
  _counter.Complete();
  SceneObject::CustomOnDisable();
}

void TeamLevelAnimation::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_teamLevelText));
}

void TeamPowerAnimation::UpdatePower(int64_t value, bool isInstant, float seconds,
                                     Base::Callback<void()> onCompleted) {
  if (_trackingEnabled) {
    if (!isInstant && Object().IsActiveInHierarchy()) {
      ShowArrow(_counter.CurrentAmount() < value ? Arrow::Rising : Arrow::Falling);
      return _counter.Update(value, seconds,
                             {.OnUpdate =
                                  [this](int64_t power) {
                                    if (_bumpBehaviour) _bumpBehaviour->Bump();
                                    UpdatePowerLabel(power);
                                  },
                              .OnComplete =
                                  [this, value, onCompleted = std::move(onCompleted)] {
                                    ShowArrow(Arrow::None);
                                    UpdatePowerLabel(value);
                                    if (onCompleted) onCompleted();
                                  }});
    }
    _counter.Complete();
    _counter.SetCurrentAmount(value);
    ShowArrow(Arrow::None);
    UpdatePowerLabel(value);
  }
  if (onCompleted) onCompleted();
}

void TeamPowerAnimation::UpdatePowerLabel(int64_t value) {
  _teamPowerText->SetText(Services().StringFormatter()->FormatPowerAmount(value));
}

void TeamPowerAnimation::ShowArrow(Arrow arrow) const {
  if (_arrowSwitch) _arrowSwitch->SetState(arrow);
}

void TeamPowerAnimation::CustomOnDisable() {
  _counter.Complete();
  SceneObject::CustomOnDisable();
}

void TeamPowerAnimation::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_teamPowerText, _arrowSwitch));
  fields.Optional(FIELDS(_bumpBehaviour));
}

uint32_t TeamMightTracker::GetLevel() const {
  return Services().DataRoot()->CurrentPlayer().Get().TeamLevel();
}

int64_t TeamMightTracker::GetPower() const {
  if (_mode == Mode::Custom) return 0;
  Data::DataRoot& data = *Services().DataRoot();
  return _mode == Mode::Current
             ? data.HeroesTeams().GetTeamPowerForLevelType(_teamLevel)
             : data.HeroesInventory().MaxPossibleMight(Model::HeroesTeams::SingleTeamSize());
}

void TeamMightTracker::UpdateLevel(bool isInstant) {
  if (_mode == Mode::Custom || !_levelAnimation) return;
  _levelAnimation->UpdateLevel(GetLevel(), isInstant, _levelAnimationDuration);
}

void TeamMightTracker::UpdateMaxTeamMight(bool isInstant, Base::Callback<void()> onEnded) {
  if (_mode != Mode::Custom && _powerAnimation) {
    return _powerAnimation->UpdatePower(GetPower(), isInstant, _powerAnimationDuration,
                                        std::move(onEnded));
  }
  if (onEnded) onEnded();
}

void TeamMightTracker::UpdateValues(bool isInstant) {
  if (_mode == Mode::Custom) return;
  UpdateLevel(isInstant);
  UpdateMaxTeamMight(isInstant);
  if (_isModifierVisibleSwitch) _isModifierVisibleSwitch->SetState(false);
}

void TeamMightTracker::UpdateValues(bool isInstant, int64_t powerToDisplay,
                                    uint32_t levelToDisplay) {
  const int64_t power = _mode == Mode::Custom ? powerToDisplay : GetPower();
  if (_powerAnimation) _powerAnimation->UpdatePower(power, isInstant, _powerAnimationDuration);
  if (_levelAnimation) {
    _levelAnimation->UpdateLevel(levelToDisplay, isInstant, _levelAnimationDuration);
  }
  if (_mode == Mode::Custom || !_modifier) return;
  _modifier->Setup(powerToDisplay - power);
  if (_isModifierVisibleSwitch) _isModifierVisibleSwitch->SetState(powerToDisplay != power);
}

void TeamMightTracker::ChangeMode(Mode mode) {
  _mode = mode;
  UpdateValues(false);
}

void TeamMightTracker::CustomOnEnable() {
  SceneObject::CustomOnEnable();
  UpdateValues(true);
}

void TeamMightTracker::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(
      FIELDS(_powerAnimation, _mode, _levelAnimationDuration, _powerAnimationDuration, _teamLevel));
  fields.Optional(FIELDS(_levelAnimation, _modifier, _isModifierVisibleSwitch));
}

}  // namespace Brannick::Ui
