/*
 * Builds a whole battle from rolls of _dice and then plays it, one action for each call. The
 * constructor makes the board, the rules, the teams and the goals before it starts the battle.
 * PlayAnything rolls the next action and hands it to the battle's controllers, while Repeat hands
 * over a recorded move and rolls nothing. Two battles with the same seed start alike, so the moves
 * of one can be repeated in the other, in the same order and from the first one on.
 */
#include "tests/play/random_battle.h"

#include <variant>

#include "battle/combat/heroes/battle_player_heroes.h"
#include "battle/engine/bombs/bombs.h"
#include "battle/engine/controllers/auto_battle.h"
#include "battle/engine/controllers/consumables.h"
#include "battle/engine/controllers/enemies_waves.h"
#include "battle/engine/controllers/game_config.h"
#include "battle/engine/controllers/goals.h"
#include "battle/engine/grid/factory_grid_items.h"
#include "battle/engine/grid/items.h"

namespace Brannick::Core::Battle {

namespace {

constexpr std::string_view kThings[] = {"HB",      "VB",  "RB",  "CB;Red", "CA1", "CA2", "K",
                                        "EK",      "MM1", "MM2", "NW",     "S;3", "W;1", "IS",
                                        "IS;Blue", "P",   "G",   "C;1",    "I;2", "CH;2"};

Point2Int MakeSize(Dice& dice) {
  const std::int32_t width = dice.From(3, 9);
  return {width, dice.From(3, 9)};
}

// The colors are the first ones of the enum: with 3 colors, the values 0, 1 and 2. Each gets a
// number from 5 to 20 and the special items only 1 or 2, which keeps them rare.
List<ItemProbability> MakeGenerated(Dice& dice) {
  List<ItemProbability> generated;
  const std::int32_t colors = dice.From(2, 5);
  for (std::int32_t color = 0; color < colors; ++color)
    generated.push_back({&ColorItem::kClass, {static_cast<ElementColor>(color)}, dice.From(5, 20)});
  if (dice.Chance(20)) generated.push_back({&Garbage::kClass, {}, 2});
  if (dice.Chance(20)) generated.push_back({&MovableMob1X1::kClass, {}, 2});
  if (dice.Chance(10)) generated.push_back({&MovableMob2X2::kClass, {}, 2});
  if (dice.Chance(20)) generated.push_back({&RadialBomb::kClass, {}, 1});
  if (dice.Chance(20)) generated.push_back({&Key::kClass, {}, 1});
  return generated;
}

WholeBattleRules MakeRules(Dice& dice) {
  using Damage = WholeBattleRules::Damage;
  WholeBattleRules rules;
  rules.MergeBombs = dice.Chance(50);
  rules.FallBetweenBombs = dice.Chance(50);
  rules.RotateBombs = dice.Chance(50);
  rules.GravityUp = dice.Chance(20);
  rules.ProjectilePerTile = dice.Chance(30);
  rules.LoopWaves = dice.Chance(20);
  rules.DamageOf = dice.Any(Damage::Weights);
  rules.Attack.AttackRandomMin = 0.6;
  rules.Attack.AttackRandomMax = 1.6;
  rules.EnemiesAttack.AttackRandomMin = 0.6;
  rules.EnemiesAttack.AttackRandomMax = 1.6;
  // Both values are set together, or both keep their defaults.
  if (dice.Chance(50)) {
    rules.Attack.MissingColorHeroDamage = 50;
    rules.Attack.MissingAttackMultiplier = 0.5;
  }
  rules.ColorRules = {{ElementColor::Red, ElementColor::Green, 0.5},
                      {ElementColor::Green, ElementColor::Red, -0.5}};
  if (dice.Chance(30)) {
    rules.SuddenDeath = {dice.Chance(50), dice.Chance(50), 100, 10, dice.From(0, 6)};
  }
  if (dice.Chance(30)) rules.Moves = dice.From(1, 25);
  return rules;
}

}  // namespace

// Members are initialized in the order of the class, not of this list. Furnish runs while battle
// is still being made, so it may use the grid and _dice but neither battle nor _skills. The battle
// takes its chances from _random, so the rolls of PlayAnything don't disturb it and a repeated
// battle can do without them.
RandomBattle::RandomBattle(std::int32_t seed)
    : _random(seed),
      _dice(seed),
      grid(_gatherer, MakeSize(_dice), New<ItemsGenerator>(MakeGenerated(_dice)), _random),
      battle(Furnish(), MakeRules(_dice)),
      _skills(_dice, battle),
      _isAutomatic(_dice.Chance(30)) {
  // Needs _skills, which needs the battle, so the teams can't be made any earlier than here. Teams
  // and goals must be complete before the start.
  AddTeams();
  AddGoals();
  battle.Start();
}

BattleGrid& RandomBattle::Furnish() {
  const bool hasHoles = _dice.Chance(15);
  for (Slot* const slot : grid.GetAllSlots()) {
    const Point2Int position = slot->Position();
    // On most boards hasHoles is false and no slot is rolled for. On the others about one slot in
    // ten is lost, and it gets no items at all.
    if (hasHoles && _dice.Chance(10)) {
      slot->SetSlotState(_dice.Chance(50) ? SlotState::Hole : SlotState::Disabled);
      continue;
    }
    if (position.Y == 0) grid.AddItem(position, *New<ItemsGenerator>());
    if (_dice.Chance(10)) {
      const Ref<ItemBase> item = FactoryGridItems().GetInstance(_dice.Pick(kThings));
      const Point2Int size = item->GetSize();
      // The slot itself is on the board, so it is enough to check the opposite corner. On a board
      // 9 wide, an item of 2 by 2 at X = 8 would reach X = 9 and is left out.
      const bool fits = grid.IsPointInGridRange(position + Point2Int{size.X - 1, size.Y - 1});
      if (fits) grid.AddItem(position, *item);
    }
    // Every slot that is not lost gets this too, whether or not a thing was added above.
    grid.AddItem(position, *New<RandomItem>());
  }
  return grid;
}

// Strength only scales the health: 150 gives from 150 to 1500 and 60 gives from 60 to 600. The
// other values have the same ranges on both sides. The skill may be missing, and the caller must
// fill it in where one is needed.
BattleHeroData RandomBattle::MakeHero(std::int32_t strength) {
  BattleHeroData data;
  data.HeroColor = _dice.Any(ElementColor::Purple);
  data.HeroClass = _dice.Any(HeroClass::Mage);
  if (_dice.Chance(80)) data.Skill = _skills.Make();
  // The resists are made among the battle's objects, so the pointer is still good after this
  // function returns.
  if (_dice.Chance(20)) data.SkillsResists = &_skills.MakeResists();
  data.Health = _dice.From(1, 10) * strength;
  data.AttackPower = _dice.From(50, 150);
  data.DefensePower = _dice.From(50, 150);
  data.MaxMana = _dice.From(0, 12);
  data.CriticalChance = _dice.From(0, 50);
  data.Accuracy = _dice.From(60, 100);
  return data;
}

void RandomBattle::AddTeams() {
  // The loops count down, so the number is rolled only once. Three heroes get the positions 3, 2
  // and 1.
  for (std::int32_t hero = _dice.From(1, 5); hero > 0; --hero) {
    BattleHeroData data = MakeHero(150);
    if (!data.Skill) data.Skill = _skills.Make();  // each hero of the player has a skill
    data.PositionForSkills = {hero, 0};
    // Keeps plain pointers, which rely on the battle to leave its heroes where they are.
    _everybody.push_back(&battle.AddHero(data));
  }
  for (std::int32_t wave = _dice.From(1, 3); wave > 0; --wave) {
    battle.AddWave();
    for (std::int32_t enemy = _dice.From(1, 4); enemy > 0; --enemy) {
      BattleHeroData data = MakeHero(60);
      data.PositionForSkills = {enemy, 0};
      BattleEnemyHeroData enemyData{.HitPriority = _dice.From(0, 1),
                                    .FirstAttackRate = _dice.From(1, 3),
                                    .AttackRate = _dice.From(1, 3),
                                    .IsObstacle = _dice.Chance(10),
                                    .IsGhost = _dice.Chance(10)};
      for (std::int32_t x = 0; x < grid.Size().X; ++x) {
        // Each column is rolled on its own, so the list can also stay empty.
        if (_dice.Chance(60)) enemyData.HitSlotXPositions.push_back(x);
      }
      _everybody.push_back(&battle.AddEnemy(data, enemyData));
    }
  }
  // Comes after all waves are made, so enemies that appear later can have passive skills too.
  for (IBattleHero* const hero : _everybody) {
    if (_dice.Chance(25)) _skills.AddPassive(*hero);
  }
  for (std::int32_t item = _dice.From(0, 2); item > 0; --item)
    battle.AddConsumable(_skills.Make(true), static_cast<std::uint32_t>(_dice.From(0, 3)));
}

// The two goals are rolled apart: in 0.3 * 0.5 = 15% of battles there is none at all. _hasKillGoal
// remembers the first roll for HasKillGoal.
void RandomBattle::AddGoals() {
  _hasKillGoal = _dice.Chance(70);
  if (_hasKillGoal) {
    battle.AddGoal(battle.objects.Make<Goal>(
        List<const ClassDescription*>{&IBattleEnemyHero::kClass}, _dice.From(1, 3)));
  }
  if (_dice.Chance(50)) {
    battle.AddGoal(battle.objects.Make<Goal>(ItemList{New<ColorItem>(ElementColor::Green)},
                                             _dice.From(1, 20)));
  }
}

// This is the recorder's own list, which grows during play. To see whether an action was recorded,
// take the size before it and compare.
const std::vector<IBattleMove>& RandomBattle::Moves() {
  return battle.Config().BattleMovesRecorder().BattleMovesDTO().Moves;
}

Ref<CommandList> RandomBattle::PlayAnything() {
  AutoBattleManager& autoBattle = battle.Config().AutoBattleManager();
  // An ended battle can only go on after a revival, so no other action is tried then. In a running
  // battle this happens once in a hundred actions.
  if (IsEnded() || _dice.Chance(1)) {
    return battle.Controller().ReviveAll(static_cast<float>(_dice.From(0, 100)));
  }
  // _isAutomatic is what is wanted, and the manager knows what is so. Bringing them together takes
  // up a whole action.
  if (_isAutomatic != autoBattle.IsAutoBattleEnabled()) {
    return _isAutomatic ? autoBattle.Enable(_dice.Chance(80) ? 0 : 1) : autoBattle.Disable();
  }
  // Only changes the wish. This action still goes on in the old mode, and the next one switches.
  if (_dice.Chance(2)) _isAutomatic = !_isAutomatic;
  if (autoBattle.IsAutoBattleEnabled() && _dice.Chance(90)) {
    return battle.Controller().OnPlayerDecision();
  }
  // Of the actions that get here, 15% are skills, 0.85 * 10% = 8.5% are consumables and the
  // remaining 76.5% are taps.
  if (_dice.Chance(15)) return UseSkill();
  if (_dice.Chance(10)) return UseConsumable();
  return Tap();
}

Ref<CommandList> RandomBattle::Tap() {
  // After 20 new picks the last slot is taken as it is, so a board without groups or bombs doesn't
  // hold up the battle.
  const Slot* slot = _dice.Pick(grid.GetAllSlots());
  // Prefers slots with a bomb or a group of tiles, so that most taps are moves.
  for (int tries = 0; tries < 20 && !grid.IsInColorGroup(*slot) && !slot->Has<BombBase>(); ++tries)
    slot = _dice.Pick(grid.GetAllSlots());
  return battle.Controller().ApplyPlayerMoveOnGrid(slot->Position());
}

Ref<CommandList> RandomBattle::UseSkill() {
  const EnemySpan enemies = battle.Config().EnemiesWaves().CurrentWave().Heroes();
  // Also sets null, or the target of an earlier skill would stay marked. Pick needs a list that is
  // not empty; AddTeams gives every wave an enemy and the player a hero.
  battle.markedTarget.SetTarget(_dice.Chance(50) ? _dice.Pick(enemies) : nullptr);
  bool isUsed = false;
  IBattleHero* const hero = _dice.Pick(battle.Config().BattlePlayerHeroes().Heroes());
  return battle.Controller().UseHeroSkill(*hero, isUsed);
}

Ref<CommandList> RandomBattle::UseConsumable() {
  IGameConfig& config = battle.Config();
  const auto infos = config.BattleConsumablesInfo().Items();
  // Pick would divide by zero on an empty list, so a tap takes the place of the consumable.
  if (infos.empty()) return Tap();
  BattleConsumableItem& item = _dice.Pick(infos)->Item();
  SkillTargetsList targets = item.GetTargets(config.BattlePlayerHeroes().Heroes(),
                                             config.EnemiesWaves().CurrentWave().Heroes(), grid);
  for (List<TargetsDTO>& chain : targets) {
    for (TargetsDTO& chosen : chain) {
      // GetTargets offers every candidate, and the player may choose only some. Of 5 candidates
      // with MaxTargets 2, three are removed at random.
      while (static_cast<std::int32_t>(chosen.Targets.size()) > chosen.MaxTargets)
        chosen.Targets.erase(chosen.Targets.begin() + _dice.Below(chosen.Targets.size()));
    }
  }
  return battle.Controller().UseBattleConsumableItem(item, targets);
}

// The type held by the variant chooses the overload, so a new kind of move needs one of its own.
Ref<CommandList> RandomBattle::Repeat(const IBattleMove& move) {
  return std::visit([&](const auto& each) { return Repeat(each); }, move);
}

Ref<CommandList> RandomBattle::Repeat(const GridClick& move) {
  return battle.Controller().ApplyPlayerMoveOnGrid(move.Position);
}

Ref<CommandList> RandomBattle::Repeat(const SkillUse& move) {
  const auto heroes = battle.Config().BattlePlayerHeroes().Heroes();
  const auto enemies = battle.Config().EnemiesWaves().CurrentWave().Heroes();
  const auto enemy = static_cast<std::size_t>(move.EnemyIndex);
  // A negative index means that nothing was marked. The other indexes count within the current
  // wave, so they only fit if all earlier moves have been repeated.
  battle.markedTarget.SetTarget(move.EnemyIndex < 0 ? nullptr : enemies[enemy]);
  bool isUsed = false;
  return battle.Controller().UseHeroSkill(*heroes[static_cast<std::size_t>(move.PlayerIndex)],
                                          isUsed);
}

Ref<CommandList> RandomBattle::Repeat(const ConsumableUse& move) {
  IGameConfig& config = battle.Config();
  const HeroSpan heroes = config.BattlePlayerHeroes().Heroes();
  const EnemySpan enemies = config.EnemiesWaves().CurrentWave().Heroes();
  BattleConsumableItem& item = config.BattleConsumablesInfo()
                                   .Items()[static_cast<std::size_t>(move.ConsumableIndex)]
                                   ->Item();
  // The result is dropped, but UseConsumable made the same call. Targets such as RandomAlly hold
  // the battle's random source, so without this call the two battles could drift apart.
  item.GetTargets(heroes, enemies, grid);
  SkillTargetsList targets;
  for (const auto& chain : move.TargetsList) {
    List<TargetsDTO>& chosenChain = targets.emplace_back();
    for (const ConsumableUse::Targets& recorded : chain) {
      TargetsDTO& chosen = chosenChain.emplace_back();
      chosen.MaxTargets = recorded.MaxTargets;
      for (const ConsumableUse::Target& target : recorded.TargetsList) {
        const auto index = static_cast<std::size_t>(target.Index);
        // The type tells which list the index belongs to: the player's heroes, the enemies of the
        // current wave or all slots of the grid.
        switch (target.Type) {
          case ConsumableUse::TargetType::PlayerHero:
            chosen.Targets.push_back(heroes[index]);
            break;
          case ConsumableUse::TargetType::EnemyHero:
            chosen.Targets.push_back(enemies[index]);
            break;
          case ConsumableUse::TargetType::Slot:
            chosen.Targets.push_back(grid.GetAllSlots()[index]);
            break;
        }
      }
    }
  }
  return battle.Controller().UseBattleConsumableItem(item, targets);
}

Ref<CommandList> RandomBattle::Repeat(const Battle::ReviveAll& move) {
  return battle.Controller().ReviveAll(move.PercentOfHealth);
}

}  // namespace Brannick::Core::Battle
