#include "server/progress.h"

#include <algorithm>

#include "server/calendar.h"

namespace Brannick::Server {

Stock RefillStock(Stock stock, Refill refill, std::int64_t now) {
  if (stock.Amount >= refill.Limit) return {stock.Amount, now};
  const std::int64_t past = std::max<std::int64_t>(now - stock.LastGainTs, 0);
  const std::int64_t gained = refill.Seconds > 0 ? past / refill.Seconds : 0;
  if (gained >= refill.Limit - stock.Amount) return {refill.Limit, now};
  return {stock.Amount + static_cast<std::uint32_t>(gained),
          stock.LastGainTs + gained * refill.Seconds};
}

Tables::StaticPlayerExpEntity LevelRow(const World& world, const Account& account) {
  const auto experience = AmountOf(account, world.Data.Get<Tables::GameSettings>().ItemExpId());
  Tables::StaticPlayerExpEntity found;
  for (const auto& row : world.Data.Get<Tables::StaticPlayerExps>().Collection()) {
    if (row.Exp() <= experience && row.Level() > found.Level()) found = row;
  }
  return found;
}

void UpdateLevel(const World& world, Account& account) {
  const auto row = LevelRow(world, account);
  account.Player->Level = row.Level();
  account.Player->HeroesCapacity = row.HeroesCapacity();
}

void RefillEnergy(const World& world, Account& account, std::int64_t now) {
  const auto& settings = world.Data.Get<Tables::GameSettings>();
  auto& energy = ItemOf(account, settings.ItemEnergyId());
  const Stock stock =
      RefillStock({energy.Amount, account.Player->LastEnergyRenew},
                  {LevelRow(world, account).EnergyMax(), settings.EnergyRenewRateSeconds()}, now);
  energy.Amount = stock.Amount;
  account.Player->LastEnergyRenew = stock.LastGainTs;
}

void TakeEnergy(const World& world, Account& account, std::uint32_t amount, std::int64_t now) {
  RefillEnergy(world, account, now);
  TakeItem(account, world.Data.Get<Tables::GameSettings>().ItemEnergyId(), amount);
}

void StartDay(const World& world, Account& account, std::int64_t now) {
  auto& player = *account.Player;
  if (now < player.NextDailyJobsTs) return;
  player.NextDailyJobsTs = NextDay(now);
  player.NextWeeklyJobsTs = NextWeek(now);
  player.NextMonthlyJobsTs = NextMonth(now);
  player.DailyBonusClaimedToday = false;
  player.ExpeditionSkipTicketsDailyBought = 0;
  const auto& settings = world.Data.Get<Tables::GameSettings>();
  auto& arenaEnergy = ItemOf(account, settings.PvPCurrencyItemId());
  arenaEnergy.Amount = std::max<std::uint32_t>(arenaEnergy.Amount, settings.PvPDailyEnergyAmount());
}

void FinishMissions(Account& account, std::int64_t now) {
  for (const auto& mission : account.Missions) {
    if (mission->Status == Records::MissionStatus_Started && mission->MissionEndTs <= now) {
      mission->Status = Records::MissionStatus_Finished;
    }
  }
}

}  // namespace Brannick::Server
