#include "server/stored_times.h"

#include <algorithm>

#include "server/calendar.h"
#include "server/offers.h"

namespace Brannick::Server {
namespace {

// The start of the year in which the game came out. If the machine's clock shows an earlier time,
// it was never set, so no stored times are corrected.
constexpr std::int64_t kRelease = 1'767'225'600;
// If the season still lasts longer than this, it started while the clock was ahead, and its end is
// corrected. A shorter season stays as it is, because the clock may be behind now. Then a
// correction would end the season too early, and the player would lose his points.
constexpr std::int64_t kLongestSeason = 100 * kDay;

template <class Time>
void Limit(Time& time, std::int64_t latest) {
  time = std::min(time, static_cast<Time>(latest));
}

void LimitDays(Account& account, std::int64_t now) {
  auto& player = *account.Player;
  Limit(player.NextDailyJobsTs, NextDay(now));
  if (player.NextWeeklyJobsTs > NextWeek(now) + 7 * kDay) player.NextWeeklyJobsTs = NextWeek(now);
  if (player.NextMonthlyJobsTs > now + kLongestSeason) player.NextMonthlyJobsTs = NextMonth(now);
  Limit(player.NextSummonDailyTs, NextDay(now));
  Limit(player.NextSummonColorTs, NextDay(now));
  Limit(player.NextEventCheckTs, NextDay(now));
  Limit(account.NextGiftTs, NextWeek(now));
}

void LimitArenaDays(Account& account, std::int64_t now) {
  const std::int64_t yesterday = DayNumber(now) - 1;
  for (const auto& day : account.ArenaDays) {
    const bool hasPaid = day->PvpDay > yesterday && day->PvpDay <= account.ArenaSettledDay;
    if (hasPaid) day->Attempts = 0;
  }
  Limit(account.ArenaSettledDay, yesterday);
}

void LimitMissionTimes(const World& world, Account& account, std::int64_t now) {
  for (const auto& mission : account.Missions) {
    const auto kind = FindById(world.Data.Get<Tables::StaticMissions>(), mission->MissionId);
    if (kind) Limit(mission->MissionEndTs, now + kind->Duration());
  }
}

}  // namespace

void LimitStoredTimes(const World& world, Account& account, std::int64_t now) {
  if (now < kRelease) return;
  Limit(account.Player->CreatedTs, now);
  Limit(account.Player->LastEnergyRenew, now);
  Limit(account.IdleSinceTs, now);
  if (account.Battle) Limit(account.Battle->BeganTs, now);
  LimitDays(account, now);
  LimitArenaDays(account, now);
  for (const auto& event : account.Events) {
    Limit(event->StartedTs, now);
    Limit(event->LastEnergyGainTs, now);
  }
  LimitMissionTimes(world, account, now);
  LimitOfferTimes(world, account, now);
  for (const auto& message : account.Messages)
    Limit(message->CreatedAt, now);
  for (const auto& win : account.JackpotWins)
    Limit(win->Ts, now);
}

}  // namespace Brannick::Server
