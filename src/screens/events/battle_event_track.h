#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "app/contract/scene_object.h"
#include "platform/animation/tween.h"
#include "platform/scene/handle.h"

namespace Brannick::Model {
class FightEventData;
class QuestMilestone;
}  // namespace Brannick::Model
namespace Platform {
class Label;
class RectTransform;
}  // namespace Platform

namespace Brannick::Ui {

class DynamicProgressBar;
class MultiSwitch;
class RewardEntryBehaviour;
class RewardsTooltipOpener;

// A step on the track: the hero that it gives, or a chest with all that is in it.
class EventMilestoneGridItem : public SceneObject {
 public:
  using QuestMilestone = std::shared_ptr<Model::QuestMilestone>;

  void Setup(const QuestMilestone& milestone);
  const QuestMilestone& Milestone() const { return _milestone; }
  // The ranking has to be opened first.
  void SetLocked(bool state) const;
  // It slides there from the right, one that is new from further away.
  void SetupPosition(float positionX, bool animate, float offset);
  bool IsAnimating() const { return _move.IsPlaying(); }
  // Takes 0.8 seconds.
  void Open();
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<MultiSwitch> _switch;  // 0 the hero, 1 the chest
  Platform::Handle<RewardEntryBehaviour> _rewardEntry;
  Platform::Handle<Platform::Label> _required;
  Platform::Handle<RewardsTooltipOpener> _rewards;
  Platform::Handle<MultiSwitch> _claimed;
  Platform::Handle<MultiSwitch> _lockedSwitch;

  // At run time.
  QuestMilestone _milestone;
  Platform::Tween _move;
  Platform::TweenSequence _opening;
};

// The next steps of a battle event along a bar. Everything goes by the score that is shown, which
// follows the player's own one only when the player looks on.
class BattleEventMilestones : public SceneObject {
 public:
  // Null for none.
  void Setup(std::shared_ptr<Model::FightEventData> eventData);
  // What lies ahead from that score on.
  void SetupMilestones(uint64_t score, bool animate);
  // Up to a score that lies on the track as it is.
  void UpdateProgress(uint64_t score, std::function<void()> onEnd);
  // The step with that score, also when it is the main prize; null when it isn't in view.
  EventMilestoneGridItem* Find(const Model::QuestMilestone& milestone) const;
  void OpenMainPrize() const { _mainPrize->Open(); }
  void UnlockRanking();
  bool IsAnimating() const;
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  float PositionOf(uint64_t points) const;
  void SetupLock(bool isLocked) const;
  EventMilestoneGridItem& ItemAt(size_t index);

  Platform::Handle<Platform::RectTransform> _track;
  Platform::Handle<DynamicProgressBar> _progressBar;
  Platform::Handle<EventMilestoneGridItem> _milestone;
  Platform::Handle<EventMilestoneGridItem> _mainPrize;
  Platform::Handle<Platform::RectTransform> _lock;
  Platform::Handle<Platform::RectTransform> _cover;
  Platform::Handle<MultiSwitch> _lastMilestoneVisible;

  // At run time.
  std::shared_ptr<Model::FightEventData> _eventData;
  std::vector<Platform::Handle<EventMilestoneGridItem>> _spawned;
  uint32_t _begin = 0;  // the points at both ends of the bar
  uint32_t _end = 0;
};

}  // namespace Brannick::Ui
