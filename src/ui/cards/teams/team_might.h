#pragma once

#include "app/contract/scene_object.h"
#include "base/callback.h"
#include "data/tables/static/levels.h"
#include "platform/scene/handle.h"
#include "ui/toolkit/animations/counter_animation.h"

// Displays for the level and power of the player's teams.
namespace Platform {
class Animator;
class Label;
}  // namespace Platform

namespace Brannick::Ui {

class BumpBehaviour;
class MultiSwitch;
class MultiSwitchGameObjectActive;
class TextSetter;

// Shows by how much a value will change, such as "+3".
class StatModifier : public ExtendedBehaviour {
 public:
  void Setup(int64_t value);
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<Platform::Label> _value;
  Platform::Handle<MultiSwitch> _isValueNegativeSwitch;
  Platform::Handle<Platform::Animator> _animator;

  // Set at run time, not by layouts.
  int64_t _prevValue = 0;
};

class TeamLevelAnimation : public SceneObject {
 public:
  void UpdateLevel(uint32_t value, bool isInstant, float seconds);
  void UpdateLevelLabel(uint32_t value);
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomOnDisable() override;

 private:
  Platform::Handle<Platform::Label> _teamLevelText;
  CounterAnimation _counter;
};

class TeamPowerAnimation : public SceneObject {
 public:
  enum class Arrow : int32_t { None, Falling, Rising };

  // `onCompleted` is always called, at once if nothing is animated.
  void UpdatePower(int64_t value, bool isInstant, float seconds,
                   Base::Callback<void()> onCompleted = {});
  void UpdatePowerLabel(int64_t value);
  void SetEnabled(bool isTracking) { _trackingEnabled = isTracking; }
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomOnDisable() override;

 private:
  void ShowArrow(Arrow arrow) const;

  Platform::Handle<TextSetter> _teamPowerText;
  Platform::Handle<MultiSwitchGameObjectActive> _arrowSwitch;
  Platform::Handle<BumpBehaviour> _bumpBehaviour;

  // Set at run time, not by layouts.
  CounterAnimation _counter;
  bool _trackingEnabled = true;
};

class TeamMightTracker : public SceneObject {
 public:
  enum class Mode : int32_t {
    MaxPossible,  // the power of the strongest team that the player could have
    Current,      // the power of the team for a type of levels
    Custom,       // the values that are passed to `UpdateValues`
  };
  friend constexpr auto EnumNames(Mode) {
    using enum Mode;
    return std::to_array<Base::EnumEntry>(
        {{MaxPossible, "MaxPossible"}, {Current, "Current"}, {Custom, "Custom"}});
  }

  void UpdateValues(bool isInstant);
  // In the mode Custom, this shows the given power. In the other modes it shows the team's power,
  // and by how much the given one differs.
  void UpdateValues(bool isInstant, int64_t powerToDisplay, uint32_t levelToDisplay);
  void UpdateLevel(bool isInstant);
  // `onEnded` is always called.
  void UpdateMaxTeamMight(bool isInstant, Base::Callback<void()> onEnded = {});
  void ChangeMode(Mode mode);
  // From the next update on, shows the power of the team for levels of this type.
  void SetTeamLevel(Tables::LevelType type) { _teamLevel = type; }
  int64_t GetPower() const;
  uint32_t GetLevel() const;
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomOnEnable() override;

 private:
  Platform::Handle<TeamPowerAnimation> _powerAnimation;
  Platform::Handle<TeamLevelAnimation> _levelAnimation;
  Platform::Handle<StatModifier> _modifier;
  Platform::Handle<MultiSwitch> _isModifierVisibleSwitch;
  Mode _mode = Mode::Current;
  float _levelAnimationDuration = 0.5F;
  float _powerAnimationDuration = 0.5F;
  Tables::LevelType _teamLevel = Tables::LevelType::Campaign;
};

}  // namespace Brannick::Ui
