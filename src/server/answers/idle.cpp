// What gathers in the chest while the player is away.
#include <algorithm>

#include "data/tables/player/rewards_generated.h"
#include "server/battle_setup.h"

namespace Brannick::Server {
namespace {

constexpr std::int64_t kMostSeconds = 12 * 60 * 60;
constexpr std::int64_t kSecondsOfPreview = 60;

void PreviewIdleRewards(PlayerCall& call) {
  const std::int64_t seconds =
      std::clamp<std::int64_t>(call.Now - call.Account.IdleSinceTs, 0, kMostSeconds);
  const auto& settings = call.World.Data.Get<Tables::GameSettings>();
  Records::IdleRewardsT idle;
  idle.LastCollectTs = call.Account.IdleSinceTs;
  idle.NextRefreshTs = call.Now + kSecondsOfPreview;
  idle.ResourceItemsId = idle.ResourceItemsId2 = {settings.ItemGoldId(), settings.ItemElixirId()};
  const auto fill = [&](std::uint16_t levelNo, auto& perMinute, auto& amounts) {
    const auto level = FindRow(call.World.Data.Get<Tables::StaticLevels>(), [&](const auto& row) {
      return row.Type() == Tables::LevelType::Campaign && row.No() == levelNo;
    });
    if (level) perMinute = {level->IdleGoldPerMin(), level->IdleElixirPerMin()};
    perMinute.resize(2);
    for (const float each : perMinute)
      amounts.push_back(static_cast<std::uint32_t>(each * static_cast<float>(seconds) / 60));
  };
  const std::uint16_t levelNo = call.Account.Player->NoCampaign;
  fill(levelNo, idle.ResourceItemsPerMin, idle.ResourceItemsAmount);
  fill(levelNo + 1, idle.ResourceItemsPerMin2, idle.ResourceItemsAmount2);
  call.Answer.Add(idle);
}

}  // namespace

std::span<const PlayerRoute> IdleRoutes() {
  static constexpr PlayerRoute kRoutes[] = {
      {"api/idle/preview", PreviewIdleRewards},
  };
  return kRoutes;
}

}  // namespace Brannick::Server
