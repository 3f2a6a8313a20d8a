/*
 * Keeps an account in step with the clock and the player's experience. Nothing runs on a timer:
 * callers pass the current time, and the code works out from stored times what was gained and
 * which periods are over. Energy is copied into a temporary Stock, changed there and written back.
 * StartDay leads the renewals and must compare the stored due times with now before it replaces
 * them.
 */
#include "server/progress.h"

#include <algorithm>
#include <array>
#include <utility>

#include "server/calendar.h"
#include "server/milestones.h"
#include "server/missions.h"
#include "server/offers.h"
#include "server/old_records.h"
#include "server/quests.h"
#include "server/rankings.h"

namespace Brannick::Server {

void Stock::Refill(std::int64_t now) {
  if (Amount >= Limit || Period <= 0 || Gain == 0 || now <= LastGainTs) return;
  const std::int64_t gained =
      std::min<std::int64_t>((now - LastGainTs) / Period * Gain, Limit - Amount);
  Amount += static_cast<std::uint32_t>(gained);
  // Moves on by whole periods only, so that a started period still counts. With a period of 300, a
  // gain of 1 and a last gain at 1000, a refill at 1700 adds 2 and sets the time to 1600, which
  // keeps the other 100 seconds.
  LastGainTs += gained / Gain * Period;
}

void Stock::Take(std::uint32_t amount, std::int64_t now) {
  Refill(now);
  // Time spent at the limit earns nothing, so the first period starts with this use. The check
  // must come after Refill and before the amount falls.
  if (Amount >= Limit) LastGainTs = now;
  Amount -= std::min(Amount, amount);
}

Tables::StaticPlayerExpEntity LevelRow(const World& world, const Account& account) {
  const auto experience = AmountOf(account, world.Data.Get<Tables::GameSettings>().ItemExpId());
  Tables::StaticPlayerExpEntity found;
  for (const auto& row : world.Data.Get<Tables::StaticPlayerExps>().Collection()) {
    // The rows may be in any order. If the player has reached none of them, the result is a
    // default row.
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
  // The limit follows from the experience, not the stored level, so it is right even before
  // UpdateLevel has run.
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

void SendMessage(Account& account, Records::PlayerMessageRefT message, std::int64_t now) {
  if (!HasRoomForMessage(account)) return;
  message.CreatedAt = now;
  AddRecord(account, account.Messages, std::move(message));
}

namespace {

// Sends another message each day, but none that is still unread in the mailbox.
void SendDailyMessage(const World& world, Account& account, std::int64_t now) {
  const auto& messages = world.OwnData.DailyMessages;
  for (std::size_t i = 0; i < messages.size(); ++i) {
    // Day 23 with 10 messages starts at index 3 and goes on from there, past the end to 0, until a
    // title isn't waiting unread. If all are, nothing is sent.
    const auto& message =
        *messages[(static_cast<std::size_t>(DayNumber(now)) + i) % messages.size()];
    const bool isThere = std::ranges::any_of(account.Messages, [&](const auto& each) {
      return !each->IsDeleted && !each->IsRead && each->Title == message.Title;
    });
    if (!isThere) return SendMessage(account, message, now);
  }
}

// Restarts the reward tracks that last for a season, and offers the new season's passes.
void StartSeason(const World& world, Account& account, std::int64_t now) {
  using enum Tables::MilestoneType;
  // The old value is when the last season was due to end, which may be long before now.
  const std::int64_t end = std::exchange(account.Player->NextMonthlyJobsTs, NextMonth(now));
  if (end == 0) return;  // a new account has nothing to restart
  RestartTracks(world, account, std::array{Quest, QuestPass}, end);
  RestartTracks(world, account, std::array{Mission, MissionPass}, end);
  account.Player->IsHeroOfTheMonthAvailable = true;
  UpdateOffers(world, account, now);
}

void RenewDailyThings(World& world, Account& account, std::int64_t now) {
  using enum Tables::MilestoneType;
  RestartQuests(world, account, Tables::QuestType::DailyQuest);
  RestartTracks(world, account, std::array{DailyQuest}, now);
  RestartDoneTrack(world, account, DailyBonus);
  account.SentMissions.clear();
  OfferMissions(world, account);
  SendDailyMessage(world, account, now);
  for (const auto& row : account.ShopRows)
    row->BoughtCnt = 0;
  for (const auto& record : account.Offers) {
    const auto offer = FindById(world.Data.Get<Tables::StaticOffers>(), record->Offer);
    if (offer && offer->ResetDaily()) record->Count = 0;
  }
}

}  // namespace

void StartDay(World& world, Account& account, std::int64_t now) {
  auto& player = *account.Player;
  SettleArena(world, account, now);
  if (now < player.NextDailyJobsTs) return;
  // A new account has nothing to renew.
  if (player.NextDailyJobsTs != 0) RenewDailyThings(world, account, now);
  // Weeks and seasons are checked only when a new day is due. However long the player was away,
  // each renewal runs once, since the next times are computed from now.
  if (player.NextWeeklyJobsTs != 0 && now >= player.NextWeeklyJobsTs) {
    RestartQuests(world, account, Tables::QuestType::WeeklyQuest);
    RestartTracks(world, account, std::array{Tables::MilestoneType::WeeklyQuest}, now);
  }
  if (now >= player.NextMonthlyJobsTs) StartSeason(world, account, now);
  player.NextDailyJobsTs = NextDay(now);
  player.NextWeeklyJobsTs = NextWeek(now);
  player.SummonColor = static_cast<Records::HeroColor>(DayNumber(now) % 5);
  player.NextSummonColorTs = NextDay(now);
  player.DailyBonusClaimedToday = false;
  player.ExpeditionSkipTicketsDailyBought = 0;
  const auto& settings = world.Data.Get<Tables::GameSettings>();
  auto& arenaEnergy = ItemOf(account, settings.PvPCurrencyItemId());
  // Fills up but takes nothing away: with a daily amount of 5, 2 become 5 and 8 stay 8.
  arenaEnergy.Amount = std::max<std::uint32_t>(arenaEnergy.Amount, settings.PvPDailyEnergyAmount());
}

}  // namespace Brannick::Server
