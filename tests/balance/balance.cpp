// Plays the sample game for a month: three times a day, without paying, on the real server and by
// the real rules, but without screens. Prints a line for each day, and then what became of each
// thing.
//   balance        30 days
//   balance 7      so many
//   balance 7 9    also how often he would win at the levels around him, of nine tries each day
//   balance 30 0 2 a player with other luck
#include <algorithm>
#include <cstdio>
#include <string>

#include "base/number_text.h"
#include "data/root/data_root.h"
#include "data/tables/static/game_settings.h"
#include "model/items/item_template.h"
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
      "%3d %4u %5s %4u %5d %2u %4zu %5u %5s %5s %5s %3d %5s %2d %4d ", number,
      player.LevelNo(Campaign), Counted(day, {Campaign}).c_str(), player.TeamLevel(),
      player.TeamPower(), player.HighestStars(), player.HeroesCount(), player.LevelNo(GhostTower),
      Counted(day, {GhostTower}).c_str(),
      Counted(day, {ExpeditionElixir, ExpeditionGem, ExpeditionGold, ExpeditionBattleItems,
                    ExpeditionHeroShards})
          .c_str(),
      Counted(day, {PvP}).c_str(), day.ArenaPlace,
      Counted(day, {Event, EventBestScore, NewbieEventBestScore, NewbieEventCollect}).c_str(),
      day.Milestones, day.Seconds / 60);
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
    for (const auto& [source, amount] : player.From().at(item))
      std::printf("%8llu  %s\n", static_cast<unsigned long long>(amount), source.c_str());
  }
}

// Far from where he stands nobody needs to try.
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

// Whoever begins a second later meets other chances.
int Run(int days, int tries, int luck) {
  RunningGame game({.SteadyStart = SimulatedPlayer::kMorning + luck});
  if (!game.Start()) return 1;
  SimulatedPlayer player(game);
  auto& data = *game.Services()->DataRoot();
  Items items;
  std::printf(
      "    campaign        team          tower       portal arena     events        "
      "gold                   elixir                 gems                   energy\n"
      "day level  fought lvl power *  hero floor\n");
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
  PrintItems(player, data, items);
  std::printf("\nfirst time, in minutes played:\n");
  for (const auto& [what, second] : player.FirstTimes())
    std::printf("%5d  %s\n", second / 60, what.c_str());
  for (const auto& [what, times] : player.Refusals())
    std::printf("refused: %s, %d times\n", what.c_str(), times);
  return 0;
}

}  // namespace

int main(int count, char** arguments) {
  const auto days = count > 1 ? Base::ParseWhole<int>(arguments[1]) : 30;
  const auto tries = count > 2 ? Base::ParseWhole<int>(arguments[2]) : 0;
  const auto luck = count > 3 ? Base::ParseWhole<int>(arguments[3]) : 0;
  if (!days || *days < 1 || !tries || *tries < 0 || !luck) {
    std::fputs("usage: balance [DAYS] [TRIES] [LUCK]\n", stderr);
    return 2;
  }
  return Run(*days, *tries, *luck);
}
