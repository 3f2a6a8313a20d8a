/*
 * Works out what a player's idle chest holds from the time since it was last emptied, so the
 * contents are never stored. Random draws are repeatable, which makes a preview and the later
 * collection agree. `IdleRewardsOf` changes nothing; `EmptyIdleChest` must follow with its result
 * and the same time, and carries unfinished progress over to the next chest.
 */
#include "server/idle.h"

#include <algorithm>

#include "server/battle_setup.h"
#include "server/rewards.h"

namespace Brannick::Server {
namespace {

constexpr std::int64_t kMaxSeconds = 12 * 60 * 60;
constexpr std::int64_t kSecondsOfPreview = 60;
constexpr std::uint32_t kMinutesPerThing = 180;

// Returns how long the chest takes to get another hero. Later tiers are faster.
std::uint32_t MinutesPerHero(const Tables::StaticLevelEntity& level) {
  // The divisor is limited to 3 to 6, so tier 0 takes 720 / 3 = 240 minutes per hero and tier 5 or
  // above takes 120.
  constexpr std::uint32_t kMinutes = kMaxSeconds / 60;
  static_assert(kMinutes % (3 * 4 * 5) == 0, "a full chest would have fewer heroes than promised");
  return kMinutes / std::clamp<std::uint32_t>(level.TierId() + 1u, 3, 6);
}

// A clock that was set back counts as no time, instead of wrapping to a huge unsigned number.
std::uint32_t SecondsIn(const Account& account, std::int64_t now) {
  return static_cast<std::uint32_t>(
      std::clamp<std::int64_t>(now - account.IdleSinceTs, 0, kMaxSeconds));
}

// Returns how many heroes or extra items the chest gets in this time. The chest is full after
// `kMaxSeconds`, so later time doesn't count.
std::uint32_t CountIn(std::uint32_t seconds, std::uint32_t minutesForOne) {
  // Both divisions round down: 20,000 seconds are 333 minutes, which give one item at 180 minutes
  // each.
  return std::min<std::uint32_t>(seconds, kMaxSeconds) / 60 / minutesForOne;
}

// Returns a generator that gives the same random numbers until the chest is emptied. `use` is 1 for
// heroes and 2 for extra items, so that they get different numbers.
std::mt19937 ChanceOf(const Account& account, std::uint32_t use) {
  return std::mt19937(static_cast<std::uint32_t>(account.IdleSinceTs) ^
                      static_cast<std::uint32_t>(account.Player->Id * 2654435761u) ^ use);
}

// Refers to one of the two sets of fields in the rewards, so that `Fill` can serve the current and
// the next level.
struct Income {
  std::vector<float>& PerMinute;
  std::vector<std::uint32_t>& Amounts;
  std::uint32_t& MinutesPerHero;
};

// Appends to the amounts, which must be empty before. Gold comes before elixir, in the order of
// the item ids. Fractions are dropped: 2.5 per minute for 90 seconds gives 3.
void Fill(const Income& income, const Tables::StaticLevelEntity& level, std::uint32_t seconds) {
  income.PerMinute = {level.IdleGoldPerMin(), level.IdleElixirPerMin()};
  for (const float each : income.PerMinute)
    income.Amounts.push_back(static_cast<std::uint32_t>(each * static_cast<float>(seconds) / 60));
  income.MinutesPerHero = MinutesPerHero(level);
}

void AddHeroes(const World& world, const Account& account, std::uint32_t count,
               Records::IdleRewardsT& idle) {
  // Starts the same sequence on every call, so a longer wait adds draws after the earlier ones.
  std::mt19937 chance = ChanceOf(account, 1);
  for (std::uint32_t i = 0; i < count; ++i) {
    const auto hero = DrawLoot(world, world.OwnData.IdleHeroLoot, chance);
    if (hero) idle.Heroes.push_back(hero->HeroId());
  }
}

void AddThings(const World& world, const Account& account, std::uint32_t count,
               Records::IdleRewardsT& idle) {
  std::mt19937 chance = ChanceOf(account, 2);
  for (std::uint32_t i = 0; i < count; ++i) {
    const auto thing = DrawLoot(world, world.OwnData.IdleThingLoot, chance);
    if (!thing) continue;
    // Ids and amounts are parallel lists. An item drawn twice with a count of 2 stays one entry
    // with an amount of 4.
    const auto known = std::ranges::find(idle.ExtraItemsId, thing->ItemId());
    if (known == idle.ExtraItemsId.end()) {
      idle.ExtraItemsId.push_back(thing->ItemId());
      idle.ExtraItemsAmount.push_back(thing->MinCount());
    } else {
      idle.ExtraItemsAmount[static_cast<std::size_t>(known - idle.ExtraItemsId.begin())] +=
          thing->MinCount();
    }
  }
}

}  // namespace

Records::IdleRewardsT IdleRewardsOf(const World& world, const Account& account, std::int64_t now) {
  const std::uint32_t seconds = SecondsIn(account, now);
  const auto& settings = world.Data.Get<Tables::GameSettings>();
  Records::IdleRewardsT idle;
  idle.LastCollectTs = account.IdleSinceTs;
  idle.NextRefreshTs = now + kSecondsOfPreview;
  idle.ResourceItemsId = idle.ResourceItemsId2 = {settings.ItemGoldId(), settings.ItemElixirId()};
  const std::uint16_t levelNo = account.Player->NoCampaign;
  const auto level = FindLevel(world, Records::LevelType_Campaign, levelNo);
  // Without a level there is no income, and the lists of rates and amounts stay empty.
  if (!level) return idle;
  Fill({idle.ResourceItemsPerMin, idle.ResourceItemsAmount, idle.MinutesPerHero}, *level, seconds);
  const auto next =
      FindLevel(world, Records::LevelType_Campaign, static_cast<std::uint16_t>(levelNo + 1));
  // After the last level, the forecast repeats the current one.
  Fill({idle.ResourceItemsPerMin2, idle.ResourceItemsAmount2, idle.MinutesPerHero2},
       next ? *next : *level, seconds);
  // Includes the seconds left over from the last chest, so collecting often loses no progress.
  AddHeroes(world, account, CountIn(account.IdleSecondsForHero + seconds, idle.MinutesPerHero),
            idle);
  AddThings(world, account, CountIn(account.IdleSecondsForThing + seconds, kMinutesPerThing), idle);
  return idle;
}

void EmptyIdleChest(Account& account, const Records::IdleRewardsT& idle, std::int64_t now) {
  const std::uint32_t seconds = SecondsIn(account, now);
  // Avoids a division by zero if no level was found; the old progress is then kept.
  if (idle.MinutesPerHero > 0)
    account.IdleSecondsForHero =
        (account.IdleSecondsForHero + seconds) % (idle.MinutesPerHero * 60);
  // With 5,000 seconds left over and 7,000 new ones, one item was given for 10,800, and 1,200
  // remain.
  account.IdleSecondsForThing = (account.IdleSecondsForThing + seconds) % (kMinutesPerThing * 60);
  // Must come last, because the elapsed time was measured from the old value. The new one also
  // changes the random numbers.
  account.IdleSinceTs = now;
}

}  // namespace Brannick::Server
