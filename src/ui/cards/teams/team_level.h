#pragma once

#include <cstdint>
#include <optional>

#include "app/contract/scene_object.h"
#include "base/callback.h"
#include "platform/scene/handle.h"

namespace Platform {
class GameObject;
class Label;
}  // namespace Platform

namespace Brannick::Ui {

class AnimatorCallbackHelper;
class DynamicProgressBar;
class MultiSwitch;
class PlayAudio;
class StatModifier;
class TeamMightTracker;
class TextSetter;

// Shows the level of the team and the progress to the next one. The bar moves level by level to the
// level that the selected heroes would give, and again when the server has accepted the upgrade.
class TeamLevelBehaviour : public SceneObject {
 public:
  struct Level {
    uint16_t Number = 0;
    int64_t Exp = 0;       // experience within the level `Number + Modifier`
    int32_t Modifier = 0;  // levels to be gained
  };

  // Shows the player's current level.
  void Setup();
  void Setup(const Level& level, bool isAnimated, bool savesForUpgrade);
  void Setup(const Level& level, bool savesForUpgrade) { Setup(level, _animated, savesForUpgrade); }
  // Returns to the player's current level.
  void OnCancelUpgrade();
  // Called after the server's answer. `onCompleted` is always called.
  void StartUpgradeAnimation(bool isLevelUp, Base::Callback<void()> onCompleted);
  void UpgradeSetup(Base::Callback<void()> onCompleted);

  void OnAnimationUpgradeStart();
  void OnAnimationTriggerUpgradeBar();
  void OnAnimationTriggerUpgradeTeamPower();
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomStart() override;
  void CustomOnDisable() override;

 private:
  struct BarAnimation {
    bool IsAnimated = false;
    bool CountsLevels = false;  // whether the level's number changes while the bar moves
    float StepTime = 0;
    Base::Callback<void()> OnEnded = {};
  };
  void SetupForLevel(Level level, const BarAnimation& animation);
  void BlockInput(bool isBlocked) const;
  void EndUpgrade();
  Level PlayersLevel() const;

  Platform::Handle<Platform::Label> _levelLabel;
  Platform::Handle<DynamicProgressBar> _expBar;
  Platform::Handle<MultiSwitch> _maxLevelReachedSwitch;
  Platform::Handle<TextSetter> _expValueSetter;
  Platform::Handle<StatModifier> _modifier;
  Platform::Handle<TeamMightTracker> _teamMightTracker;
  bool _animated = true;
  float _totalPreUpgradeBarAnimationTime = 0.6F;
  float _totalPostUpgradeBarAnimationTime = 1.2F;
  Platform::Handle<Platform::GameObject> _inputBlocker;
  Platform::Handle<AnimatorCallbackHelper> _animatorCallbackHelper;
  Platform::Handle<PlayAudio> _expBarAudio;
  Platform::Handle<PlayAudio> _sacrificeEffectAudio;

  // Set at run time, not by layouts.
  int32_t _barLevel = 0;  // the level that the bar shows
  std::optional<Level> _upgrade;
  Base::Callback<void()> _onUpgraded;  // set while the bar moves to the new level
};

}  // namespace Brannick::Ui
