#pragma once

#include "battle/setup/kinds/battle_data.h"

namespace Brannick::Setup {

// A battle of an event, for which only some heroes are allowed.
class BattleDataEventBase : public BattleDataDefault {
 public:
  Net::ParameterList GetAdditionalParameters() const override;
  std::shared_ptr<Model::PlayerEvent> GetCurrentBattleEvent() const override { return _event; }
  bool AreWavesLooping(const Tables::BattleParams&) const override { return false; }

 protected:
  BattleDataEventBase(BattleDataParts parts, Tables::LevelType levelType, uint64_t eventId);

 private:
  const std::shared_ptr<Model::PlayerEvent> _event;  // null if there is no event with this id
};

// Each victory adds the collected keys to the event's score.
class BattleDataEvent final : public BattleDataEventBase {
 public:
  BattleDataEvent(BattleDataParts parts, Tables::LevelType levelType, uint64_t eventId)
      : BattleDataEventBase(std::move(parts), levelType, eventId) {}

  std::vector<CollectableData> GetCollectables() const override;
  std::unique_ptr<IBattleCustomRewardsProvider> GetCustomRewardsProvider() const override;
  std::unique_ptr<BattleStartRequirementsProvider> GetStartBattleRequirementsProvider()
      const override;
};

// Only the best attempt counts. Each attempt costs energy of the event.
class BattleDataBestScoreEvent final : public BattleDataEventBase {
 public:
  BattleDataBestScoreEvent(BattleDataParts parts, Tables::LevelType levelType, uint64_t eventId)
      : BattleDataEventBase(std::move(parts), levelType, eventId) {}

  std::unique_ptr<BattleStartRequirementsProvider> GetStartBattleRequirementsProvider()
      const override;
};

}  // namespace Brannick::Setup
