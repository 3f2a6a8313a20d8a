#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "app/contract/forward.h"
#include "app/contract/panel_type.h"
#include "model/events/event_milestones.h"
#include "model/events/rankings.h"
#include "model/heroes/hero_interface.h"
#include "model/levels/level.h"
#include "model/records/battle_event_requirements.h"

namespace Brannick::Model {

// The energy of an event, which grows with time up to its initial amount. The server only adds the
// new energy when it handles the next request. Until then the client calculates it.
class EventEnergyIncreaseData final : public EventDataComponent {
 public:
  struct Energy {
    uint32_t IncreasedCount = 0;   // energy that the server hasn't added yet
    int64_t LastEnergyGainTs = 0;  // 0 if there is nothing to gain
    int64_t NextEnergyGainTs = 0;  // 0 if there is nothing to gain
  };

  explicit EventEnergyIncreaseData(EventSource event) : EventDataComponent(std::move(event)) {}

  int64_t SecondsToIncrease() const;
  uint8_t IncreaseCount() const;
  // Returns the server's last values if `clock` is null.
  Energy Calculate(ITimestampProvider* clock) const;
  uint32_t IncreasedCount(ITimestampProvider* clock) const {
    return Calculate(clock).IncreasedCount;
  }
  int64_t LastEnergyGainTs(ITimestampProvider* clock) const {
    return Calculate(clock).LastEnergyGainTs;
  }
  int64_t NextEnergyGainTs(ITimestampProvider* clock) const {
    return Calculate(clock).NextEnergyGainTs;
  }
};

// An event with battles, for which only some heroes are allowed.
class FightEventDataBase : public EventData {
 public:
  virtual Tables::LevelType LevelType() const = 0;

  // The event's row lists the allowed colours, but the denied classes.
  bool IsHeroColorAllowed(Tables::HeroColor color) const;
  bool IsHeroClassAllowed(Tables::HeroClass heroClass) const;
  bool IsBattleHeroAllowed(const IHeroInstance* heroInstance) const;
  std::vector<BattleEventRequirementsSlotConfig> GetBattleRequirements() const;

  const std::shared_ptr<EventRankingData> RankingData;

 protected:
  explicit FightEventDataBase(const EventSource& event)
      : EventData(event), RankingData(std::make_shared<EventRankingData>(event)) {}
};

// An event in which each victory adds to the score.
class FightEventData final : public FightEventDataBase {
 public:
  explicit FightEventData(const EventSource& event)
      : FightEventDataBase(event), MilestonesData(std::make_shared<EventMilestonesData>(event)) {}

  Brannick::PanelType PanelType() const override { return Brannick::PanelType::BattleEventPanel; }
  Components GetComponents() const override { return {MilestonesData, RankingData}; }
  Tables::LevelType LevelType() const override {
    return IsNewbie() ? Tables::LevelType::NewbieEventCollect : Tables::LevelType::Event;
  }

  const std::shared_ptr<EventMilestonesData> MilestonesData;
};

// An event in which the best score of all attempts counts. Each attempt costs the event's energy.
class BestScoreEventData final : public FightEventDataBase {
 public:
  explicit BestScoreEventData(const EventSource& event)
      : FightEventDataBase(event),
        EnergyIncreaseData(std::make_shared<EventEnergyIncreaseData>(event)) {}

  Brannick::PanelType PanelType() const override {
    return Brannick::PanelType::BestScoreEventPanel;
  }
  Components GetComponents() const override { return {RankingData, EnergyIncreaseData}; }
  Tables::LevelType LevelType() const override {
    return IsNewbie() ? Tables::LevelType::NewbieEventBestScore : Tables::LevelType::EventBestScore;
  }

  // The highest stage that the player has reached.
  uint16_t MaxLevelNo() const;
  // The event's energy, including what the server hasn't added yet.
  uint32_t GetTotalCurrency(ServiceLocator& services) const;
  bool HasEnoughCurrency(ServiceLocator& services, const Level& level) const {
    return GetTotalCurrency(services) >= level.EnergyCost();
  }

  const std::shared_ptr<EventEnergyIncreaseData> EnergyIncreaseData;
};

}  // namespace Brannick::Model
