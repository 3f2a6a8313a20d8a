#include "server/idle.h"

#include <algorithm>

#include "server/rewards.h"

namespace Brannick::Server {
namespace {

constexpr std::int64_t kMostSeconds = 12 * 60 * 60;
constexpr std::int64_t kSecondsOfPreview = 60;
constexpr std::uint32_t kMinutesPerThing = 180;

// Further tiers have more heroes.
std::uint32_t MinutesPerHero(const Tables::StaticLevelEntity& level) {
  return 270 - 30 * std::min<std::uint32_t>(level.TierId(), 5);
}

// The same ones until the chest is emptied.
std::mt19937 ChanceOf(const Account& account, std::uint32_t use) {
  return std::mt19937(static_cast<std::uint32_t>(account.IdleSinceTs) ^
                      static_cast<std::uint32_t>(account.Player->Id * 2654435761u) ^ use);
}

}  // namespace

Records::IdleRewardsT IdleRewardsOf(const World& world, const Account& account, std::int64_t now) {
  const std::int64_t seconds = std::clamp<std::int64_t>(now - account.IdleSinceTs, 0, kMostSeconds);
  const auto minutes = static_cast<std::uint32_t>(seconds / 60);
  const auto& settings = world.Data.Get<Tables::GameSettings>();
  Records::IdleRewardsT idle;
  idle.LastCollectTs = account.IdleSinceTs;
  idle.NextRefreshTs = now + kSecondsOfPreview;
  idle.ResourceItemsId = idle.ResourceItemsId2 = {settings.ItemGoldId(), settings.ItemElixirId()};
  const auto fill = [&](std::uint16_t levelNo, auto& perMinute, auto& amounts, auto& perHero) {
    const auto level = FindRow(world.Data.Get<Tables::StaticLevels>(), [&](const auto& row) {
      return row.Type() == Tables::LevelType::Campaign && row.No() == levelNo;
    });
    if (!level) return false;
    perMinute = {level->IdleGoldPerMin(), level->IdleElixirPerMin()};
    for (const float each : perMinute)
      amounts.push_back(static_cast<std::uint32_t>(each * static_cast<float>(seconds) / 60));
    perHero = MinutesPerHero(*level);
    return true;
  };
  const std::uint16_t levelNo = account.Player->NoCampaign;
  fill(levelNo, idle.ResourceItemsPerMin, idle.ResourceItemsAmount, idle.MinutesPerHero);
  const auto fillNext = [&](int no) {
    return fill(static_cast<std::uint16_t>(no), idle.ResourceItemsPerMin2,
                idle.ResourceItemsAmount2, idle.MinutesPerHero2);
  };
  if (!fillNext(levelNo + 1)) fillNext(levelNo);  // there is no better one
  if (idle.MinutesPerHero == 0) return idle;

  std::mt19937 chance = ChanceOf(account, 1);
  for (std::uint32_t i = 0; i < minutes / idle.MinutesPerHero; ++i) {
    const auto hero = DrawLoot(world, world.Own.IdleHeroLoot, chance);
    if (hero) idle.Heroes.push_back(hero->HeroId());
  }
  chance = ChanceOf(account, 2);
  for (std::uint32_t i = 0; i < minutes / kMinutesPerThing; ++i) {
    const auto thing = DrawLoot(world, world.Own.IdleThingLoot, chance);
    if (!thing) continue;
    const auto known = std::ranges::find(idle.ExtraItemsId, thing->ItemId());
    if (known == idle.ExtraItemsId.end()) {
      idle.ExtraItemsId.push_back(thing->ItemId());
      idle.ExtraItemsAmount.push_back(thing->MinCount());
    } else {
      idle.ExtraItemsAmount[static_cast<std::size_t>(known - idle.ExtraItemsId.begin())] +=
          thing->MinCount();
    }
  }
  return idle;
}

}  // namespace Brannick::Server
