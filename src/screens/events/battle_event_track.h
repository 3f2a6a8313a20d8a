#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "app/contract/scene_object.h"
#include "platform/animation/tween.h"
#include "platform/scene/handle.h"
#include "ui/cards/rewards/milestones.h"

namespace Brannick::Model {
class FightEventData;
}
namespace Platform {
class Animator;
class Label;
class RectTransform;
}  // namespace Platform

namespace Brannick::Ui {

class DynamicProgressBar;

// A milestone on the track, shown as the hero that it gives or as a chest with its rewards.
class EventMilestoneGridItem : public MilestoneGridItem {
 public:
  void Setup(const MilestonePointer& milestone) override;
  // Ignores the points, because the track has its own progress bar.
  void Setup(const MilestonePointer& milestone, uint32_t /*points*/) override { Setup(milestone); }
  const MilestonePointer& Milestone() const { return _milestone; }
  void SetupClaimState(bool state) const;
  // Shows whether the player must unlock the ranking before he can reach this milestone.
  void SetLocked(bool state) const;
  // If `animate` is true, the item slides in from the right. If it wasn't visible before, it starts
  // `offset` units to the right of its new position.
  void SetupPosition(float positionX, bool animate, float offset);
  bool IsAnimating() const { return _move.IsPlaying(); }
  // The animation takes 0.8 seconds.
  void Open(Platform::Tween::Action onOpened = {});
  void Describe(Platform::Fields& fields) override;

 private:
  void SetupReward() const;

  Platform::Handle<MultiSwitch> _switch;  // 0 the hero, 1 the chest
  Platform::Handle<RewardEntryBehaviour> _rewardEntry;
  Platform::Handle<Platform::Label> _required;
  Platform::Handle<RewardsTooltipOpener> _rewards;
  Platform::Handle<MultiSwitch> _claimed;
  Platform::Handle<MultiSwitch> _lockedSwitch;

  // Set at run time, not by layouts.
  MilestonePointer _milestone;
  Platform::Tween _move;
  Platform::TweenSequence _opening;
};

// A progress bar for the scores between two values.
class BattleEventProgressBarBehaviour : public SceneObject {
 public:
  void Setup(uint32_t minValue, uint32_t maxValue);
  uint32_t MinValue() const { return _minValue; }
  uint32_t MaxValue() const { return _maxValue; }
  // Returns the position of the points on the bar, from 0 to 1.
  float RatioOf(uint64_t points) const;
  void UpdateProgress(uint64_t score, bool animate) const;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<DynamicProgressBar> _progressBar;

  // Set at run time, not by layouts.
  uint32_t _minValue = 0;
  uint32_t _maxValue = 0;
};

// Shows the next milestones of a battle event along a bar. Uses the score that the player has seen
// last, which only catches up with his real score while he watches.
class BattleEventMilestones : public SceneObject {
 public:
  // Null hides the track.
  void Setup(std::shared_ptr<Model::FightEventData> eventData);
  // Shows the milestones that come next at this score. If `animate` is true, they slide into place,
  // and the score at which the bar begins doesn't change.
  void SetupMilestones(uint64_t score, bool animate);
  // Fills the bar up to the score, without moving the track.
  void UpdateProgress(uint64_t score) const { _progressBar->UpdateProgress(score, true); }
  bool IsAtEnd(uint64_t score) const { return score >= _progressBar->MaxValue(); }
  // Hides the milestone's chest and makes the bar start there. Other milestones don't move.
  void Pass(const Model::QuestMilestone& milestone, uint64_t score) const;
  // Returns the milestone's item, which may be the main prize. Null if it isn't visible.
  EventMilestoneGridItem* Find(const Model::QuestMilestone& milestone) const;
  EventMilestoneGridItem& MainPrize() const { return *_mainPrize; }
  void UnlockRanking();
  bool IsAnimating() const;
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  float Width() const;
  float GetPositionOnProgressBar(uint64_t points) const;
  void SetupLock(bool isLocked) const;
  EventMilestoneGridItem& ItemAt(size_t index);

  Platform::Handle<BattleEventProgressBarBehaviour> _progressBar;
  Platform::Handle<EventMilestoneGridItem> _milestone;
  Platform::Handle<EventMilestoneGridItem> _mainPrize;
  Platform::Handle<Platform::RectTransform> _lock;
  Platform::Handle<Platform::Animator> _lockAnimator;
  Platform::Handle<Platform::RectTransform> _cover;
  Platform::Handle<MultiSwitch> _lastMilestoneVisible;

  // Set at run time, not by layouts.
  std::shared_ptr<Model::FightEventData> _eventData;
  std::vector<Platform::Handle<EventMilestoneGridItem>> _spawned;
};

}  // namespace Brannick::Ui
