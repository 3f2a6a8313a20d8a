/*
 * Plays one battle with an automatic player and reports how it went. Play builds a Player for the
 * battle, whose loop alternates a round of hero skills with a single tap. Each tap goes to the
 * slot with the highest worth, found by scoring the bombs and colour groups on the grid according
 * to the kind of bot. The command lists that the controller returns are searched for a win, and
 * the enemies are compared before and after a tap to find misses. One seeded generator serves
 * every draw, so adding, removing or reordering draws changes how a given seed plays.
 */
#include "tests/balance/bots.h"

#include <algorithm>
#include <cmath>
#include <random>
#include <set>
#include <utility>
#include <vector>

#include "battle/combat/heroes/battle_player_heroes.h"
#include "battle/combat/heroes/hero.h"
#include "battle/engine/bombs/bombs.h"
#include "battle/engine/controllers/enemies_waves.h"
#include "battle/engine/controllers/game_config.h"
#include "battle/engine/controllers/game_controllers.h"
#include "battle/engine/core/command.h"
#include "battle/engine/grid/battle_grid.h"
#include "battle/engine/grid/grid_controller.h"
#include "battle/engine/grid/items.h"

using namespace Brannick::Core::Battle;

namespace {

class Player {
 public:
  Player(GameControllerBase& controller, Bot bot, bool byColumn, uint32_t seed)
      : _controller(controller),
        _config(controller.GameConfig()),
        _grid(_config.GridController().Grid()),
        _bot(bot),
        _byColumn(byColumn),
        _random(seed) {}

  Outcome PlayToTheEnd() {
    constexpr int kMaxTaps = 300;
    // The limit ends battles that would go on for too long. They are reported with 300 taps and,
    // unless a win was seen, as not won.
    while (!_controller.IsGameEnded() && _outcome.Taps < kMaxTaps) {
      UseSkills();
      // A skill may have ended the battle, so this is checked again before tapping.
      if (!_controller.IsGameEnded() && !Tap()) break;
    }
    // Adds to the outcome, so a second call on the same Player would count the dead twice.
    for (IBattleHero* const hero : _config.BattlePlayerHeroes().Heroes())
      _outcome.Dead += hero->IsDied();
    return _outcome;
  }

 private:
  // The remainder is 0 to 99, so 100 always succeeds and 10 succeeds for the ten values below 10.
  bool Chance(uint32_t percent) { return _random() % 100 < percent; }

  void Watch(const Ref<CommandList>& commands) {
    // A win is recognised by the start of the command's text, and once seen it is kept whatever
    // later lists contain.
    for (const auto& command : *commands)
      _outcome.IsWon |= command->ToString().starts_with("CommandWin");
  }

  void UseSkills() {
    const uint32_t percent = _bot == Bot::Careful ? 100 : _bot == Bot::Average ? 30 : 10;
    for (IBattleHero* const hero : _config.BattlePlayerHeroes().GetAliveHeroes()) {
      if (_controller.IsGameEnded()) return;
      bool isUsed = false;
      // A hero without mana draws no random number, because the mana is tested first.
      if (hero->Mana().HasMana() && Chance(percent)) {
        Watch(_controller.UseHeroSkill(*hero, isUsed));
      }
    }
  }

  // Returns the number of the current wave and the total health of its enemies.
  std::pair<int64_t, int64_t> Enemies() const {
    // The wave number is part of the result so that clearing a wave counts as a change even if the
    // next one has equal health: (1, 50) differs from (2, 50).
    const auto& waves = _config.EnemiesWaves();
    int64_t health = 0;
    for (IBattleEnemyHero* const enemy : waves.CurrentWave().GetAliveHeroes())
      health += enemy->Health().CurrentValue();
    return {waves.CurrentWaveNumber(), health};
  }

  bool Tap() {
    const Slot* const slot = Choose();
    if (!slot) return false;
    // Must be read before the move, which changes the enemies.
    const auto before = Enemies();
    Watch(_controller.ApplyPlayerMoveOnGrid(slot->Position()));
    ++_outcome.Taps;
    _outcome.Misses += Enemies() == before;
    return true;
  }

  // Returns the slot that the bot taps next, or null if nothing is left to tap.
  const Slot* Choose() {
    const Slot* best = nullptr;
    double most = 0;
    // Keeps the slot if it may be clicked and beats the best so far. The first such slot is taken
    // even with a worth of 0.
    const auto consider = [&](const Slot* slot, double worth) {
      if (slot->Has<IBlockClick>()) return;
      // The factor is 1 to 1.0099, too little to lift a group of 6 (at most 6.06) over one of 7.
      worth *= 1 + static_cast<double>(_random() % 100) / 1e4;  // a random choice among equals
      if (best && worth <= most) return;
      best = slot;
      most = worth;
    };
    const auto chance = [&] { return static_cast<double>(_random() % 1000); };
    _grid.ForEachItem<BombBase>([&](const Slot* slot, const BombBase* /*bomb*/) {
      // With the Careful bot, whose scale differs, 6 lies between groups of 4 (5.28) and 5 (6.90)
      // at a harm of 1 with no imps above.
      constexpr double kWorth = 6;  // a bomb counts as much as a group of 6 tiles
      consider(slot, _bot == Bot::Careless ? chance() : kWorth);
    });
    std::set<const Slot*> seen;
    for (const auto& group : _grid.GetColorMatches()) {
      // A group can be listed again from another of its tiles, so all its slots are remembered and
      // a known first slot skips it.
      if (!seen.insert(group.front()).second) continue;
      seen.insert(group.begin(), group.end());
      const auto size = static_cast<double>(group.size());
      const ElementColor color = group.front()->GetItem<ColorItem>()->Color();
      const double below = _bot == Bot::Careless ? 0 : BelowImps(group);
      // The mean harm over the tiles' columns, used when each tile attacks: three tiles at 1 and
      // one at 0.05 give 0.7625.
      double all = 0;
      for (const Slot* const slot : group)
        all += Harm(slot->Position().X, color) / size;
      for (const Slot* const slot : group) {
        const double harm = _byColumn ? all : Harm(slot->Position().X, color);
        // For 4 tiles, a harm of 1.5 and one tile below an imp, Average gets 4 + 1 = 5 and Careful
        // gets 5.28 * 1.5 + 2 = 9.92.
        consider(slot, _bot == Bot::Careless  ? chance()
                       : _bot == Bot::Average ? size + below
                                              : std::pow(size, 1.2) * harm + 2 * below);
      }
    }
    return best;
  }

  // Returns how many tiles of the group are below an imp, which must get down to the ground.
  double BelowImps(const SlotsList& group) const {
    double count = 0;
    // Y grows downwards. A tile below two imps in its column counts twice.
    _grid.ForEachItem<MovableMob1X1>([&](const Slot* imp, const MovableMob1X1* /*mob*/) {
      count += static_cast<double>(std::ranges::count_if(group, [&](const Slot* slot) {
        return slot->Position().X == imp->Position().X && slot->Position().Y > imp->Position().Y;
      }));
    });
    return count;
  }

  // Returns how much a tile of this colour hurts the enemy that it hits from this column.
  double Harm(int32_t column, ElementColor color) const {
    constexpr double kNothing = 0.05;  // for a tile that hurts nobody, but makes room for others
    const auto hit = _config.EnemiesWaves().CurrentWave().GetHeroes(column);
    const auto heroes = _config.BattlePlayerHeroes().GetAliveHeroes();
    // Without a living hero of the tile's colour nobody attacks, even if an enemy stands in the
    // column.
    if (hit.empty() || std::ranges::find(heroes, color, &IBattleHero::HeroColor) == heroes.end()) {
      return kNothing;
    }
    using enum ElementColor;
    // Pairs are (attacker, enemy), so Blue hits Red with 1.5. Pairs in neither set, such as Red
    // against Red, give 1.
    static const std::set<std::pair<ElementColor, ElementColor>> kStrong{
        {Blue, Red}, {Red, Green}, {Green, Blue}, {Purple, Yellow}, {Yellow, Purple}};
    static const std::set<std::pair<ElementColor, ElementColor>> kWeak{
        {Blue, Green}, {Red, Blue}, {Green, Red}, {Purple, Purple}, {Yellow, Yellow}};
    const std::pair pair(color, hit.front()->HeroColor());
    return kStrong.contains(pair) ? 1.5 : kWeak.contains(pair) ? 0.5 : 1;
  }

  // The order of these three matters: _grid is initialised through _config, which comes from the
  // controller.
  GameControllerBase& _controller;
  IGameConfig& _config;
  BattleGrid& _grid;
  const Bot _bot;
  const bool _byColumn;
  std::mt19937 _random;
  Outcome _outcome;
};

}  // namespace

// Plays on from the battle's present state and changes it, so comparing bots takes a fresh battle
// for each call.
Outcome Play(Brannick::Setup::VanticBattleGameConfig& battle, Bot bot, bool byColumn,
             uint32_t seed) {
  return Player(*battle.GameController, bot, byColumn, seed).PlayToTheEnd();
}
