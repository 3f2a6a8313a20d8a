// Events, rankings and the arena.
#include <algorithm>

#include "base/enum_names.h"
#include "data/tables/player/rankings_generated.h"
#include "server/answers/common.h"
#include "server/battle_setup.h"
#include "server/calendar.h"
#include "server/events.h"

namespace Brannick::Server {
namespace {

// All that are open come, whether the client knows them or not.
void GetEvents(PlayerCall& call) {
  JoinEvents(call.World, call.Account, call.Now);
  for (const auto& event : call.Account.Events)
    call.Answer.Add(*event);
}

std::uint64_t OwnScore(const PlayerCall& call, const Records::RankingLadderT& ranking) {
  if (ranking.Type == Records::RankingType_PvP) {
    const auto isToday = [&](const auto& day) { return day.PvpDay == ranking.PvpDay; };
    const auto* const today = FindRecord(call.Account.ArenaDays, isToday);
    return today ? today->Wins : 0;
  }
  const auto isIt = [&](const auto& event) { return event.EventId == ranking.EventId; };
  const auto* const event = FindRecord(call.Account.Events, isIt);
  return event ? event->Score : 0;
}

// Nobody else plays here, so the others are made up.
void GetRanking(PlayerCall& call) {
  constexpr int kOthers = 9;
  const bool isArena = call.Request.Text("type") == "PvP";
  const auto& player = *call.Account.Player;
  Records::RankingLadderT ranking;
  ranking.Type = isArena ? Records::RankingType_PvP : Records::RankingType_Event;
  ranking.EventId = call.Request.Get<std::uint32_t>("event_id");
  ranking.League = call.Request.Get<std::uint16_t>("league");
  if (isArena) {
    ranking.PvpDay = static_cast<std::uint32_t>(DayNumber(call.Now));
    ranking.MainLeague = Base::EnumText(Tables::PvpLeague::Wooden1);
  }
  for (int i = 1; i <= kOthers; ++i) {
    const std::int64_t id = DayNumber(call.Now) * 100 + i;
    const Opponent opponent = MakeOpponent(call.World, call.Account, id);
    auto position = std::make_unique<Records::LadderPositionT>();
    position->PlayerName = opponent.Name;
    position->AvatarFile = opponent.AvatarFile;
    position->AId = id;
    position->TeamPower = position->PvpDefPower = opponent.Power;
    ranking.Ladder.push_back(std::move(position));
  }
  std::ranges::sort(ranking.Ladder, std::greater(),
                    [](const auto& position) { return position->TeamPower; });
  for (std::size_t i = 0; i < ranking.Ladder.size(); ++i)
    ranking.Ladder[i]->Score = ranking.Ladder.size() - i;
  auto own = std::make_unique<Records::LadderPositionT>();
  own->PlayerId = player.Id;
  own->PlayerName = player.Name;
  own->AvatarFile = player.AvatarFile;
  own->Score = OwnScore(call, ranking);
  const auto isBelow = [&](const auto& other) { return other->Score < own->Score; };
  const auto place = std::ranges::find_if(ranking.Ladder, isBelow);
  ranking.Ladder.insert(place, std::move(own));
  call.Answer.Add(ranking);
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
