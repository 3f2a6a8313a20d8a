#include "battle/scene/screen/dummy_battle.h"

#include <array>
#include <limits>

#include "app/contract/client_configs.h"
#include "app/contract/service_locator.h"
#include "battle/combat/heroes/battle_hero.h"
#include "battle/combat/heroes/battle_player_heroes.h"
#include "battle/combat/skills/grid_behaviours.h"
#include "battle/combat/skills/hero_behaviours.h"
#include "battle/combat/skills/skill.h"
#include "battle/combat/skills/triggers.h"
#include "battle/engine/bombs/bomb_destroy_behaviour.h"
#include "battle/engine/bombs/bombs.h"
#include "battle/engine/bombs/bombs_controller_config.h"
#include "battle/engine/bombs/bombs_controllers.h"
#include "battle/engine/controllers/auto_battle.h"
#include "battle/engine/controllers/battle_moves.h"
#include "battle/engine/controllers/consumables.h"
#include "battle/engine/controllers/element_color_damage_modifiers.h"
#include "battle/engine/controllers/enemies_turn.h"
#include "battle/engine/controllers/enemies_waves.h"
#include "battle/engine/controllers/game_configs.h"
#include "battle/engine/controllers/game_controllers.h"
#include "battle/engine/controllers/grid_commands_processors.h"
#include "battle/engine/controllers/statuses_processors.h"
#include "battle/engine/controllers/target_selectors.h"
#include "battle/engine/core/combo_multiplier.h"
#include "battle/engine/core/commands_gatherer.h"
#include "battle/engine/grid/battle_grid.h"
#include "battle/engine/grid/gravity.h"
#include "battle/engine/grid/grid_controller.h"
#include "battle/engine/grid/grid_random_replace.h"
#include "battle/engine/grid/items.h"
#include "battle/engine/grid/items_generator.h"
#include "battle/engine/grid/poison_controller.h"
#include "battle/engine/grid/projectiles.h"
#include "battle/scene/forward.h"
#include "battle/setup/records/battle_game_config.h"
#include "data/root/data_root.h"

namespace Brannick::BattleScene {

namespace {

using Battle::ElementColor;
using Battle::New;
using Battle::Ref;
using enum ElementColor;

constexpr int kWaveCount = 3;
constexpr std::array kTileColors{Blue, Green, Purple, Red, Yellow};

class DummyBattleController {
 public:
  explicit DummyBattleController(Battle::BattleObjects& objects) : _objects(objects) {}

  Battle::GameControllerBase& Create() {
    MakeGrid();
    auto& team = MakeTeam();
    auto& waves = MakeWaves();
    auto& commands = _objects.Make<Battle::GridCommandsProcessorSumDamage>(Battle::GridAttackParts{
        .Grid = *_grid,
        .PlayerHeroes = team,
        .EnemiesWaves = waves,
        .ElementColorDamageModifiers = MakeColorRules(),
        .ComboMultiplier = _objects.Make<Battle::ComboMultiplier>(0.0, 0.1F),
        .MatchesCounter = _objects.Make<Battle::MatchesCounter>(),
        .Parameters = {.ManaEnemyGainPerDamage = 1,
                       .AttackRandomMin = 0.606,
                       .AttackRandomMax = 1.649,
                       .AttackLinearCoefficient = 50,
                       .AttackPowerCoefficient = 1.35,
                       .AttackCriticalValueCoefficient = 1,
                       .AttackBaseAmountBlocks = 4,
                       .AttackPowerAmountBlocks = 1.2,
                       .ExtraManaGhosting = 1,
                       .BlockMatchManaBase = 1,
                       .BlockMatchManaCoefficient = 1}});
    auto& attack = _objects.Make<Battle::EnemiesAttackProcessor>(
        team, waves, _objects.Make<Battle::RandomTargetSelector>(_random),
        Battle::EnemiesAttackParameters{.AttackRateRemovePerTurn = -1,
                                        .AttackRandomMin = 0.606,
                                        .AttackRandomMax = 1.649,
                                        .LinearCoefficient = 100,
                                        .AttackPowerCoefficient = 1.35,
                                        .AttackCriticalValueCoefficient = 2});
    const Battle::List<Battle::IAutoBattleController*> autoBattle{
        &_objects.Make<Battle::AutoBattleController>(*_grid, team),
        &_objects.Make<Battle::AutoUseSkillsController>(team)};
    return _objects.Make<Battle::GameControllerNormal>(
        _objects.Make<Battle::GameConfig>(Battle::GameConfigParts{
            .CommandsGatherer = _gatherer,
            .GridController = *_gridController,
            .GridCommandsProcessor = commands,
            .BattlePlayerHeroes = team,
            .EnemiesWaves = waves,
            .EnemiesStatusesProcessor = _objects.Make<Battle::EnemiesStatusesProcessor>(waves),
            .PlayerHeroesStatusesProcessor =
                _objects.Make<Battle::PlayerHeroesStatusesProcessor>(team),
            .EnemiesAbilityProcessor =
                _objects.Make<Battle::EnemiesAbilityProcessor>(team, waves, *_grid, 2.0),
            .EnemiesAttackProcessor = attack,
            .EnemyMarkedTarget = _objects.Make<Battle::MarkedTarget>(),
            .BattleConsumablesInfo = MakeConsumables(),
            .AutoBattleManager = _objects.Make<Battle::AutoBattleManager>(autoBattle, _gatherer),
            .BattleMovesRecorder = _objects.Make<Battle::BattleMovesRecorder>(),
            .TriggersManager = _objects.Make<Battle::TriggersManager>()}));
  }

 private:
  void MakeGrid() {
    Battle::List<Battle::ItemProbability> tiles;
    for (const ElementColor color : kTileColors)
      tiles.push_back({&Battle::ColorItem::kClass, {color}, 20});
    _grid = &_objects.Make<Battle::BattleGrid>(_gatherer, Battle::Point2Int{8, 7},
                                               New<Battle::ItemsGenerator>(tiles), _random);
    const Battle::Point2Int size = _grid->Size();
    for (int32_t x = 0; x < size.X; ++x) {
      for (int32_t y = 0; y < size.Y; ++y) {
        _grid->AddItem({x, y}, *MakeItem({x, y}));
        if (y == size.Y - 1) _grid->AddItem({x, y}, *New<Battle::ItemsGenerator>());
      }
    }
    auto& config = _objects.Make<Battle::BombsControllerWithoutCombinationsConfig>(
        _random, Battle::BombsParameters{.RotateDiodeBomb = true,
                                         .SmallCrossBombCreateProjectile = true,
                                         .DiodeBomb = {5, 7},
                                         .ColorBomb = {11, std::numeric_limits<int32_t>::max()},
                                         .CrossBomb = {8, 10}});
    auto& bombs = _objects.Make<Battle::BombsControllerWithoutCombinations>(
        *_grid, config,
        _objects.Make<Battle::BombDestroyBehaviourWithoutGravityController>(config));
    _gridController = &_objects.Make<Battle::GridController>(
        *_grid, _objects.Make<Battle::GravityUpController>(*_grid), bombs,
        _objects.Make<Battle::OneProjectileController>(*_grid, _gatherer, bombs),
        _objects.Make<Battle::PoisonController>(*_grid, _random),
        _objects.Make<Battle::GridRandomReplaceDefault>());
  }

  Ref<Battle::ItemBase> MakeItem(Battle::Point2Int at) const {
    if (at == Battle::Point2Int{0, 0}) return New<Battle::HorizontalBomb>(Red);
    if (at == Battle::Point2Int{4, 2} || at == Battle::Point2Int{4, 4}) {
      return New<Battle::VerticalBomb>(Red);
    }
    if (at == Battle::Point2Int{4, 6}) return New<Battle::VerticalBomb>(Blue);
    if (at == Battle::Point2Int{2, 0} || at == Battle::Point2Int{3, 0}) {
      return New<Battle::ColorItem>(Blue);
    }
    return New<Battle::ColorItem>(
        kTileColors.at(static_cast<size_t>(_random.RangeInt(0, kTileColors.size()))));
  }

  template <class... Effects>
  Ref<Battle::ISkill> MakeSkill(const Effects&... effects) const {
    Battle::List<Ref<Battle::EffectsChain>> chains;
    (chains.push_back(New<Battle::EffectsChain>(New<Battle::Conditions>(),
                                                Battle::List<Ref<Battle::SkillEffect>>{effects})),
     ...);
    return New<Battle::Skill>(*_gridController, chains);
  }
  template <class Targets>
  static Ref<Battle::SkillEffect> Effect(Ref<Battle::ISkillBehaviour> behaviour) {
    return New<Battle::SkillEffect>(New<Targets>(), std::move(behaviour), true);
  }
  Ref<Battle::ISkill> MakeHeroSkill() const {
    return MakeSkill(
        Effect<Battle::AllAllies>(New<Battle::SharedDamageBehaviour>(10, false)),
        Effect<Battle::AllAllies>(New<Battle::ReflectDamageBehaviour>(10, false, 100.0)));
  }

  Battle::BattleHeroData MakeHero(ElementColor color, Battle::Point2Int position,
                                  int64_t maxMana) const {
    return {.HeroColor = color,
            .HeroClass = Battle::HeroClass::Attacker,
            .PositionForSkills = position,
            .Skill = MakeHeroSkill(),
            .Health = 305,
            .AttackPower = 155,
            .DefensePower = 158,
            .MaxMana = maxMana,
            .CriticalChance = 5,
            .Accuracy = 100};
  }
  Battle::BattlePlayerHeroes& MakeTeam() {
    Battle::HeroList heroes;
    for (const ElementColor color : Battle::ElementColorExtensions::AllColors) {
      const Battle::Point2Int position{static_cast<int32_t>(heroes.size()) + 1, 0};
      heroes.push_back(
          &_objects.Make<Battle::BattleHero>(_gatherer, _random, MakeHero(color, position, 5)));
    }
    return _objects.Make<Battle::BattlePlayerHeroes>(heroes);
  }

  Battle::IEnemiesWaves& MakeWaves() {
    struct Enemy {
      ElementColor Color;
      std::vector<int32_t> Columns;
      int32_t Row;
      Battle::Point2Int Position;
    };
    const std::array<Enemy, 5> enemies{{{Blue, {0, 1}, 0, {0, 0}},
                                        {Green, {3, 4}, 0, {1, 0}},
                                        {Purple, {6, 7}, 0, {2, 0}},
                                        {Red, {1, 2}, 1, {0, 100}},
                                        {Yellow, {5, 6}, 1, {1, 100}}}};
    Battle::List<Battle::EnemiesWave*> waves;
    for (int wave = 0; wave < kWaveCount; ++wave) {
      Battle::EnemyList heroes;
      for (const Enemy& enemy : enemies) {
        const int64_t rate = static_cast<int64_t>(enemy.Color) + 2;
        heroes.push_back(&_objects.Make<Battle::BattleEnemyHero>(
            _gatherer, _random, MakeHero(enemy.Color, enemy.Position, 24),
            Battle::BattleEnemyHeroData{.HitPriority = enemy.Row,
                                        .HitSlotXPositions = enemy.Columns,
                                        .FirstAttackRate = rate,
                                        .AttackRate = rate}));
      }
      waves.push_back(&_objects.Make<Battle::EnemiesWave>(heroes));
    }
    return _objects.Make<Battle::EnemiesWavesLoop>(waves, 1.0F);
  }

  Battle::ElementColorDamageModifiers& MakeColorRules() {
    return _objects.Make<Battle::ElementColorDamageModifiers>(
        Battle::List<Battle::ElementColorDamageModifiers::Rule>{{Blue, Red, 0.5},
                                                                {Green, Blue, 0.5},
                                                                {Red, Green, 0.5},
                                                                {Purple, Yellow, 0.5},
                                                                {Yellow, Purple, 0.5},
                                                                {Blue, Green, -0.5},
                                                                {Red, Blue, -0.5},
                                                                {Green, Red, -0.5},
                                                                {Purple, Purple, -0.5},
                                                                {Yellow, Yellow, -0.5}});
  }

  Battle::BattleConsumablesInfo& MakeConsumables() {
    using Battle::ConsumablePickOneAlly;
    const std::array<Ref<Battle::SkillEffect>, 4> effects{
        Effect<ConsumablePickOneAlly>(
            New<Battle::DefenseChangeSkillBehaviour>(5, false, 50.0, std::nullopt)),
        Effect<ConsumablePickOneAlly>(
            New<Battle::DefenseChangeSkillBehaviour>(5, false, -50.0, std::nullopt)),
        Effect<Battle::ConsumablePickOneGridSlot>(New<Battle::RemoveOneGridItem>()),
        Effect<ConsumablePickOneAlly>(New<Battle::ChangeManaSkillBehaviour>(100.0))};
    Battle::List<Battle::BattleConsumableInfo*> items;
    for (const auto& effect : effects) {
      items.push_back(&_objects.Make<Battle::BattleConsumableInfo>(
          _gatherer, 5U, _objects.Make<Battle::BattleConsumableItem>(MakeSkill(effect))));
    }
    return _objects.Make<Battle::BattleConsumablesInfo>(items);
  }

  Battle::BattleObjects& _objects;
  Battle::IRandom& _random = _objects.Make<Battle::Random>();
  Battle::CommandsGatherer& _gatherer = _objects.Make<Battle::CommandsGatherer>();
  Battle::BattleGrid* _grid = nullptr;
  Battle::GridController* _gridController = nullptr;
};

}  // namespace

std::shared_ptr<Setup::VanticBattleGameConfig> MakeDummyBattle(const ServiceLocator& services) {
  auto config = std::make_shared<Setup::VanticBattleGameConfig>();
  config->GameController = &DummyBattleController(config->Objects).Create();
  if (services.ClientConfigs()) {
    config->BattleSpeedConfig = services.ClientConfigs()->BattleSpeedConfig();
    config->DefaultStatusIconAndDescriptionConfig =
        services.ClientConfigs()->DefaultStatusIconAndDescriptionConfig();
  }
  config->AutoBattleVisible = config->AutoSkillVisible = config->ConsumablesVisible = true;
  config->BattleStatusesCache = &services.DataRoot()->BattleStatusesCache();
  config->HighlightWaves = config->CanUseReviveAfterDefeat = true;
  config->LevelType = Tables::LevelType::Campaign;
  return config;
}

}  // namespace Brannick::BattleScene
