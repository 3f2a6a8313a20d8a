// Events, rankings and the arena.
#include "server/events.h"
#include "server/answers/common.h"
#include "server/calendar.h"
#include "server/rankings.h"

namespace Brannick::Server {
namespace {

void GetEvents(PlayerCall& call) {
  JoinEvents(call.World, call.Account, call.Now);
}

void GetRanking(PlayerCall& call) {
  if (call.Request.Text("type") == "PvP") {
    StartDueDay(call);
    call.Answer.Add(ArenaLadder(call.World, call.Account,
                                static_cast<std::uint32_t>(DayNumber(call.Now)), call.Now));
    return;
  }
  const auto id = call.Request.Get<std::uint32_t>("event_id");
  const auto* const record =
      FindRecord(call.Account.Events, [&](const auto& each) { return each.EventId == id; });
  if (!record) throw EventEnded();
  auto ladder = EventLadder(call.World, call.Account, *record, call.Now);
  ladder.League = call.Request.Get<std::uint16_t>("league");
  call.Answer.Add(ladder);
}

}  // namespace

std::span<const PlayerRoute> EventRoutes() {
  static constexpr PlayerRoute kRoutes[] = {
      {"api/events/getevents", GetEvents},
      {"api/rankings/get", GetRanking},
  };
  return kRoutes;
}

}  // namespace Brannick::Server
