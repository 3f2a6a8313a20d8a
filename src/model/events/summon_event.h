#pragma once

#include <cstdint>
#include <memory>

#include "app/contract/panel_type.h"
#include "model/events/event_milestones.h"

namespace Brannick::Model {

class SummonSlotData;

// An event in which the player summons heroes. When he has claimed all milestones, he can reset
// them a few times.
class SummonEventData final : public EventData {
 public:
  explicit SummonEventData(const EventSource& event);

  Brannick::PanelType PanelType() const override { return Brannick::PanelType::SummonEventPanel; }
  Platform::Color HomeBannerProgressColor() const override { return {0.01F, 0.98F, 0.72F, 1}; }
  Components GetComponents() const override { return {MilestonesData, HomeBadgeData}; }

  // The id of the summon that counts for the event.
  uint32_t SummonId() const { return Row().SummonId(); }
  // Null if there is no such summon.
  std::shared_ptr<SummonSlotData> GetSummon(ServiceLocator& services) const;

  // How many times the player can reset the milestones. The next function returns how many times he
  // has reset them.
  uint8_t MilestoneResetTimes() const { return Row().MilestoneResetTimes(); }
  uint8_t MilestoneResetCount() const;
  // How many times the player can claim all milestones. The next function returns how many times he
  // has claimed them all.
  int32_t CompleteTimes() const { return MilestoneResetTimes() + 1; }
  int32_t CompletedCount() const;
  bool CanBeReset() const;
  // If the milestones can't be reset, sends no request and doesn't call `onFinish`.
  void ResetMilestones(ServiceLocator& services, AnswerHandler onFinish) const;

  const std::shared_ptr<EventMilestonesData> MilestonesData;
  const std::shared_ptr<EventHomeBadgeData> HomeBadgeData;
  // The score that the summon screen last showed.
  uint64_t SavedProgress = 0;

 private:
  CollectBadgeConfig Badge() const;
  bool IsAnyMilestoneReadyToClaim() const;
};

}  // namespace Brannick::Model
