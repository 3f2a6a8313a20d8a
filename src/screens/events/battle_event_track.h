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

// A step on the track: the hero that it gives, or a chest with all that is in it.
class EventMilestoneGridItem : public MilestoneGridItem {
 public:
  void Setup(const MilestonePointer& milestone) override;
  // Its track has a bar of its own, so it shows no points of the player.
  void Setup(const MilestonePointer& milestone, uint32_t /*points*/) override { Setup(milestone); }
  const MilestonePointer& Milestone() const { return _milestone; }
  void SetupClaimState(bool state) const;
  // The ranking has to be opened first.
  void SetLocked(bool state) const;
  // It slides there from the right, one that is new from further away.
  void SetupPosition(float positionX, bool animate, float offset);
  bool IsAnimating() const { return _move.IsPlaying(); }
  // Takes 0.8 seconds.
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

  // At run time.
  MilestonePointer _milestone;
  Platform::Tween _move;
  Platform::TweenSequence _opening;
};

// The bar of a track, between two scores.
class BattleEventProgressBarBehaviour : public SceneObject {
 public:
  void Setup(uint32_t minValue, uint32_t maxValue);
  uint32_t MinValue() const { return _minValue; }
  uint32_t MaxValue() const { return _maxValue; }
  // How much of the bar so many points are.
  float RatioOf(uint64_t points) const;
  void UpdateProgress(uint64_t score, bool animate) const;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<DynamicProgressBar> _progressBar;

  // At run time.
  uint32_t _minValue = 0;
  uint32_t _maxValue = 0;
};

// The next steps of a battle event along a bar. Everything goes by the score that is shown, which
// follows the player's own one only when the player looks on.
class BattleEventMilestones : public SceneObject {
 public:
  // Null for none.
  void Setup(std::shared_ptr<Model::FightEventData> eventData);
  // What lies ahead from that score on. When the steps slide there, the bar begins where it did.
  void SetupMilestones(uint64_t score, bool animate);
  // The bar goes up to a score that lies on the track as it is.
  void UpdateProgress(uint64_t score) const { _progressBar->UpdateProgress(score, true); }
  bool IsAtEnd(uint64_t score) const { return score >= _progressBar->MaxValue(); }
  // Its chest goes, and the bar begins there; the other steps stay where they are.
  void Pass(const Model::QuestMilestone& milestone, uint64_t score) const;
  // The step with that score, also when it is the main prize; null when it isn't in view.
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

  // At run time.
  std::shared_ptr<Model::FightEventData> _eventData;
  std::vector<Platform::Handle<EventMilestoneGridItem>> _spawned;
};

}  // namespace Brannick::Ui
