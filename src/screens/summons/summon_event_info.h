#pragma once

#include <memory>
#include <string>
#include <vector>

#include "app/contract/game_response.h"
#include "app/contract/scene_object.h"
#include "platform/frame/routine.h"
#include "platform/scene/handle.h"
#include "ui/cards/screens.h"
#include "ui/toolkit/animations/counter_animation.h"

namespace Platform {
class Animator;
class GameObject;
class Label;
class RectTransform;
}  // namespace Platform
namespace Brannick::Model {
class QuestMilestone;
class SummonEventData;
}  // namespace Brannick::Model

namespace Brannick::Ui {

class BumpBehaviour;
class CurrencyAnimationManager;
class DynamicProgressBar;
class GenericTimerBehaviour;

// Shows the event that counts the player's summons, and his progress to its next reward.
class SummonEventInfo : public SceneObject {
 public:
  using EventPointer = std::shared_ptr<Model::SummonEventData>;

  // Hides the object if the event is null or isn't running.
  virtual void Setup(const EventPointer& event);
  void Refresh();
  void OnClick();
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomOnEnable() override;

  virtual void OnTimerEnded();
  bool IsActive() const;
  uint64_t Score() const;
  std::string GoalText(uint64_t score, uint64_t goal) const;
  void ShowLabel();
  void ShowProgress(bool isAnimated);
  void UpdateChest();
  void SetTrigger(const std::string& trigger);

  const EventPointer& EventData() const { return _eventData; }
  DynamicProgressBar& ProgressBar() const;
  Platform::Label& Label() const;

 private:
  Platform::Handle<Platform::Label> _title;
  Platform::Handle<GenericTimerBehaviour> _timer;
  Platform::Handle<DynamicProgressBar> _progressBar;
  Platform::Handle<Platform::Label> _label;
  Platform::Handle<Platform::Animator> _animator;

  // Set at run time, not by layouts.
  EventPointer _eventData;
  std::string _currentTrigger;
};

// A SummonEventInfo on the summon's screen. After a summon it counts up the new points, milestone
// by milestone, and gives the rewards.
class SummonEventInfoAnimated : public SummonEventInfo {
 public:
  void Setup(const EventPointer& event) override;
  // Called when the player has accepted his new heroes.
  void StartAnimation(const std::vector<HeroPointer>& heroes);
  void FirstCardReached() { _firstCardReached = true; }
  bool IsAnimating() const { return _animating; }
  void Describe(Platform::Fields& fields) override;

 protected:
  // Skips SummonEventInfo::CustomAwake, which would show the new score before the animation.
  void CustomAwake() override { SceneObject::CustomAwake(); }
  void OnTimerEnded() override;
  void CustomOnDisable() override;

 private:
  using MilestonePointer = std::shared_ptr<Model::QuestMilestone>;
  // One step on the way to a milestone.
  struct AnimationConfig {
    uint64_t Score = 0;
    uint64_t Required = 0;
    MilestonePointer Milestone;
    bool ShouldClear() const { return Score >= Required; }
  };

  void SetAnimating(bool isAnimating);
  void FlyHeroes(const std::vector<HeroPointer>& heroes, uint64_t gained);
  std::optional<AnimationConfig> GetAnimationConfig() const;
  Platform::Routine Animate();
  Platform::Routine ClaimMilestone(MilestonePointer milestone);
  bool ReachedLastMilestoneScore() const;
  void Finish(bool isAnimated);
  void ResetMilestones();
  static bool IsCovered();

  Platform::Handle<Platform::GameObject> _blocker;  // blocks input while the points are counted up
  Platform::Handle<BumpBehaviour> _bumpBehaviour;
  Platform::Handle<CurrencyAnimationManager> _animationManager;
  Platform::Handle<Platform::RectTransform> _animationParent;

  // Set at run time, not by layouts.
  CounterAnimation _counterAnimation;
  Platform::RoutineHandle _routine;
  bool _animating = false;
  bool _firstCardReached = false;
  bool _waitingForResponse = false;
};

}  // namespace Brannick::Ui
