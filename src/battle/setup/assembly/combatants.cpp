/*
 * Turns the character records of a battle setup into heroes and enemies, complete with skills,
 * passives and the data for showing them. Both sides go through the same helpers for common
 * values, skills and passives, but enemies also get hit slots and attack rates and are grouped
 * into waves. The engine objects are made in the Objects of the battle, while names, icons and
 * descriptions are filed in its BattleHeroesData under the address of the hero. Failures are
 * logged and returned as null, false or an empty optional, and the caller decides whether the
 * battle can go on.
 */
#include "battle/setup/assembly/combatants.h"

#include <limits>
#include <utility>

#include "base/format.h"
#include "base/sort.h"
#include "base/type_name.h"
#include "battle/combat/heroes/battle_hero.h"
#include "battle/combat/heroes/resists.h"
#include "battle/combat/skills/skill_targets.h"
#include "battle/engine/controllers/enemies_waves.h"
#include "battle/engine/grid/battle_grid.h"
#include "battle/engine/grid/grid_controller.h"
#include "battle/setup/kinds/battle_data.h"
#include "battle/setup/records/battle_game_config.h"
#include "battle/setup/records/conversions.h"
#include "battle/setup/skills/skills.h"
#include "data/root/data_root.h"
#include "data/tables/static/game_settings.h"
#include "services/log/glog.h"

namespace Brannick::Setup {
namespace {

using Tables::BattleCharacter;

// A passive skill has no grade of its own: AddPassive and DescribeSkills use this one for it too,
// so it rises together with the active skill.
SkillGrade GradeOf(const BattleCharacter& character) {
  return {character.SkillLevel(), character.SkillLevelMax()};
}

// `To` comes first because it must be named by the caller, while `From` is deduced from the value.
template <class To, class From>
void LogUnknown(From value) {
  GLog::Error(Base::Format("Cant convert value {0} of {1} to {2}", value, Base::TypeName<From>(),
                           Base::TypeName<To>()));
}

// Reads the values that heroes and enemies have in common. Returns false if the battle doesn't know
// their colour or class.
bool ReadCharacter(const BattleCharacter& character, Battle::BattleHeroData& data) {
  // Both conversions are done before the first write, so `data` is unchanged if the function
  // returns false. The skill, the position and the resists are left to the callers.
  const auto color = ColorConverter::ConvertToElementColor(character.Color());
  if (!color) {
    LogUnknown<Battle::ElementColor>(character.Color());
    return false;
  }
  const auto heroClass = HeroClassExtensions::TranslateClassFrom(character.Class());
  if (!heroClass) {
    LogUnknown<Battle::HeroClass>(character.Class());
    return false;
  }
  data.HeroColor = *color;
  data.HeroClass = *heroClass;
  data.Health = character.Hp();
  data.AttackPower = character.Atk();
  data.DefensePower = character.Def();
  data.MaxMana = character.Mana();
  data.CriticalChance = character.CritChance();
  data.Accuracy = character.Accuracy();
  return true;
}

}  // namespace

// `_noTarget` is made through `_objects`, so it must be declared after it in the class. It is a
// mark of its own, apart from the battle's, for skills that aren't used by the player's heroes.
Combatants::Combatants(const Parts& parts)
    : _parts(parts),
      _objects(parts.Battle.Objects),
      _noTarget(_objects.Make<Battle::MarkedTarget>()) {}

// The random source and the gatherer below are the grid's own, so combatants draw from the same
// sequence as the grid does.
Battle::IRandom& Combatants::Random() const {
  return _parts.GridController.Grid().Random();
}

Battle::CommandsGatherer& Combatants::CommandsGatherer() const {
  return _parts.GridController.Grid().CommandsGatherer();
}

// One hero that can't be made fails the whole team. No attackers at all is not a failure: that
// gives an empty list, not nullopt.
std::optional<Battle::HeroList> Combatants::CreatePlayerHeroes() {
  std::vector<std::pair<uint8_t, Battle::IBattleHero*>> places;
  const auto attackers = _parts.BattleSetup.Attackers();
  for (const BattleCharacter& attacker : attackers) {
    Battle::IBattleHero* const hero = CreatePlayerHero(attacker);
    if (!hero) return std::nullopt;
    AddVanticBattleHeroData(*hero, attacker);
    places.emplace_back(attacker.PosX(), hero);
  }
  // Heroes are created in the order of the records and only then put in the order of their places,
  // so records with places 2, 0 and 1 give the heroes of places 0, 1 and 2. The sort is stable, so
  // heroes with the same place keep the order of their records.
  Base::StableSort(places, [](const auto& a, const auto& b) { return a.first < b.first; });
  Battle::HeroList heroes;
  for (const auto& [place, hero] : places)
    heroes.push_back(hero);
  return heroes;
}

// A player's hero must have a skill that can be created, even with no mana, whereas an enemy
// without mana may go without. The caller adds the data for display.
Battle::IBattleHero* Combatants::CreatePlayerHero(const BattleCharacter& character) {
  constexpr auto source = Battle::SkillSource::PlayerHero;
  Battle::BattleHeroData data;
  if (!ReadCharacter(character, data)) return nullptr;
  data.PositionForSkills = {character.PosX(), 0};
  data.Skill = CreateSkill(character.SkillId(), GradeOf(character), source);
  if (!data.Skill) return nullptr;
  auto& hero = _objects.Make<Battle::BattleHero>(CommandsGatherer(), Random(), data);
  // The passive is added last, because it needs the finished hero to attach to.
  return AddPassive(character, source, hero) ? &hero : nullptr;
}

Battle::IBattleEnemyHero* Combatants::CreateEnemyHero(const BattleCharacter& character) {
  constexpr auto source = Battle::SkillSource::EnemyHero;
  if (character.Width() == 0) {
    GLog::Error("An enemy has a width of 0, so nothing could hit it");
    return nullptr;
  }
  const auto& grid = _parts.GridController.Grid();
  Battle::BattleHeroData data;
  // An enemy without mana gets no skill, and its skill id isn't even looked up. With mana, a skill
  // that can't be created fails the enemy.
  if (character.Mana() != 0) {
    data.Skill = CreateSkill(character.SkillId(), GradeOf(character), source);
    if (!data.Skill) return nullptr;
  }
  if (!ReadCharacter(character, data)) return nullptr;
  data.PositionForSkills =
      _parts.Kind.GetEnemyPositionForSkill(character, _parts.BattleSetup, grid);

  Battle::BattleEnemyHeroData enemyData{
      .HitPriority = character.PosY(),
      .FirstAttackRate = character.InitialAttackRate(),
      .AttackRate = character.AttackRate(),
      .IsObstacle = character.IsObstacle(),
      .IsGhost = _parts.Kind.LevelType() == Tables::LevelType::GhostTower};
  // The enemy can be hit in each column that it covers. A start of 2 and a width of 3 give the
  // columns 2, 3 and 4.
  const int32_t start = _parts.Kind.GetStartIndexForHitSlotPosition(character, grid);
  for (int32_t column = 0; column < character.Width(); ++column)
    enemyData.HitSlotXPositions.push_back(start + column);
  if (character.IsObstacle()) {
    // Obstacles resist every type of skill behaviour. The resists are made in the battle's
    // objects, because `data` holds just a pointer to them.
    Battle::Resists<Battle::ISkillBehaviour>::ResistsList resists;
    resists.push_back(
        std::make_unique<Battle::ResistAllTypes<Battle::ISkillBehaviour>>(Random(), 100));
    data.SkillsResists =
        &_objects.Make<Battle::Resists<Battle::ISkillBehaviour>>(std::move(resists));
    // Replaces the rates from the record with the largest possible number, so that an obstacle's
    // turn to attack doesn't come. This has to happen before `enemyData` is moved into the enemy
    // below.
    enemyData.FirstAttackRate = enemyData.AttackRate = std::numeric_limits<int64_t>::max();
  }
  auto& enemy = _objects.Make<Battle::BattleEnemyHero>(CommandsGatherer(), Random(), data,
                                                       std::move(enemyData));
  if (!AddPassive(character, source, enemy)) return nullptr;
  // Enemies file their display data here, while for the player's heroes CreatePlayerHeroes does
  // it.
  AddVanticBattleHeroData(enemy, character);
  return &enemy;
}

std::optional<std::vector<Battle::EnemyList>> Combatants::CreateWaves() {
  const auto defenders = _parts.BattleSetup.Defenders();
  if (defenders.empty()) {
    // These levels have no enemies, because their goals are tiles.
    if (_parts.Kind.LevelType() == Tables::LevelType::TestingBlast) {
      // One empty wave rather than none, because JoinWaves looks at the first wave without
      // checking that there is one.
      return std::vector<Battle::EnemyList>(1);
    }
    GLog::Error(Base::Format("Invalid enemies count {0}", defenders.size()));
    return std::nullopt;
  }
  std::vector<Battle::EnemyList> waves;
  int32_t wave = -1;
  // The list is read from its end to its start, so the last defender is in the first wave, and
  // enemies of one wave come in the reverse order of their records. The index is unsigned, so it
  // is compared before it is lowered: a size of 3 gives 2, 1 and 0.
  for (std::size_t i = defenders.size(); i-- > 0;) {
    const BattleCharacter defender = *defenders[i];
    Battle::IBattleEnemyHero* const enemy = CreateEnemyHero(defender);
    if (!enemy) {
      GLog::Error(Base::Format("Can't parse enemy in DefendersList index: {0}", i));
      return std::nullopt;
    }
    // A new wave begins only when the number rises. Read from the end, the numbers 0, 1, 1, 3 make
    // three waves of 1, 2 and 1 enemies, as gaps don't count. A number that falls again stays in
    // the current wave. Starting from -1 lets number 0 open the first wave, so that back() has a
    // list to return.
    if (defender.Wave() > wave) {
      wave = defender.Wave();
      waves.emplace_back();
    }
    waves.back().push_back(enemy);
  }
  return waves;
}

// Needs at least one wave, which CreateWaves provides whenever it succeeds. The multiplier matters
// only if the waves loop.
Battle::IEnemiesWaves& Combatants::JoinWaves(std::vector<Battle::EnemyList> waves,
                                             float loopHealthMultiplier) {
  Battle::List<Battle::EnemiesWave*> made;
  for (const Battle::EnemyList& wave : waves)
    made.push_back(&_objects.Make<Battle::EnemiesWave>(wave));
  // A battle without enemies is kept from looping, whatever its kind says, since it has no wave to
  // bring back.
  const bool isEmpty = waves.front().empty();
  if (!isEmpty && _parts.Kind.AreWavesLooping(*_parts.BattleSetup.Params())) {
    return _objects.Make<Battle::EnemiesWavesLoop>(made, loopHealthMultiplier);
  }
  return _objects.Make<Battle::EnemiesWavesNoLoop>(made);
}

// Only skills of the player's heroes work with the battle's marked target. Those of enemies and
// consumables get `_noTarget`, so the player's mark doesn't steer them.
SkillParts Combatants::SkillPartsOf(Battle::SkillSource source) const {
  return {
      .Random = Random(),
      .MarkedTarget = source == Battle::SkillSource::PlayerHero ? _parts.MarkedTarget : _noTarget,
      .GridController = _parts.GridController,
      .FactoryGridItems = _parts.Kind.Parts().FactoryGridItems,
      .SkillAttackConfig = _parts.SkillAttackConfigs.GetSkillAttackConfig(source)};
}

// What a null result means is up to the caller: a hero or enemy fails because of it, while a
// consumable is just left out.
Battle::Ref<Battle::ISkill> Combatants::CreateSkill(uint32_t skillId, SkillGrade grade,
                                                    Battle::SkillSource source) {
  const auto skill = _parts.Kind.Parts().DataRoot.SkillsCache().Find(skillId);
  if (!skill) {
    GLog::Error(Base::Format("Can't find skill with id: {0}", skillId));
    return nullptr;
  }
  return skill->GetSkill(grade, SkillPartsOf(source), _parts.Battle.SkillsData);
}

bool Combatants::AddPassive(const BattleCharacter& character, Battle::SkillSource source,
                            Battle::IBattleHero& hero) {
  const uint32_t id = character.PassiveSkillId();
  // An id of 0 means that the character has no passive, which counts as success. Any other id must
  // be found, or the character fails.
  if (id == 0) return true;
  const auto passive = _parts.Kind.Parts().DataRoot.SkillsCache().Find(id);
  if (!passive) {
    GLog::Error(Base::Format("Can't find passive with id: {0}", id));
    return false;
  }
  return passive->AddPassives(GradeOf(character), SkillPartsOf(source), _parts.Battle.SkillsData,
                              _parts.TriggersManager, hero);
}

void Combatants::AddVanticBattleHeroData(Battle::IBattleHero& hero,
                                         const BattleCharacter& character) {
  Data::DataRoot& dataRoot = _parts.Kind.Parts().DataRoot;
  // Follows the rule for enemies that no mana means no skill. The name and the description are
  // then empty and the icon is 0.
  const auto skill =
      character.Mana() == 0 ? nullptr : dataRoot.SkillsCache().Find(character.SkillId());
  if (skill && skill->ImageId() == 0) {
    GLog::Info(Base::Format("Can't find skill icon with id: {0}. Loading default skill icon.",
                            skill->ImageId()));
  }
  const auto* const enemy = hero.AsEnemy();
  const bool isSlow = _parts.Kind.LevelType() == Tables::LevelType::GhostTower;
  // In PvP the opponents are heroes as well, so they keep their hero id. Other enemies get 0 there
  // and are known by their enemy id.
  const bool isHero = !enemy || _parts.Kind.LevelType() == Tables::LevelType::PvP;
  // The key is the address of the hero, so the entry can be found only through that same object,
  // not through a copy. In the Ghost Tower all characters are shown as very slow, whatever their
  // mana.
  _parts.Battle.BattleHeroesData.Set(
      &hero,
      VanticBattleHeroData{
          .Name = character.Name().value_or(""),
          .Stars = character.Stars(),
          .HeroLevel = character.Level(),
          .Sounds = Model::HeroSounds(dataRoot, character.HeroId(), character.EnemyId()),
          .HeroId = isHero ? character.HeroId() : uint16_t{0},
          .EnemyId = character.EnemyId(),
          .SkillName = skill ? skill->GetName() : "",
          .SkillDescription = skill ? DescribeSkills(*skill, character) : "",
          .SkillLevel = character.SkillLevel(),
          .SkillSpeed = isSlow ? Model::SkillSpeed::VerySlow
                               : Model::SkillSpeedOf(character.Mana(), dataRoot.GameSettings()),
          .SkillIconId = skill ? skill->ImageId() : 0,
          .EnemyDropData =
              enemy ? _parts.Kind.GetEnemyDropData(character) : std::vector<Setup::EnemyDropData>(),
          .HeroClass = character.Class(),
          .IsGhost = enemy && enemy->IsGhost()});
}

// The text of the passive follows that of the active skill on a new line, with the same grade and
// attack. This is called only for characters with an active skill, so a passive alone is not
// described.
std::string Combatants::DescribeSkills(const Skill& skill, const BattleCharacter& character) const {
  std::string description = skill.GetDescription(GradeOf(character), character.Atk());
  const uint32_t passiveId = character.PassiveSkillId();
  const auto passive =
      passiveId == 0 ? nullptr : _parts.Kind.Parts().DataRoot.SkillsCache().Find(passiveId);
  if (passive) description += "\n" + passive->GetDescription(GradeOf(character), character.Atk());
  return description;
}

}  // namespace Brannick::Setup
