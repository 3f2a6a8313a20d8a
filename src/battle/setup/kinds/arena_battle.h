#pragma once

#include <optional>

#include "battle/setup/kinds/battle_data.h"
#include "data/tables/static/levels.h"

namespace Brannick::Setup {

// Against the team of another player.
class BattleDataPvP final : public BattleDataDefault {
 public:
  // Without an opponent the server chooses one.
  BattleDataPvP(BattleDataParts parts, std::optional<int64_t> opponentId)
      : BattleDataDefault(std::move(parts), Tables::LevelType::PvP), _opponentId(opponentId) {}

  std::unique_ptr<IBattleNetworkRequestProvider> GetBattleStartRequestProvider(
      uint16_t levelNo, bool isPreBattle) const override;
  std::unique_ptr<IBattleCustomRewardsProvider> GetCustomRewardsProvider() const override;

 private:
  const std::optional<int64_t> _opponentId;
};

}  // namespace Brannick::Setup
