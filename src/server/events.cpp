#include "server/events.h"

#include <algorithm>
#include <array>
#include <functional>
#include <utility>

#include "data/tables/battle_fee.h"
#include "data/tables/formulas.h"
#include "data/tables/player/rankings_generated.h"
#include "server/calendar.h"
#include "server/event_calendar.h"
#include "server/milestones.h"
#include "server/progress.h"
#include "server/rankings.h"

namespace Brannick::Server {
namespace {

constexpr std::uint16_t kFirstNewbieLevel = 101;
// In seconds. After this time, the player is assumed to have left the fight, because clients don't
// report that.
constexpr std::int64_t kLongestFight = 60 * 60;

struct Event {
  EventRound Round;
  Records::PlayerEventRefT& Record;
};

std::optional<Event> FindOpen(PlayerCall& call, std::uint64_t eventId, std::int64_t at) {
  auto* const record = FindRecord(call.Account.Events, [&](const auto& each) {
    return each.EventId == eventId && !each.IsDeleted;
  });
  const auto round = record ? FindEvent(call.World, *record) : std::nullopt;
  if (!round || !round->IsOpen(at)) return std::nullopt;
  return Event{*round, *record};
}

std::optional<Event> FindOpen(PlayerCall& call, std::uint64_t eventId) {
  return FindOpen(call, eventId, call.Now);
}

// Resets best scores and milestones, because all rounds of an event share their records.
void ResetRecords(const World& world, Account& account, const Tables::StaticEventEntity& event) {
  if (event.Type() == Tables::EventType::BestScore) {
    const auto levels = event.NewbieFixedOrder() == 0 ? Records::LevelType_EventBestScore
                                                      : Records::LevelType_NewbieEventBestScore;
    for (const auto& level : account.Levels) {
      if (level->Type == levels) level->BestScore = 0;
    }
  }
  for (const std::uint32_t id : event.Milestones()) {
    const auto step = FindById(world.Data.Get<Tables::StaticMilestones>(), id);
    for (const auto& track : account.Milestones) {
      if (step && track->Type == Records::MilestoneType_Event &&
          track->Version == step->Version()) {
        track->TakenBits = 0;
      }
    }
  }
}

// Whether the player also takes part in an earlier round of the same event (`std::less`), or in a
// later one (`std::greater`).
template <class Order>
bool IsInRound(const World& world, const Account& account, Order order, const EventRound& than) {
  return std::ranges::any_of(account.Events, [&](const auto& record) {
    const auto round = record->IsDeleted ? std::nullopt : FindEvent(world, record->EventId);
    return round && round->Row.Id() == than.Row.Id() && order(round->StartTs, than.StartTs);
  });
}

void EndEvents(const World& world, Account& account, std::int64_t now) {
  for (const auto& record : account.Events) {
    const bool isFoughtFor = account.Battle && account.Battle->EventId == record->EventId &&
                             now < account.Battle->BeganTs + kLongestFight;
    if (record->IsDeleted || isFoughtFor) continue;
    const auto round = FindEvent(world, *record);
    if (round && now < round->EndTs) continue;
    record->IsDeleted = true;
    if (!round) continue;
    // New players only see events for new players, so they get nothing for this one. If its goal
    // was to collect heroes, the heroes that they already have count in the next event of this
    // kind.
    if (account.IsNewcomer && round->Row.NewbieFixedOrder() == 0) {
      if (round->Row.Type() == Tables::EventType::CollectHero) account.HasBroughtHeroes = false;
    } else {
      AwardEvent(world, account, *round, *record);
      KeepEventRewards(world, account, round->Row, *record);
    }
    // If the clock was ahead for a while, the player may already have joined a later round of this
    // event. All rounds share their records, so the results of the ended round must be reset.
    if (IsInRound(world, account, std::greater(), *round)) ResetRecords(world, account, round->Row);
    // Events for new players never return, so their energy is of no use any more.
    const auto energy = round->Row.NewbieFixedOrder() != 0 ? round->Row.EnergyItemId() : 0;
    for (const auto item : {round->Row.ScoreItemId(), energy})
      if (item != 0) ItemOf(account, static_cast<std::uint16_t>(item)).Amount = 0;
  }
}

std::int64_t NextChange(const World& world, const Account& account, std::int64_t now) {
  std::int64_t next = NextDay(now);
  const auto add = [&](std::int64_t time) {
    if (time > now) next = std::min(next, time);
  };
  for (const auto& event : world.Data.Get<Tables::StaticEvents>().Collection()) {
    add(event.StartTs());
    add(event.EndTs());
  }
  if (account.Battle) add(account.Battle->BeganTs + kLongestFight);
  // Events for new players end some time after the player joined them.
  for (const auto& record : account.Events)
    if (const auto round = FindEvent(world, *record)) add(round->EndTs);
  return next;
}

Stock EnergyOf(const World& world, const Event& event, const Records::PlayerItemRefT& energy) {
  const auto& row = event.Round.Row;
  const auto gain = Tables::EventEnergyGain(row, world.Data.Get<Tables::GameSettings>());
  return {energy.Amount, event.Record.LastEnergyGainTs, row.EnergyAtStart(), gain.Seconds,
          gain.Amount};
}

// Returns the score of a victory. Quick victories with much health left score highest.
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

void EndBestScoreBattle(PlayerCall& call, const Schema::BattleT& battle, const Event& event) {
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

// Returns how many key tiles were destroyed. The client's report contains the id of each kind of
// tile, followed by the number of destroyed tiles.
std::uint32_t CountRemovedKeys(const PlayerCall& call) {
  const auto removed = call.Request.GetList<std::uint32_t>("destroyed_grid_items");
  std::uint32_t count = 0;
  for (std::size_t i = 0; i + 1 < removed.size(); i += 2) {
    const auto tile = FindById(call.World.Data.Get<Tables::StaticLevelTiles>(), removed[i]);
    if (tile && tile->TileCode() == "EK") count += removed[i + 1];
  }
  return count;
}

}  // namespace

bool IsEventOpen(PlayerCall& call, std::uint64_t eventId) {
  return FindOpen(call, eventId).has_value();
}

bool WasEventOpen(PlayerCall& call, const Schema::BattleT& battle) {
  return FindOpen(call, battle.EventId, battle.BeganTs).has_value();
}

void ScoreSummons(PlayerCall& call, std::uint32_t summonId, std::uint32_t heroes) {
  for (const auto& record : call.Account.Events) {
    const auto event = FindOpen(call, record->EventId);
    if (event && event->Round.Row.Type() == Tables::EventType::Summon &&
        event->Round.Row.SummonId() == summonId) {
      record->Score += heroes;
    }
  }
}

void RefillEventEnergies(PlayerCall& call) {
  for (const auto& record : call.Account.Events) {
    const auto event = FindOpen(call, record->EventId);
    const auto itemId =
        event ? static_cast<std::uint16_t>(event->Round.Row.EnergyItemId()) : std::uint16_t{0};
    if (itemId == 0) continue;
    auto& energy = ItemOf(call.Account, itemId);
    Stock stock = EnergyOf(call.World, *event, energy);
    stock.Refill(call.Now);
    energy.Amount = stock.Amount;
    event->Record.LastEnergyGainTs = stock.LastGainTs;
  }
}

namespace {

// Counts heroes that are new or have just reached the stars that the event asks for. The heroes
// that the player already has count only in his first such event, not again in each round.
void CountCollectedHeroes(PlayerCall& call, const Account& before, const Event& event) {
  const auto& row = event.Round.Row;
  auto& scores = event.Record.CollectHeroScores;
  const bool isFirst = !std::exchange(call.Account.HasBroughtHeroes, true);
  if (isFirst) scores.assign(row.CollectHeroAmount().size(), 0);
  for (const auto& hero : call.Account.Heroes) {
    const auto isIt = [&](const auto& each) { return each.Id == hero->Id; };
    const auto* const known = isFirst ? nullptr : FindRecord(before.Heroes, isIt);
    const int starsBefore = known ? known->Stars : 0;
    if (hero->IsDeleted || hero->Stars <= starsBefore) continue;
    const auto kind = FindById(call.World.Data.Get<Tables::StaticHeroes>(), hero->HeroTpl);
    for (std::size_t i = 0; i < scores.size(); ++i) {
      const int wanted = row.CollectHeroStars()[i];
      const bool isWanted = kind && kind->Color() == row.CollectHeroColor()[i] &&
                            starsBefore < wanted && hero->Stars >= wanted;
      if (isWanted && scores[i] < 255) ++scores[i];
    }
  }
}

}  // namespace

bool HasNewbieEvent(const World& world, const Account& account, std::int64_t now) {
  return std::ranges::any_of(account.Events, [&](const auto& record) {
    const auto round = record->IsDeleted ? std::nullopt : FindEvent(world, *record);
    return round && round->Row.NewbieFixedOrder() != 0 && now < round->EndTs;
  });
}

void UpdateEvents(PlayerCall& call, const Account& before) {
  for (std::size_t i = 0; i < call.Account.Events.size(); ++i) {
    const auto event = FindOpen(call, call.Account.Events[i]->EventId);
    if (event && event->Round.Row.Type() == Tables::EventType::CollectHero) {
      CountCollectedHeroes(call, before, *event);
    }
  }
  call.Account.IsNewcomer &= HasNewbieEvent(call.World, call.Account, call.Now);
}

void CheckEventTeam(PlayerCall& call, std::uint64_t eventId, const Records::BattleSetupT& setup) {
  const auto open = FindOpen(call, eventId);
  if (!open) throw EventEnded();
  const auto* const event = &open->Round.Row;
  const std::array colours{event->AllowRedHeroes(), event->AllowGreenHeroes(),
                           event->AllowBlueHeroes(), event->AllowYellowHeroes(),
                           event->AllowPurpleHeroes()};
  const std::array deniedClasses{event->DenyAttackerClass(), event->DenyHealerClass(),
                                 event->DenyTankClass(), event->DenySupportClass(),
                                 event->DenyMageClass()};
  for (const auto& hero : setup.Attackers) {
    if (!colours.at(static_cast<std::size_t>(hero->Color)) ||
        deniedClasses.at(static_cast<std::size_t>(hero->Class))) {
      throw Refusal("R_EVENT_HERO", hero->Name);
    }
  }
}

void JoinEvents(const World& world, Account& account, std::int64_t now) {
  EndEvents(world, account, now);
  const auto level = account.Player->NoCampaign;
  for (const auto& event : world.Data.Get<Tables::StaticEvents>().Collection()) {
    const bool isOpen = event.StartTs() <= now && now < event.EndTs() &&
                        event.ReqMinCampaignLevel() <= level &&
                        (event.ReqMaxCampaignLevel() == 0 || level <= event.ReqMaxCampaignLevel());
    const auto isIt = [&](const auto& record) { return record.EventId == event.Id(); };
    if (!isOpen || FindRecord(account.Events, isIt)) continue;
    // Rounds of an event share their records. If the player is still fighting in the previous
    // round, he joins this one only after that fight.
    if (IsInRound(world, account, std::less(), *FindEvent(world, event.Id()))) continue;
    Records::PlayerEventRefT record;
    record.EventId = static_cast<std::uint32_t>(event.Id());
    record.StartedTs = now;
    record.LastEnergyGainTs = now;
    record.LevelNo = event.NewbieFixedOrder() == 0 ? 1 : kFirstNewbieLevel;
    record.CollectHeroScores.resize(event.CollectHeroAmount().size());
    AddRecord(account, account.Events, std::move(record));
    ResetRecords(world, account, event);
    if (event.EnergyItemId() == 0) continue;
    auto& energy = ItemOf(account, static_cast<std::uint16_t>(event.EnergyItemId()));
    energy.Amount = std::max<std::uint32_t>(energy.Amount, event.EnergyAtStart());
  }
  account.Player->NextEventCheckTs = NextChange(world, account, now);
}

void TakeEventEnergy(PlayerCall& call, const Schema::BattleT& battle,
                     const Tables::StaticLevelEntity& level) {
  const auto event = FindOpen(call, battle.EventId);
  if (!event) throw EventEnded();
  const auto itemId = static_cast<std::uint16_t>(event->Round.Row.EnergyItemId());
  if (itemId == 0) return;
  auto& energy = ItemOf(call.Account, itemId);
  const std::uint32_t cost =
      Tables::FeeOf(level, &event->Round.Row, call.World.Data.Get<Tables::GameSettings>()).Amount;
  if (energy.Amount < cost) throw Refusal("R_NO_ENERGY");
  Stock stock = EnergyOf(call.World, *event, energy);
  stock.Take(cost, call.Now);
  energy.Amount = stock.Amount;
  event->Record.LastEnergyGainTs = stock.LastGainTs;
}

void EndEventBattle(PlayerCall& call, const Schema::BattleT& battle,
                    const Tables::StaticLevelEntity& level, Rewards& rewards) {
  const auto event = FindOpen(call, battle.EventId, battle.BeganTs);
  std::uint32_t points = 0;
  for (const auto& item : level.RewardItems()) {
    const auto kind = FindById(call.World.Data.Get<Tables::StaticItems>(), item.ItemId());
    const bool isPoints = kind && kind->Type() == Tables::ItemType::EventKey;
    if (isPoints && !event) continue;
    rewards.AddItem(item.ItemId(), item.Amount());
    if (isPoints) points += item.Amount();
  }
  if (!event) {
    call.Answer.Add(Records::BattleBestScoreDetailsT());
    return;
  }
  if (event->Round.Row.Type() == Tables::EventType::BestScore) {
    EndBestScoreBattle(call, battle, *event);
  } else {
    const std::uint32_t keys = CountRemovedKeys(call);  // each key is worth one point
    event->Record.Score += points + keys;
    // The client counts the keys itself, so the answer doesn't list them.
    rewards.AddItemSilently(event->Round.Row.ScoreItemId(), keys);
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
