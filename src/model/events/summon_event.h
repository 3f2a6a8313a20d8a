#pragma once

#include <cstdint>
#include <memory>

#include "app/contract/panel_type.h"
#include "model/events/event_milestones.h"

namespace Brannick::Model {

class SummonSlotData;

// The player summons heroes. When he has claimed all milestones he may begin anew, a few times.
class SummonEventData final : public EventData {
 public:
  explicit SummonEventData(const EventSource& event);

  Brannick::PanelType PanelType() const override { return Brannick::PanelType::SummonEventPanel; }
  Platform::Color HomeBannerProgressColor() const override { return {0.01F, 0.98F, 0.72F, 1}; }
  Components GetComponents() const override { return {MilestonesData, HomeBadgeData}; }

  // Of the summons that count.
  uint32_t SummonId() const { return Row().SummonId(); }
  // Null when there is no such summon.
  std::shared_ptr<SummonSlotData> GetSummon(ServiceLocator& services) const;

  // How often the player may begin anew, and how often he has.
  uint8_t MilestoneResetTimes() const { return Row().MilestoneResetTimes(); }
  uint8_t MilestoneResetCount() const;
  // How often all milestones can be claimed, and how often they were.
  int32_t CompleteTimes() const { return MilestoneResetTimes() + 1; }
  int32_t CompletedCount() const;
  bool CanBeReset() const;
  // When it can't be reset nothing is sent, and nobody is told.
  void ResetMilestones(ServiceLocator& services, AnswerHandler onFinish) const;

  const std::shared_ptr<EventMilestonesData> MilestonesData;
  const std::shared_ptr<EventHomeBadgeData> HomeBadgeData;
  // The score that the screen of the summons showed last.
  uint64_t SavedProgress = 0;

 private:
  CollectBadgeConfig Badge() const;
  bool IsAnyMilestoneReadyToClaim() const;
};

}  // namespace Brannick::Model
