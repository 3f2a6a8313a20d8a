#include "server/events.h"

#include <algorithm>

#include "data/tables/player/rankings_generated.h"
#include "server/calendar.h"
#include "server/progress.h"

namespace Brannick::Server {
namespace {

bool IsEventOpen(const Tables::StaticEventEntity& event, const Records::PlayerEventRefT&,
                 std::int64_t now) {
  return event.StartTs() <= now && now < event.EndTs();
}

struct Event {
  Tables::StaticEventEntity Row;
  Records::PlayerEventRefT& Record;
};

Event EventOf(PlayerCall& call, const Schema::BattleT& battle) {
  const auto row = FindById(call.World.Data.Get<Tables::StaticEvents>(), battle.EventId);
  auto* const record = FindRecord(call.Account.Events,
                                  [&](const auto& each) { return each.EventId == battle.EventId; });
  const bool isOpen = row && record && !record->IsDeleted && IsEventOpen(*row, *record, call.Now);
  if (!isOpen) throw Refusal("This event is over");
  return {*row, *record};
}

// Quick and healthy victories are the best ones.
Records::BattleBestScoreDetailsT ScoreOf(const Request& report) {
  const auto points = [&](const std::string& name, std::uint64_t most, std::uint64_t each) {
    const std::uint64_t lost = each * report.Get<std::uint32_t>(name);
    return most - std::min(most, lost);
  };
  Records::BattleBestScoreDetailsT score;
  score.Win = 1000;
  score.Time = points("battle_duration_without_pause", 600, 2);
  score.Moves = points("moves_no", 500, 10);
  score.Health = 10 * std::min(report.Get<std::uint32_t>("player_team_hp_left"), 100u);
  score.RevivePenalty = 200 * std::min(report.Get<std::uint32_t>("revives"), 5u);
  return score;
}

void EndBestScoreBattle(PlayerCall& call, const Schema::BattleT& battle, Event event) {
  const auto details = ScoreOf(call.Request);
  const std::uint64_t score =
      details.Win + details.Time + details.Moves + details.Health - details.RevivePenalty;
  auto& best = RecordOfLevel(call.Account, battle).BestScore;
  event.Record.Score += score - std::min(score, best);
  best = std::max(best, score);
  event.Record.LevelNo =
      std::max(event.Record.LevelNo, static_cast<std::uint16_t>(battle.LevelNo + 1));
  call.Answer.Add(details);
}

}  // namespace

// The report has pairs of a tile's id and how often.
std::uint32_t CountRemovedTiles(const PlayerCall& call, std::string_view tileCode) {
  const auto removed = call.Request.GetList<std::uint32_t>("destroyed_grid_items");
  std::uint32_t count = 0;
  for (std::size_t i = 0; i + 1 < removed.size(); i += 2) {
    const auto tile = FindById(call.World.Data.Get<Tables::StaticLevelTiles>(), removed[i]);
    if (tile && tile->TileCode() == tileCode) count += removed[i + 1];
  }
  return count;
}

bool IsEventOpen(PlayerCall& call, std::uint64_t eventId) {
  const auto row = FindById(call.World.Data.Get<Tables::StaticEvents>(), eventId);
  auto* const record =
      FindRecord(call.Account.Events, [&](const auto& each) { return each.EventId == eventId; });
  return row && record && !record->IsDeleted && IsEventOpen(*row, *record, call.Now);
}

void ScoreSummons(PlayerCall& call, std::uint32_t summonId, std::uint32_t heroes) {
  for (const auto& record : call.Account.Events) {
    const auto row = FindById(call.World.Data.Get<Tables::StaticEvents>(), record->EventId);
    const bool isIts =
        row && row->Type() == Tables::EventType::Summon && row->SummonId() == summonId;
    if (isIts && IsEventOpen(call, record->EventId)) record->Score += heroes;
  }
}

void CountCollectedHeroes(PlayerCall& call) {
  for (const auto& record : call.Account.Events) {
    const auto row = FindById(call.World.Data.Get<Tables::StaticEvents>(), record->EventId);
    if (!row || row->Type() != Tables::EventType::CollectHero) continue;
    record->CollectHeroScores.resize(row->CollectHeroAmount().size());
    for (std::size_t i = 0; i < record->CollectHeroScores.size(); ++i) {
      const auto count = std::ranges::count_if(call.Account.Heroes, [&](const auto& hero) {
        const auto kind = FindById(call.World.Data.Get<Tables::StaticHeroes>(), hero->HeroTpl);
        return !hero->IsDeleted && kind && kind->Color() == row->CollectHeroColor()[i] &&
               hero->Stars >= row->CollectHeroStars()[i];
      });
      auto& score = record->CollectHeroScores[i];
      score = std::max(score, static_cast<std::uint8_t>(std::min<std::ptrdiff_t>(count, 255)));
    }
  }
}

void CheckEventTeam(PlayerCall& call, std::uint64_t eventId, const Records::BattleSetupT& setup) {
  const auto event = FindById(call.World.Data.Get<Tables::StaticEvents>(), eventId);
  if (!event) throw Refusal("This event is over");
  const std::array colours{event->AllowRedHeroes(), event->AllowGreenHeroes(),
                           event->AllowBlueHeroes(), event->AllowYellowHeroes(),
                           event->AllowPurpleHeroes()};
  const std::array deniedClasses{event->DenyAttackerClass(), event->DenyHealerClass(),
                                 event->DenyTankClass(), event->DenySupportClass(),
                                 event->DenyMageClass()};
  const bool isOpenToAll = std::ranges::none_of(colours, std::identity());
  for (const auto& hero : setup.Attackers) {
    const bool isAdmitted = isOpenToAll || colours.at(static_cast<std::size_t>(hero->Color));
    if (!isAdmitted || deniedClasses.at(static_cast<std::size_t>(hero->Class))) {
      throw Refusal("This event doesn't admit one of your heroes: " + hero->Name);
    }
  }
}

void JoinEvents(const World& world, Account& account, std::int64_t now) {
  account.Player->NextEventCheckTs = NextDay(now);
  const auto level = account.Player->NoCampaign;
  for (const auto& event : world.Data.Get<Tables::StaticEvents>().Collection()) {
    const bool isOpen = event.StartTs() <= now && now < event.EndTs() &&
                        event.ReqMinCampaignLevel() <= level &&
                        (event.ReqMaxCampaignLevel() == 0 || level <= event.ReqMaxCampaignLevel());
    const auto isIt = [&](const auto& record) { return record.EventId == event.Id(); };
    if (!isOpen || FindRecord(account.Events, isIt)) continue;
    Records::PlayerEventRefT record;
    record.EventId = static_cast<std::uint32_t>(event.Id());
    record.StartedTs = now;
    record.LastEnergyGainTs = now;
    record.LevelNo = 1;
    record.CollectHeroScores.resize(event.CollectHeroAmount().size());
    AddRecord(account, account.Events, std::move(record));
    if (event.EnergyItemId() == 0) continue;
    auto& energy = ItemOf(account, static_cast<std::uint16_t>(event.EnergyItemId()));
    energy.Amount = std::max<std::uint32_t>(energy.Amount, event.EnergyAtStart());
  }
}

void TakeEventEnergy(PlayerCall& call, const Schema::BattleT& battle,
                     const Tables::StaticLevelEntity& level) {
  const Event event = EventOf(call, battle);
  const auto itemId = static_cast<std::uint16_t>(event.Row.EnergyItemId());
  if (itemId == 0) return;
  auto& energy = ItemOf(call.Account, itemId);
  const std::int64_t minutes = event.Row.EnergyIncreasePeriod();
  Stock stock{energy.Amount, event.Record.LastEnergyGainTs, event.Row.EnergyAtStart(),
              60 * (minutes > 0 ? minutes : 5)};
  const bool isBestScore = event.Row.Type() == Tables::EventType::BestScore;
  stock.Take(isBestScore ? level.EnergyCost() : 1, call.Now);
  energy.Amount = stock.Amount;
  event.Record.LastEnergyGainTs = stock.LastGainTs;
}

void EndEventBattle(PlayerCall& call, const Schema::BattleT& battle, Rewards& rewards) {
  const Event event = EventOf(call, battle);
  if (event.Row.Type() == Tables::EventType::BestScore) {
    EndBestScoreBattle(call, battle, event);
  } else {
    const std::uint32_t keys = CountRemovedTiles(call, "EK");
    event.Record.Score += keys;
    rewards.AddItemSilently(event.Row.ScoreItemId(), keys);
  }
}

Records::PlayerLevelRefT& RecordOfLevel(Account& account, const Schema::BattleT& battle) {
  const auto isIt = [&](const auto& record) {
    return record.Type == battle.Type && record.No == battle.LevelNo;
  };
  if (auto* const record = FindRecord(account.Levels, isIt)) return *record;
  Records::PlayerLevelRefT record;
  record.Type = battle.Type;
  record.No = battle.LevelNo;
  return AddRecord(account, account.Levels, record);
}

}  // namespace Brannick::Server
