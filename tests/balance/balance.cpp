// Plays the sample game for a month: three times a day, without paying, with the real server and
// the real rules, but without screens. Prints a line for each day, and then where the player was
// defeated, what he won, and how much of each item he earned and spent.
//   balance        plays 30 days
//   balance 7      plays 7 days
//   balance 7 9    also plays each level near the player's own nine times a day, and prints how
//                  many of these battles he would win
//   balance 30 0 2 plays 30 days with other random numbers
//   balance levels prints how often three bots win each level and floor when the player first
//                  comes there
//   balance tune   does the same, but first finds out how strong the enemies of each level should
//                  be. Multiply the percentages in EnemyStrengths.json by these factors
//   balance tune 2 does the same with other random numbers
//   balance save FOLDER [LUCK]
//                  saves the game when the player first comes to each level.
//                  `client --data FOLDER/42` continues it at level 42
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "base/number_text.h"
#include "data/root/data_root.h"
#include "data/tables/static/game_settings.h"
#include "model/events/arena.h"
#include "model/events/rankings.h"
#include "model/items/item_template.h"
#include "tests/balance/bots.h"
#include "tests/support/application/simulated_player.h"

namespace {

using Brannick::Tables::LevelType;
using Items = std::map<uint16_t, SimulatedPlayer::Flow>;

std::string Counted(const SimulatedPlayer::Day& day, std::initializer_list<LevelType> types) {
  SimulatedPlayer::Battles sum;
  for (const LevelType type : types) {
    const auto fights = day.Fights.find(type);
    if (fights == day.Fights.end()) continue;
    sum.Won += fights->second.Won;
    sum.Lost += fights->second.Lost;
  }
  return std::to_string(sum.Won) + "-" + std::to_string(sum.Lost);
}

void PrintDay(const SimulatedPlayer& player, const Brannick::Data::DataRoot& data, int number) {
  using enum LevelType;
  const auto& day = player.Today();
  const auto& settings = data.GameSettings();
  std::printf(
      "%3d %4u %5s %4u %5d %2u %4zu %4lld %5u %5s %5s %5s %3d %5s %3d %3d %4d ", number,
      player.LevelNo(Campaign), Counted(day, {Campaign}).c_str(), player.TeamLevel(),
      player.TeamPower(), player.HighestStars(), player.HeroesCount(),
      static_cast<long long>(player.FreePlaces()), player.LevelNo(GhostTower),
      Counted(day, {GhostTower}).c_str(),
      Counted(day, {ExpeditionElixir, ExpeditionGem, ExpeditionGold, ExpeditionBattleItems,
                    ExpeditionHeroShards})
          .c_str(),
      Counted(day, {PvP}).c_str(), day.ArenaPlace,
      Counted(day, {Event, EventBestScore, NewbieEventBestScore, NewbieEventCollect}).c_str(),
      day.Milestones, day.Purchases, day.Seconds / 60);
  for (const auto item : {settings.ItemGoldId(), settings.ItemElixirId(), settings.ItemGemsId(),
                          settings.ItemEnergyId()}) {
    const auto flow = day.Items.find(item);
    const auto moved = flow == day.Items.end() ? SimulatedPlayer::Flow() : flow->second;
    std::printf(" | %6u +%-5llu -%-5llu", player.Amount(item),
                static_cast<unsigned long long>(moved.Earned),
                static_cast<unsigned long long>(moved.Spent));
  }
  std::printf("\n");
  std::fflush(stdout);
}

// Prints where the player was defeated, and how often before he first won.
void PrintDefeats(const SimulatedPlayer& player) {
  for (const LevelType type : {LevelType::Campaign, LevelType::GhostTower}) {
    std::printf("\ndefeats in %s:", std::string(Base::EnumText(type)).c_str());
    for (const auto& [level, times] : player.Defeats())
      if (level.first == type) std::printf(" %d:%d", level.second, times);
  }
  std::printf("\n");
}

void PrintItems(const SimulatedPlayer& player, Brannick::Data::DataRoot& data, const Items& items) {
  std::printf("\n%-28s %8s %8s %8s\n", "", "earned", "spent", "left");
  for (const auto& [item, flow] : items) {
    std::printf("%-28s %8llu %8llu %8u\n",
                data.ItemsTemplates().GetOrDefault(item, true)->Name().c_str(),
                static_cast<unsigned long long>(flow.Earned),
                static_cast<unsigned long long>(flow.Spent), player.Amount(item));
  }
  const auto& settings = data.GameSettings();
  for (const auto item : {settings.ItemGoldId(), settings.ItemElixirId(), settings.ItemGemsId()}) {
    std::printf("\n%s came from\n", data.ItemsTemplates().GetOrDefault(item, true)->Name().c_str());
    for (const auto& [source, amount] : player.ItemSources().at(item))
      std::printf("%8llu  %s\n", static_cast<unsigned long long>(amount), source.c_str());
  }
}

// Prints how often the player would win each level. Levels far from his own aren't tried.
void PrintChances(SimulatedPlayer& player, LevelType type, int levels, int tries) {
  constexpr int kBehind = 5;
  constexpr int kAhead = 15;
  const int next = player.LevelNo(type);
  std::printf("    ");
  for (int number = 1; number <= levels; ++number) {
    const bool isNear = number >= next - kBehind && number <= next + kAhead;
    const auto won = isNear ? player.TryOut(type, static_cast<uint16_t>(number), tries) : 0;
    std::printf("%s%s", isNear ? std::to_string(won).c_str() : ".", number % 10 == 0 ? " " : "");
  }
  std::printf("\n");
}

// Returns how many of 100 tries the average bot should win when the player first comes to a level.
// Each region begins with an easier level. Bosses are the hardest, since the player can try again,
// use items and revive his heroes. For a boss, the result applies from the day that `DayOf`
// returns.
int Goal(LevelType type, int level) {
  if (type == LevelType::GhostTower) return level % 5 == 0 ? 5 : 75;
  if (type != LevelType::Campaign) return 50;
  if (level < 10) return 95;
  if (level % 10 == 0) return level == 10 ? 45 : 5;
  return level % 10 == 1 ? 90 : 80;
}

// Returns the day from which the player should be able to win a level. The bosses of campaign and
// tower stop him until he has grown strong enough. He needs more than a month to beat the tower's
// last boss.
int DayOf(LevelType type, int level) {
  const bool isCampaign = type == LevelType::Campaign;
  const int step = isCampaign ? 10 : 5;
  if ((!isCampaign && type != LevelType::GhostTower) || level % step != 0 || level == step)
    return 1;
  constexpr int kCampaign[] = {2, 4, 7, 10, 14};
  constexpr int kTower[] = {2, 4, 8, 14, 21, 28, 40};
  return (isCampaign ? kCampaign : kTower)[level / step - 2];
}

class LevelReport {
 public:
  LevelReport(SimulatedPlayer& player, Brannick::Data::DataRoot& data, bool isTuning)
      : _player(player), _data(data), _isTuning(isTuning) {
    std::printf(
        "won in %% by the careless, the average and the careful bot,\n"
        "then taps, misses, dead heroes and seconds of the average bot\n"
        "%-16s power strength   won            taps missed  dead seconds\n",
        "");
  }

  // Returns the factor for the strength of a level's enemies. It is computed when the player first
  // comes to the level, and doesn't change afterwards.
  double StrengthFor(LevelType type, uint16_t number, int day) {
    constexpr double kTooStrong = 5;
    if (type == LevelType::PvP) {
      VisitArena();
      return 1;
    }
    if (_isTuning && day < DayOf(type, number)) return kTooStrong;
    const auto [place, isNew] = _strengths.try_emplace({type, number}, 1);
    if (!isNew) return place->second;
    const auto sides = _player.LookAt(type, number);
    // Campaign levels with goals are hard because the number of moves is limited, so the strength
    // of their enemies isn't tuned. The first levels and floors aren't tuned either, since any team
    // should win them.
    const bool isTuned =
        _isTuning && (type == LevelType::GhostTower
                          ? number > kUntunedFloorCount
                          : type != LevelType::Campaign ||
                                (number > kUntunedLevelCount && sides.Params->GameController == 0));
    if (isTuned) place->second = FindStrength(sides, type, number);
    Print(sides, type, number, place->second);
    return place->second;
  }

 private:
  static constexpr int kUntunedLevelCount = 5;
  static constexpr int kUntunedFloorCount = 9;
  static constexpr int kTries = 40;

  struct Sum {
    int Won = 0;
    Outcome All;
  };

  // Prints the chances against three opponents, once in each league.
  void VisitArena() {
    const auto ranking = _data.RankingsCache().UpdateCache(_data.RankingLadder());
    if (!_leagues.insert(ranking->PvpLeague()).second) return;
    std::vector<int64_t> opponents;
    for (const auto& position : ranking->AllPositions())
      if (!position->IsCurrentPlayer()) opponents.push_back(position->PvPId());
    std::printf("%s, the best opponent, one in the middle and the last:\n",
                std::string(Base::EnumText(ranking->PvpLeague())).c_str());
    for (const int64_t id : {opponents.front(), opponents[opponents.size() / 2], opponents.back()})
      Print(_player.LookAt(LevelType::PvP, 1, {Base::ToText(id)}), LevelType::PvP, 1, 1);
  }

  Outcome PlayOne(const SimulatedPlayer::Sides& sides, LevelType type, uint16_t number, Bot bot,
                  double strength, int luck) {
    const auto battle = _player.Stage(sides, type, number, luck + 1, strength);
    return Play(*battle, bot, sides.Params->ProjectilesController == 1,
                static_cast<uint32_t>(luck));
  }

  Sum PlayAll(const SimulatedPlayer::Sides& sides, LevelType type, uint16_t number, Bot bot,
              double strength) {
    Sum sum;
    for (int i = 0; i < kTries; ++i) {
      const Outcome one = PlayOne(sides, type, number, bot, strength, i);
      sum.Won += one.IsWon;
      sum.All.Taps += one.Taps;
      sum.All.Misses += one.Misses;
      sum.All.Dead += one.Dead;
    }
    return sum;
  }

  double FindStrength(const SimulatedPlayer::Sides& sides, LevelType type, uint16_t number) {
    const int goal = (Goal(type, number) * kTries + 99) / 100;
    const auto isEasy = [&](double strength) {
      int won = 0;
      for (int i = 0; i < kTries && won < goal && won + kTries - i >= goal; ++i)
        won += PlayOne(sides, type, number, Bot::Average, strength, i).IsWon;
      return won >= goal;
    };
    // Campaign and tower should be as hard as `Goal` says. Levels of the portal and of events may
    // be easier.
    const bool isHeld = type == LevelType::Campaign || type == LevelType::GhostTower;
    if (!isHeld && isEasy(1)) return 1;
    double low = 0.4;
    double high = isHeld ? 2.5 : 1;
    for (int i = 0; i < 7; ++i) {
      const double middle = (low + high) / 2;
      (isEasy(middle) ? low : high) = middle;
    }
    return low;
  }

  void Print(const SimulatedPlayer::Sides& sides, LevelType type, uint16_t number,
             double strength) {
    std::string won;
    Sum average;
    for (const Bot bot : {Bot::Careless, Bot::Average, Bot::Careful}) {
      const Sum sum = PlayAll(sides, type, number, bot, strength);
      if (bot == Bot::Average) average = sum;
      won += (won.empty() ? "" : "/") + std::to_string(100 * sum.Won / kTries);
    }
    const auto& all = average.All;
    std::printf("%-12s %3d %5d %8.2f   %-12s %6.0f %5d%% %5.1f %7.0f\n",
                std::string(Base::EnumText(type)).c_str(), number, _player.TeamPower(), strength,
                won.c_str(), 1.0 * all.Taps / kTries, 100 * all.Misses / std::max(all.Taps, 1),
                1.0 * all.Dead / kTries, SimulatedPlayer::kSecondsOfTap * all.Taps / kTries);
    std::fflush(stdout);
  }

  SimulatedPlayer& _player;
  Brannick::Data::DataRoot& _data;
  const bool _isTuning;
  std::set<Brannick::Tables::PvpLeague> _leagues;
  std::map<std::pair<LevelType, uint16_t>, double> _strengths;
};

int ReportLevels(bool isTuning, int luck) {
  RunningGame game({.SteadyStart = SimulatedPlayer::kMorning + luck});
  if (!game.Start()) return 1;
  SimulatedPlayer player(game);
  LevelReport report(player, *game.Services()->DataRoot(), isTuning);
  int day = 1;
  player.EnemyStrength = [&](LevelType type, uint16_t number) {
    return report.StrengthFor(type, number, day);
  };
  for (; day <= 45; ++day) {
    player.PlayDay();
    std::printf("day %d: level %d, floor %d, arena %s\n", day, player.LevelNo(LevelType::Campaign),
                player.LevelNo(LevelType::GhostTower),
                Counted(player.Today(), {LevelType::PvP}).c_str());
  }
  return 0;
}

// Saves the game when the player first comes to each level. The simulated month ends at the current
// time, so that the saved games can be continued with the real clock.
int SaveVisits(const std::filesystem::path& folder, int luck) {
  constexpr int kDays = 30;
  constexpr int64_t kDay = 24 * 60 * 60;
  int64_t start = SimulatedPlayer::kMorning;
  while (start + kDays * kDay > std::time(nullptr))
    start -= kDay;
  const auto current = folder / "current";
  RunningGame game({.SteadyStart = start + luck, .Folder = current});
  if (!game.Start()) return 1;
  SimulatedPlayer player(game);
  player.EnemyStrength = [&](LevelType type, uint16_t number) {
    const auto visit = folder / std::to_string(number);
    if (type == LevelType::Campaign && !std::filesystem::exists(visit)) {
      using std::filesystem::copy_options::recursive;
      std::filesystem::copy(current / "device", visit, recursive);
      std::filesystem::copy(current / "server", visit / "server", recursive);
    }
    return 1.0;
  };
  for (int day = 1; day <= kDays; ++day)
    player.PlayDay();
  return 0;
}

// `luck` is added to the start time in seconds, which changes the random numbers.
int Run(int days, int tries, int luck) {
  RunningGame game({.SteadyStart = SimulatedPlayer::kMorning + luck});
  if (!game.Start()) return 1;
  SimulatedPlayer player(game);
  auto& data = *game.Services()->DataRoot();
  Items items;
  std::printf(
      "    campaign   team                    tower       portal arena     events               "
      "gold                   elixir                 gems                   energy\n"
      "day level       lvl power  * hero free floor                  rank       won buy  min\n");
  for (int day = 1; day <= days; ++day) {
    player.PlayDay();
    PrintDay(player, data, day);
    if (tries > 0) {
      PrintChances(player, LevelType::Campaign, 60, tries);
      PrintChances(player, LevelType::GhostTower, 40, tries);
    }
    for (const auto& [item, flow] : player.Today().Items) {
      items[item].Earned += flow.Earned;
      items[item].Spent += flow.Spent;
    }
  }
  PrintDefeats(player);
  PrintItems(player, data, items);
  std::printf("\nprizes won:\n");
  for (const auto& [prize, times] : player.Prizes())
    std::printf("%5d  %s\n", times, prize.c_str());
  std::printf("\nfirst time, in minutes played:\n");
  for (const auto& [what, second] : player.FirstTimes())
    std::printf("%5d  %s\n", second / 60, what.c_str());
  for (const auto& [what, times] : player.Refusals())
    std::printf("refused: %s, %d times\n", what.c_str(), times);
  return 0;
}

}  // namespace

int main(int count, char** arguments) {
  const std::string_view first = count > 1 ? arguments[1] : "";
  if (first == "save" && count > 2) {
    return SaveVisits(arguments[2], count > 3 ? std::atoi(arguments[3]) : 0);
  }
  const bool isReport = first == "levels" || first == "tune";
  const auto number = [&](int index, int otherwise) {
    return count > index ? Base::ParseWhole<int>(arguments[index]) : otherwise;
  };
  const auto days = isReport ? 30 : number(1, 30);
  const auto tries = isReport ? 0 : number(2, 0);
  const auto luck = number(isReport ? 2 : 3, 0);
  if (!days || *days < 1 || !tries || *tries < 0 || !luck) {
    std::fputs(
        "usage: balance [DAYS] [TRIES] [LUCK] | levels [LUCK] | tune [LUCK] | save FOLDER [LUCK]\n",
        stderr);
    return 2;
  }
  return isReport ? ReportLevels(first == "tune", *luck) : Run(*days, *tries, *luck);
}
