#include "server/progress.h"

#include <algorithm>

#include "server/calendar.h"

namespace Brannick::Server {

void Stock::Refill(std::int64_t now) {
  if (Amount >= Limit || Period <= 0 || now <= LastGainTs) return;
  const std::int64_t gained = std::min<std::int64_t>((now - LastGainTs) / Period, Limit - Amount);
  Amount += static_cast<std::uint32_t>(gained);
  LastGainTs += gained * Period;
}

void Stock::Take(std::uint32_t amount, std::int64_t now) {
  Refill(now);
  if (Amount >= Limit) LastGainTs = now;
  Amount -= std::min(Amount, amount);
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

namespace {

template <class Change>
void ChangeEnergy(const World& world, Account& account, Change&& change) {
  const auto& settings = world.Data.Get<Tables::GameSettings>();
  auto& energy = ItemOf(account, settings.ItemEnergyId());
  Stock stock{energy.Amount, account.Player->LastEnergyRenew, LevelRow(world, account).EnergyMax(),
              settings.EnergyRenewRateSeconds()};
  change(stock);
  energy.Amount = stock.Amount;
  account.Player->LastEnergyRenew = stock.LastGainTs;
}

}  // namespace

void RefillEnergy(const World& world, Account& account, std::int64_t now) {
  ChangeEnergy(world, account, [&](Stock& energy) { energy.Refill(now); });
}

void TakeEnergy(const World& world, Account& account, std::uint32_t amount, std::int64_t now) {
  ChangeEnergy(world, account, [&](Stock& energy) { energy.Take(amount, now); });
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
