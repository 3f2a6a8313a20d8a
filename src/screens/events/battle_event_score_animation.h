#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "base/callback.h"
#include "platform/frame/finally.h"
#include "platform/frame/routine.h"
#include "screens/events/event_panel.h"

namespace Brannick::Model {
class FightEventData;
}
namespace Platform {
class RectTransform;
}

namespace Brannick::Ui {

class BattleEventMilestones;
class CurrencyAnimationManager;
class MultiSwitch;

// Counts up the score after a battle, from the score that was shown last. It pauses at each
// milestone, whose chest then opens, and where the ranking is unlocked.
class BattleEventScoreAnimation : public SceneObject {
 public:
  struct AnimationConfig {
    uint64_t Required = 0;
    bool UnlocksRanking = false;
    // null if no chest opens at this step
    std::shared_ptr<Model::QuestMilestone> Milestone = nullptr;
  };
  // Returns the next step of the count, or nullopt if `shown` has reached the score.
  static std::optional<AnimationConfig> GetAnimationConfig(uint64_t shown, uint64_t score,
                                                           uint32_t rankingThreshold,
                                                           const Milestones& milestones);

  struct Actions {
    Base::Callback<bool()> IsClaiming;  // whether the server has yet to answer the claim
    Base::Callback<void()> OnRankingUnlocked;
    Base::Callback<void()> OnFinish;  // also called if the screen is hidden before the end
  };
  void PlayAnimation(std::shared_ptr<Model::FightEventData> eventData, Actions actions);
  // Plays the opening animation of the last milestone. Called if all milestones were already
  // claimed.
  void ShowOpenedLastMilestone() const;
  bool IsAnimating() const { return _isAnimating; }
  void ShowScore(uint64_t score);
  BattleEventMilestones& Track() const;

  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Routine CountUp(Platform::Finally end);
  void FlyIcons(uint64_t gain);
  void FirstIconReached() { _firstIconReached = true; }
  void MilestoneOpened() { _milestoneOpened = true; }
  void End();
  static bool IsCovered();

  Platform::Handle<CurrencyAnimationManager> _currencyAnimation;
  Platform::Handle<Platform::RectTransform> _animationParent;
  Platform::Handle<BattleEventMilestones> _milestones;
  Platform::Handle<Platform::Label> _score;
  Platform::Handle<BumpBehaviour> _bumpBehaviour;
  Platform::Handle<MultiSwitch> _blocker;

  // Set at run time, not by layouts.
  std::shared_ptr<Model::FightEventData> _eventData;
  Actions _actions;
  bool _isAnimating = false;
  bool _firstIconReached = false;
  bool _milestoneOpened = false;
  CounterAnimation _counterAnimation;
  Platform::RoutineHandle _routine;
};

}  // namespace Brannick::Ui
