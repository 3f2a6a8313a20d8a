#include "server/battle_setup.h"

#include <algorithm>
#include <functional>
#include <numeric>
#include <span>

#include "base/sort.h"
#include "data/tables/formulas.h"
#include "server/rankings.h"

namespace Brannick::Server {
namespace {

using Fighter = Records::BattleCharacterT;

constexpr std::uint8_t kMaxSkillLevel = 10;
constexpr std::uint32_t kPowerOfBeginner = 500;

std::uint32_t Scaled(double factor, std::uint32_t value) {
  return static_cast<std::uint32_t>(factor * value);
}

std::uint32_t PowerOf(const World& world, const Fighter& fighter) {
  return Tables::HeroPower({fighter.Atk, fighter.Def, fighter.Hp, fighter.SkillLevel},
                           world.Data.Get<Tables::GameSettings>());
}

Fighter MakeHero(const World& world, const Tables::StaticHeroEntity& hero, std::uint8_t stars,
                 std::uint8_t skillLevel, std::uint16_t teamLevel) {
  const auto& settings = world.Data.Get<Tables::GameSettings>();
  const Tables::HeroGrade grade{
      stars,
      std::min(teamLevel, Tables::MaxHeroLevel(world.Data.Get<Tables::StaticHeroExps>(), stars))};
  Fighter fighter;
  fighter.Color = static_cast<Records::HeroColor>(hero.Color());
  fighter.Class = static_cast<Records::HeroClass>(hero.Class());
  fighter.Atk = Tables::HeroAttack(hero, settings, grade);
  fighter.Def = Tables::HeroDefence(hero, settings, grade);
  fighter.Hp = Tables::HeroHealth(hero, settings, grade);
  fighter.Mana = static_cast<std::uint16_t>(hero.Speed());
  fighter.CritChance = 10;
  fighter.Accuracy = 100;
  fighter.Stars = stars;
  fighter.Level = grade.Level;
  fighter.HeroId = hero.Id();
  fighter.SkillLevel = std::max<std::uint8_t>(std::min(skillLevel, hero.MaxSkillLevel()), 1);
  // With a maximum of 0, all skills would have their best values from level 2 on.
  fighter.SkillLevelMax = hero.MaxSkillLevel();
  fighter.SkillId = static_cast<std::uint16_t>(
      Tables::CurrentSkill(hero.Skills(), hero.SkillsLevelLimits(), fighter.SkillLevel));
  fighter.PassiveSkillId = Tables::CurrentSkill(
      hero.PassiveSkills(), hero.PassiveSkillsLevelLimits(), fighter.SkillLevel);
  fighter.Power = PowerOf(world, fighter);
  return fighter;
}

double StrengthOn(const World& world, const Tables::StaticLevelEntity& level) {
  const auto* const strengths = FindRecord(world.OwnData.EnemyStrengths, [&](const auto& each) {
    return each.Type == static_cast<int>(level.Type());
  });
  const std::size_t index = level.No() - std::size_t{1};
  return strengths && index < strengths->Percents.size() ? strengths->Percents[index] / 100.0 : 1;
}

Fighter MakeEnemy(const World& world, const Tables::StaticEnemyEntity& enemy, double strength) {
  const std::uint32_t level = enemy.Level();
  Fighter fighter;
  fighter.Color = static_cast<Records::HeroColor>(enemy.Color());
  // The table of enemies has no classes, but every fighter needs one.
  fighter.Class = static_cast<Records::HeroClass>(enemy.Id() % (Records::HeroClass_MAX + 1));
  fighter.Atk = Scaled(strength * (enemy.IsBoss() ? 1.3 : 1), 70 + 3 * level + level * level / 8);
  fighter.Def = fighter.Atk;
  fighter.Hp = Scaled(strength * (enemy.IsBoss() ? 2.6 : 1), 200 + 9 * level + level * level / 3);
  fighter.IsObstacle = std::ranges::count(world.OwnData.Obstacles, enemy.Id()) > 0;
  fighter.Mana = fighter.IsObstacle ? 0 : 60;
  fighter.Level = enemy.Level();
  fighter.EnemyId = enemy.Id();
  fighter.SkillId = enemy.SkillId();
  fighter.SkillLevel = std::max<std::uint8_t>(enemy.SkillLevel(), 1);
  fighter.SkillLevelMax = kMaxSkillLevel;
  fighter.Power = PowerOf(world, fighter);
  return fighter;
}

Tables::StaticLevelGridEntity GridOf(const World& world, const Tables::StaticLevelEntity& level) {
  const auto grid = FindById(world.Data.Get<Tables::StaticLevelGrids>(), level.LevelGridId());
  if (!grid) throw Refusal("This level has no grid");
  return *grid;
}

// Places enemies side by side. Each one covers all columns from its own position to the right edge
// of the board, but stands behind its right neighbours. Tiles hit the front enemy of their column.
// So when an enemy falls, tiles in its columns hit its left neighbour, and few tiles hit nobody.
// The rightmost enemy covers half of the board, or less if there are so many enemies that each
// needs a column of its own.
void PlaceSideBySide(std::span<Fighter* const> row, std::size_t columns) {
  const std::size_t steps = std::max<std::size_t>(row.size(), 2) - 1;
  for (std::size_t i = 0; i < row.size(); ++i) {
    const std::size_t first = std::max(i, i * (columns / 2) / steps);
    row[i]->PosX = static_cast<std::uint8_t>(first);
    row[i]->PosY = static_cast<std::uint8_t>(row.size() - 1 - i);
    row[i]->Width = static_cast<std::uint8_t>(columns - first);
  }
}

// Makes a wave for each enemy, which also contains the obstacles that precede the enemy in the
// list. With one enemy at a time, every tile of a new player hits somebody.
std::vector<std::vector<Fighter>> MakeLoneEnemies(const std::vector<Fighter>& all) {
  std::vector<std::vector<Fighter>> waves(1);
  for (const Fighter& enemy : all) {
    if (!waves.back().empty() && !waves.back().back().IsObstacle) waves.emplace_back();
    waves.back().push_back(enemy);
  }
  return waves;
}

// Makes waves that each show something new: first one half of the enemies, then the other half,
// then all of them. A single enemy comes alone in the first wave, twice in the second and three
// times in the third.
std::vector<std::vector<Fighter>> MakeGrowingWaves(const std::vector<Fighter>& all) {
  if (all.size() == 1) return {all, std::vector(2, all.front()), std::vector(3, all.front())};
  const auto middle = all.begin() + static_cast<std::ptrdiff_t>((all.size() + 1) / 2);
  return {{all.begin(), middle}, {middle, all.end()}, all};
}

// Places the enemies of a wave. Obstacles stand at the right end, where they are hit first. The
// enemy with the most health stands at the left end, because it usually falls last. After that,
// tiles in the leftmost columns hit nobody.
void PlaceWave(const World& world, std::mt19937& random, const Tables::StaticLevelEntity& level,
               std::vector<Fighter>& wave, std::uint8_t number) {
  std::vector<Fighter*> obstacles;
  std::vector<Fighter*> others;
  for (Fighter& enemy : wave) {
    (enemy.IsObstacle ? obstacles : others).push_back(&enemy);
    enemy.Wave = number;
    for (auto stat : {&Fighter::Atk, &Fighter::Def, &Fighter::Hp})
      enemy.*stat = Scaled(world.EnemyStrength, enemy.*stat);
    enemy.CritChance = 5;
    enemy.Accuracy = 90;
    enemy.AttackRate = 3;
    enemy.InitialAttackRate = static_cast<std::uint8_t>(2 + random() % 2);
  }
  Base::StableSort(others, [](const auto* a, const auto* b) { return a->Hp > b->Hp; });
  others.insert(others.end(), obstacles.begin(), obstacles.end());
  PlaceSideBySide(others, GridOf(world, level).SizeX());
  // Tiles can't hit ghosts. A ghost stands in the middle and only needs the width of its figure.
  if (static_cast<int>(level.Type()) == Records::LevelType_GhostTower)
    for (Fighter& ghost : wave)
      ghost.Width = 3;
  // Enemies strike in this order.
  std::ranges::sort(wave, {}, &Fighter::PosY);
}

std::vector<std::vector<Fighter>> MakeWaves(const World& world,
                                            const Tables::StaticLevelEntity& level) {
  std::vector<Fighter> all;
  std::vector<Fighter> withoutBosses;
  const double strength = StrengthOn(world, level);
  for (const std::uint16_t id : level.EnemiesIds()) {
    const auto enemy = FindById(world.Data.Get<Tables::StaticEnemies>(), id);
    if (!enemy) continue;
    all.push_back(MakeEnemy(world, *enemy, strength));
    if (!enemy->IsBoss()) withoutBosses.push_back(all.back());
  }
  if (all.empty()) return {};
  const bool isFirstSteps = static_cast<int>(level.Type()) == Records::LevelType_Campaign &&
                            level.No() <= world.OwnData.LoneEnemies;
  if (isFirstSteps) return MakeLoneEnemies(all);
  if (withoutBosses.empty()) return {all};
  auto waves = MakeGrowingWaves(withoutBosses);
  if (withoutBosses.size() < all.size()) waves.back() = std::move(all);
  return waves;
}

// Returns the team power with which an average player wins more often than not.
std::uint32_t PowerAgainst(const World& world, const Tables::StaticLevelEntity& level,
                           const std::vector<Fighter>& wave) {
  const int type = static_cast<int>(level.Type());
  if (type == Records::LevelType_GhostTower) {
    // A ghost has to be defeated several times, and returns with more health each time. This is the
    // sum of its health, as a multiple of its first health.
    double health = 0;
    for (int times = 0; times < level.GoalEnemiesToKill(); ++times)
      health = 1 + health * level.TowerBossDeathHPMultiplier();
    // Only skills hurt a ghost. They charge faster if the tiles have fewer colours, because groups
    // of one colour are larger then.
    const auto colours = static_cast<double>(ColoursOf(world, level).size());
    const int moves = std::max<int>(level.GoalMovesToLoose(), 1);
    return Scaled(13 * health * colours / moves, wave.front().Power);
  }
  std::uint32_t power = 0;
  for (const Fighter& enemy : wave)
    power += enemy.Power;
  // Surviving all waves of a level is as hard as a single wave with 2.5 more enemies. Arena fights
  // have only one wave.
  const double more = type == Records::LevelType_PvP ? 0 : 2.5;
  return Scaled(1 + more / static_cast<double>(wave.size()), power);
}

bool HasHeroes(const World& world, std::uint32_t lootId) {
  const auto loot = FindById(world.Data.Get<Tables::StaticLoots>(), lootId);
  return loot &&
         std::ranges::any_of(loot->Collection(), [](const auto& row) { return row.HeroId() != 0; });
}

// Returns whether the rewards of a victory may include a hero, who is lost if the player has no
// room for him. Ignores the hero for the first victory on a level, because he is never lost.
bool MayBringHero(const World& world, const Tables::StaticLevelEntity& level) {
  const auto loots = level.RewardLootIds();
  return std::ranges::any_of(loots, [&](auto loot) { return HasHeroes(world, loot); }) ||
         HasHeroes(world, level.ExpeditionRewardLoot()) || level.ExpeditionRewardHero() != 0;
}

Records::BattleParamsT MakeParams(const World& world, const BattlePlan& plan,
                                  const Tables::StaticLevelEntity& level) {
  const auto* const rule =
      FindRecord(world.OwnData.LevelRules, [&](const Schema::LevelRuleT& each) {
        return each.Type == plan.Type && each.LevelNo == plan.LevelNo;
      });
  Records::BattleParamsT params = rule ? *rule->Params : *world.OwnData.BattleParams;
  params.DisableFullDeckPopup = !MayBringHero(world, level);
  if (!level.IsGoal()) return params;
  params.GameController = 1;
  params.GoalMovesToLoose = level.GoalMovesToLoose();
  params.GoalEnemiesToKill = level.GoalEnemiesToKill();
  const auto* const goals =
      FindRecord(world.OwnData.TileGoals, [&](const Schema::TileGoalsT& each) {
        return each.Type == plan.Type && each.LevelNo == plan.LevelNo;
      });
  if (!goals) return params;
  params.GoalItemsIds = goals->TilesIds;
  params.GoalItemsCount = goals->Counts;
  return params;
}

std::string NameOf(const World& world, const Fighter& fighter, const Texts& texts) {
  const auto name = [&](const auto& row) {
    if (!row) return std::string();
    return row->TranslatedName() == 0 ? row->Name().value_or("") : texts.Get(row->TranslatedName());
  };
  return fighter.HeroId != 0
             ? name(FindById(world.Data.Get<Tables::StaticHeroes>(), fighter.HeroId))
             : name(FindById(world.Data.Get<Tables::StaticEnemies>(), fighter.EnemyId));
}

std::vector<std::uint64_t> ItemsOfFirstSet(const Account& account) {
  std::map<std::uint8_t, std::uint64_t> places;
  for (const auto& item : account.Items) {
    if (!item->IsDeleted && item->Amount > 0 && item->Set1Pos > 0) {
      places[item->Set1Pos] = item->Id;
    }
  }
  std::vector<std::uint64_t> items;
  for (const auto& [place, id] : places)
    items.push_back(id);
  return items;
}

}  // namespace

std::optional<Tables::StaticLevelEntity> FindLevel(const World& world, Records::LevelType type,
                                                   std::uint16_t no) {
  return FindRow(world.Data.Get<Tables::StaticLevels>(), [&](const auto& row) {
    return static_cast<int>(row.Type()) == type && row.No() == no;
  });
}

Tables::StaticLevelEntity LevelOf(const World& world, Records::LevelType type, std::uint16_t no) {
  const auto level = FindLevel(world, type, no);
  if (!level) throw Refusal("R_GONE");
  return *level;
}

std::set<std::string> ColoursOf(const World& world, const Tables::StaticLevelEntity& level) {
  std::set<std::string> colours;
  for (const auto& generator : GridOf(world, level).Generators()) {
    for (const std::uint64_t id : generator.Tiles()) {
      const auto tile = FindById(world.Data.Get<Tables::StaticLevelTiles>(), id);
      const std::string code = tile ? std::string(tile->TileCode().value_or("")) : "";
      if (code.starts_with("CI;")) colours.insert(code.substr(3));
    }
  }
  return colours;
}

std::uint32_t PowerOfHero(const World& world, const Account& account,
                          const Records::PlayerHeroRefT& hero) {
  const auto kind = FindById(world.Data.Get<Tables::StaticHeroes>(), hero.HeroTpl);
  if (!kind) return 0;
  return MakeHero(world, *kind, hero.Stars, hero.SkillLevel, account.Player->TeamLevel).Power;
}

std::uint32_t BestPower(const World& world, const Account& account) {
  std::vector<std::uint32_t> powers;
  for (const auto& hero : account.Heroes)
    if (!hero->IsDeleted) powers.push_back(PowerOfHero(world, account, *hero));
  std::ranges::sort(powers, std::greater());
  powers.resize(std::min<std::size_t>(powers.size(), kHeroesPerTeam));
  return std::accumulate(powers.begin(), powers.end(), std::uint32_t{0});
}

Opponent MakeOpponent(const World& world, const Account& account, std::int64_t id) {
  std::mt19937 random(static_cast<std::uint32_t>(id));
  // Each league has better teams than the one before.
  const int league = std::max<int>(account.ArenaLeague, 1);
  const auto number = static_cast<int>(id % 100);  // from 1, the weakest, to 19
  // On the first day, the player can beat all opponents, even the best one, whom the button
  // "Challenge" chooses.
  const int strength = account.ArenaSettledDay == 0 ? (number + 2) / 3 : number;
  std::vector<Tables::StaticHeroEntity> chosen;
  for (const auto& hero : world.Data.Get<Tables::StaticHeroes>().Collection()) {
    if (!hero.IsTrainer() && hero.StarsMin() <= 1 + (strength + league) / 4) {
      chosen.push_back(hero);
    }
  }
  // Not `std::shuffle`, whose results may differ between standard libraries.
  for (std::size_t i = 0; i + 1 < chosen.size(); ++i)
    std::swap(chosen[i], chosen[i + random() % (chosen.size() - i)]);
  chosen.resize(std::min<std::size_t>(chosen.size(), kHeroesPerTeam));
  const int teamLevel = std::max<int>(account.ArenaTeamLevel, 1);
  const auto level =
      static_cast<std::uint16_t>(std::max(1, teamLevel * (10 + strength + league) / 20));
  const auto skill = static_cast<std::uint8_t>(1 + league / 2);
  Opponent opponent{.Name = NameOfOther(static_cast<std::uint64_t>(id / 100 * 7 + number))};
  for (const auto& hero : chosen) {
    const auto stars = static_cast<std::uint8_t>(
        std::min<int>(hero.StarsMax(), hero.StarsMin() + league / 4 + strength / 5));
    opponent.Team.push_back(MakeHero(world, hero, stars, skill, level));
    opponent.Power += opponent.Team.back().Power;
    opponent.AvatarFile = hero.PlayerAvatarFile();
  }
  // Opponents are as strong as a share of the player's power, so they keep up with him. The share
  // is larger in higher leagues.
  const double share = 0.74 + 0.02 * strength + 0.02 * league;
  const double power = share * std::max(account.ArenaTeamPower, kPowerOfBeginner);
  const double factor = power / opponent.Power;
  opponent.Power = 0;
  for (Fighter& hero : opponent.Team) {
    for (auto stat : {&Fighter::Atk, &Fighter::Def, &Fighter::Hp})
      hero.*stat = Scaled(factor, hero.*stat);
    hero.Power = PowerOf(world, hero);
    opponent.Power += hero.Power;
  }
  return opponent;
}

Records::BattleSetupT SetUpBattle(World& world, Account& account, const BattlePlan& plan,
                                  const Texts& texts) {
  const auto level = LevelOf(world, plan.Type, plan.LevelNo);
  Records::BattleSetupT setup;
  if (account.NextSeed == 0) account.NextSeed = world.Random();
  std::mt19937 random(account.NextSeed);
  setup.Seed = static_cast<std::int32_t>(account.NextSeed);
  setup.Params = std::make_unique<Records::BattleParamsT>(MakeParams(world, plan, level));
  setup.AttackersItems = ItemsOfFirstSet(account);
  for (const auto* const record : TeamOf(account, plan.TeamNo)) {
    const auto hero = FindById(world.Data.Get<Tables::StaticHeroes>(), record->HeroTpl);
    if (!hero) continue;
    Fighter fighter =
        MakeHero(world, *hero, record->Stars, record->SkillLevel, account.Player->TeamLevel);
    fighter.PosX = record->TeamPositions[plan.TeamNo - 1];
    setup.Attackers.push_back(std::make_unique<Fighter>(std::move(fighter)));
  }
  auto waves = MakeWaves(world, level);
  if (plan.Type == Records::LevelType_PvP) {
    Opponent opponent = MakeOpponent(world, account, plan.OpponentId);
    setup.DefendersName = opponent.Name;
    waves = {std::move(opponent.Team)};
  }
  for (const auto& wave : waves) {
    setup.RecommendedTeamPower =
        std::max(setup.RecommendedTeamPower, PowerAgainst(world, level, wave));
  }
  for (std::size_t i = waves.size(); i-- > 0;) {  // the client reads the waves from the end
    PlaceWave(world, random, level, waves[i], static_cast<std::uint8_t>(i));
    for (Fighter& enemy : waves[i])
      setup.Defenders.push_back(std::make_unique<Fighter>(std::move(enemy)));
  }
  for (const auto* const side : {&setup.Attackers, &setup.Defenders}) {
    for (const auto& fighter : *side)
      fighter->Name = NameOf(world, *fighter, texts);
  }
  return setup;
}

}  // namespace Brannick::Server
