#pragma once

#include <optional>

#include "battle/setup/kinds/battle_data.h"
#include "data/tables/static/levels.h"

namespace Brannick::Setup {

// A battle against another player's team.
class BattleDataPvP final : public BattleDataDefault {
 public:
  // If there is no `opponentId`, the server chooses an opponent.
  BattleDataPvP(BattleDataParts parts, std::optional<int64_t> opponentId)
      : BattleDataDefault(std::move(parts), Tables::LevelType::PvP), _opponentId(opponentId) {}

  std::unique_ptr<IBattleNetworkRequestProvider> GetBattleStartRequestProvider(
      uint16_t levelNo, bool isPreBattle) const override;
  std::unique_ptr<IBattleCustomRewardsProvider> GetCustomRewardsProvider() const override;

 private:
  const std::optional<int64_t> _opponentId;
};

}  // namespace Brannick::Setup
