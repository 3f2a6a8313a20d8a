#include "server/stored_times.h"

#include <algorithm>

#include "server/calendar.h"
#include "server/event_calendar.h"
#include "server/offers.h"

namespace Brannick::Server {
namespace {

template <class Time>
void Limit(Time& time, std::int64_t latest) {
  time = std::min(time, static_cast<Time>(latest));
}

void BringBackDays(Account& account, std::int64_t now) {
  auto& player = *account.Player;
  Limit(player.NextDailyJobsTs, NextDay(now));
  Limit(player.NextWeeklyJobsTs, NextWeek(now));
  Limit(player.NextMonthlyJobsTs, NextMonth(now));
  Limit(player.NextSummonDailyTs, NextDay(now));
  Limit(player.NextSummonColorTs, NextDay(now));
  Limit(player.NextEventCheckTs, NextDay(now));
  Limit(account.NextGiftTs, NextWeek(now));
  Limit(account.ArenaSettledDay, DayNumber(now) - 1);
}

// Those of rounds that haven't begun go, so that the player can join them then.
void BringBackEvents(const World& world, Account& account, std::int64_t now) {
  for (const auto& record : account.Events) {
    Limit(record->StartedTs, now);
    Limit(record->LastEnergyGainTs, now);
    const auto round = FindEvent(world, record->EventId);
    if (round && round->StartTs > now) record->IsDeleted = true;
  }
}

void BringBackMissions(const World& world, Account& account, std::int64_t now) {
  for (const auto& mission : account.Missions) {
    const auto kind = FindById(world.Data.Get<Tables::StaticMissions>(), mission->MissionId);
    if (kind) Limit(mission->MissionEndTs, now + kind->Duration());
  }
}

}  // namespace

void BringBackTimes(const World& world, Account& account, std::int64_t now) {
  Limit(account.Player->CreatedTs, now);
  Limit(account.Player->LastEnergyRenew, now);
  Limit(account.IdleSinceTs, now);
  if (account.Battle) Limit(account.Battle->BeganTs, now);
  BringBackDays(account, now);
  BringBackEvents(world, account, now);
  BringBackMissions(world, account, now);
  BringBackOffers(world, account, now);
  for (const auto& message : account.Messages)
    Limit(message->CreatedAt, now);
  for (const auto& win : account.JackpotWins)
    Limit(win->Ts, now);
}

}  // namespace Brannick::Server
