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

// The level of the team and the way to the next one. The bar walks level by level to what the
// chosen heroes would give, and again when the server has taken them.
class TeamLevelBehaviour : public SceneObject {
 public:
  struct Level {
    uint16_t Number = 0;
    int64_t Exp = 0;       // in the level that is reached in the end
    int32_t Modifier = 0;  // levels to be gained
  };

  // What the player has.
  void Setup();
  void Setup(const Level& level, bool isAnimated, bool savesForUpgrade);
  void Setup(const Level& level, bool savesForUpgrade) { Setup(level, _animated, savesForUpgrade); }
  // Back to what the player has.
  void OnCancelUpgrade();
  // After the server's answer. The action always comes.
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
  struct Walk {
    bool IsAnimated = false;
    bool CountsLevels = false;  // the number follows the bar
    float StepTime = 0;
    Base::Callback<void()> OnEnded = {};
  };
  void SetupForLevel(Level level, const Walk& walk);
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

  // At run time.
  int32_t _barLevel = 0;  // on which the bar stands
  std::optional<Level> _upgrade;
  Base::Callback<void()> _onUpgraded;  // while the bar walks to the new level
};

}  // namespace Brannick::Ui
