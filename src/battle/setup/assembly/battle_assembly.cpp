/*
 * Builds one complete battle configuration from a server setup, or none at all. Assemble first
 * finds the level, then makes the grid, the controllers around it, the heroes, the waves and at
 * last the game controller that ties them together. After that it adds the network requests, the
 * facts about both sides and the settings for the screen. The engine parts are made through the
 * Objects of the config and handed to each other by reference, so each step needs the ones before
 * it. A step that can't go on throws, and Assemble turns that into a logged error and a null
 * result.
 */
#include "battle/setup/assembly/battle_assembly.h"

#include <algorithm>
#include <stdexcept>

#include "app/contract/client_configs.h"
#include "base/format.h"
#include "battle/combat/heroes/battle_player_heroes.h"
#include "battle/combat/skills/skill_targets.h"
#include "battle/combat/skills/triggers.h"
#include "battle/engine/controllers/auto_battle.h"
#include "battle/engine/controllers/battle_moves.h"
#include "battle/engine/controllers/consumables.h"
#include "battle/engine/controllers/statuses_processors.h"
#include "battle/engine/core/combo_multiplier.h"
#include "battle/engine/core/commands_gatherer.h"
#include "battle/engine/core/random.h"
#include "battle/engine/grid/battle_grid.h"
#include "battle/engine/grid/grid_controller.h"
#include "battle/engine/grid/grid_random_replace.h"
#include "battle/engine/grid/poison_controller.h"
#include "battle/setup/assembly/combatants.h"
#include "battle/setup/grids/level_grids.h"
#include "battle/setup/kinds/battle_data.h"
#include "battle/setup/records/battle_game_config.h"
#include "battle/setup/rules/attack_rules.h"
#include "battle/setup/rules/rules_factories.h"
#include "battle/setup/skills/skills.h"
#include "battle/setup/start/battle_end_request.h"
#include "data/root/data_root.h"
#include "data/tables/static/game_settings.h"
#include "model/items/item_template.h"
#include "model/items/items_inventory.h"
#include "model/levels/levels.h"
#include "services/log/glog.h"

namespace Brannick::Setup {
namespace {

// Carries the text for the log from any depth of the Make functions up to Assemble. Only this type
// is caught there, so any other exception, even a plain runtime_error, leaves Assemble and reaches
// its caller.
struct SetupRefused : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// The result is empty if neither team is to be empowered, so a value that is present has at least
// one of its two target flags set. Both can be set at once. Only the targets and the number of
// turns to wait come from the setup, while the two percentages are the same for all battles.
std::optional<Battle::SuddenDeathData> GetSuddenDeath(const Tables::BattleParams& params) {
  if (!params.SuddenDeathEmpowerEnemyTeam() && !params.SuddenDeathEmpowerPlayerTeam()) return {};
  return Battle::SuddenDeathData{.TargetAllies = params.SuddenDeathEmpowerPlayerTeam(),
                                 .TargetEnemies = params.SuddenDeathEmpowerEnemyTeam(),
                                 .AttackChangePercentBase = 100,
                                 .AttackChangePercentPerTurn = 10,
                                 .TurnsToWait = params.SuddenDeathMovesCount()};
}

// Adds up the defenders of all waves, not just of the first, in 64 bits. A setup without defenders
// gives 0. AddSides also uses the sum when the server recommends no power of its own.
int64_t GetDefendersPower(const Tables::BattleSetup& setup) {
  int64_t power = 0;
  const auto defenders = setup.Defenders();
  for (const auto& defender : defenders)
    power += defender.Power();
  return power;
}

}  // namespace

// Members are initialised in the order of their declaration, so `_setup` must stay declared before
// `_params`, which is read from it. Missing params become default ones here, so that construction
// succeeds, and FindLevel refuses such a setup later. Only a reference to `kind` is kept, so it
// must outlive the assembly. The config is created here once, which means that one object should
// assemble one battle: a second call of Assemble would add to the same config.
BattleAssembly::BattleAssembly(const BattleDataDefault& kind, uint16_t levelNo, bool isPreBattle)
    : _kind(kind),
      _setup(kind.Parts().DataRoot.BattleSetup()),
      _params(_setup.Params().value_or(Tables::BattleParams())),
      _isPreBattle(isPreBattle),
      _battle(std::make_shared<VanticBattleGameConfig>()) {
  // FindLevel and the error texts read the type and the number back from the config, so both are
  // set before anything can be refused.
  _battle->LevelType = kind.LevelType();
  _battle->LevelNo = levelNo;
}

// The text is copied into a std::string, because runtime_error can't be made from a string_view
// and the caller's text may be a temporary.
void BattleAssembly::Refuse(std::string_view why) const {
  throw SetupRefused(std::string(why));
}

// Appends the place of the failure to the reason, which is why the callers' texts end in "in". For
// level 12, "Invalid grid in" is followed by the level type and then by "in LEVEL_NO: 12".
void BattleAssembly::RefuseLevel(std::string_view why) const {
  Refuse(Base::Format("{0} LEVEL_TYPE: {1} in LEVEL_NO: {2}", why, _battle->LevelType,
                      _battle->LevelNo));
}

std::shared_ptr<VanticBattleGameConfig> BattleAssembly::Assemble() {
  try {
    // These two steps are the ones that can refuse, so only they are inside the try block.
    // FindLevel goes first, because the grid and the waves are made from the level that it stores.
    FindLevel();
    _battle->GameController = &MakeGameController();
  } catch (const SetupRefused& refused) {
    GLog::Error(refused.what());
    return nullptr;
  }
  // By now the game controller exists and the consumables are registered in the config, which
  // AddRequests relies on. AddSettings reads the level that was found above.
  AddRequests();
  AddSides();
  AddSettings();
  return _battle;
}

void BattleAssembly::FindLevel() {
  const auto levels = _kind.Parts().DataRoot.Levels().GetLevelsByType(_battle->LevelType);
  if (!levels) Refuse(Base::Format("LEVEL_TYPE: {0} doesn't exists", _battle->LevelType));
  _level = levels->TryGetLevel(_battle->LevelNo);
  if (!_level) Refuse(Base::Format("LEVEL_NO: {0} doesn't exists", _battle->LevelNo));
  // Asks the setup again rather than `_params`, which the constructor has filled with defaults if
  // there were none. Without this check the battle would be played by default rules. JoinWaves
  // also dereferences these params and relies on their being there.
  if (!_setup.Params()) RefuseLevel("BattleSetup params are null in");
  // Checked before any controller is made, since a random factor can't be drawn from a range whose
  // minimum lies above its maximum.
  if (!CanDrawAttackFactors(_params))
    Refuse("The minimum of an attack factor is greater than its maximum");
}

Battle::BattleGrid& BattleAssembly::MakeGrid() {
  // Later steps don't get the random source and the gatherer from here but ask the grid for them,
  // so the whole battle shares this one pair. A second source made elsewhere would split the
  // sequence of draws.
  auto& random = _battle->Objects.Make<Battle::Random>(_setup.Seed());
  auto& commandsGatherer = _battle->Objects.Make<Battle::CommandsGatherer>();
  const auto levelGrid =
      _kind.Parts().DataRoot.LevelsGridCache().GetGrid(_level->Data().LevelGridId());
  // An unknown grid id and a grid that can't be built both end up as null, and so in the same
  // refusal.
  auto* const grid = levelGrid
                         ? levelGrid->GetGrid(_battle->Objects, _kind.Parts().FactoryGridItems,
                                              commandsGatherer, random)
                         : nullptr;
  if (!grid) RefuseLevel("Invalid grid in");
  return *grid;
}

// The params choose the kinds of gravity, bombs and projectiles, and a factory that returns null
// ends the assembly. The bombs must be made before the projectiles, whose controller is given
// them.
Battle::GridController& BattleAssembly::MakeGridController(Battle::BattleGrid& grid) {
  auto& objects = _battle->Objects;
  auto* const gravity = GravityControllerFactory::GetController(objects, _params, grid);
  if (!gravity) Refuse("Gravity is null");
  auto* const bombs = BombsControllerFactory::GetBombsController(objects, _params, grid);
  if (!bombs) Refuse("Bombs controller is null");
  auto* const projectiles =
      ProjectilesControllerFactory::GetProjectilesController(objects, _params, grid, *bombs);
  if (!projectiles) Refuse("Projectiles controller is null");
  auto& poison = objects.Make<Battle::PoisonController>(grid, grid.Random());
  // Both branches below set this pointer, so it can be dereferenced for the grid controller. Only
  // the replacement for the fight takes its amounts from the params.
  Battle::IGridRandomReplace* replace = nullptr;
  if (_isPreBattle) {
    replace = &objects.Make<Battle::GridRandomReplaceDefault>();
  } else {
    replace = &objects.Make<Battle::GridRandomReplaceSmart>(_params.StartGridReshuffleAmount(),
                                                            _params.StartGridReshuffleOneBlocks());
  }
  return objects.Make<Battle::GridController>(grid, *gravity, *bombs, *projectiles, poison,
                                              *replace);
}

// Makes the parts in the order of their dependencies: the grid, its controller, the combatants,
// the processors that need both sides, and then the game controller. Moving a step can change more
// than its own result if it draws from the shared random source.
Battle::GameControllerBase& BattleAssembly::MakeGameController() {
  auto& objects = _battle->Objects;
  auto& grid = MakeGrid();
  auto& gridController = MakeGridController(grid);
  const auto& skillAttackConfigs = objects.Make<SkillAttackConfigs>(_params);
  // This one object goes both to the Combatants, which give it to the skills of the player's
  // heroes, and to the game controller. With two separate objects, the controller wouldn't see the
  // mark that those skills use.
  auto& markedTarget = objects.Make<Battle::MarkedTarget>();
  // Must exist before the combatants, because passive skills are added to it while heroes and
  // enemies are being created.
  auto& triggersManager = objects.Make<Battle::TriggersManager>();

  // A helper that lives only as long as this function. What it makes belongs to the battle's
  // Objects, so the heroes and skills remain after it is gone.
  Combatants combatants({.Kind = _kind,
                         .BattleSetup = _setup,
                         .Battle = *_battle,
                         .GridController = gridController,
                         .MarkedTarget = markedTarget,
                         .TriggersManager = triggersManager,
                         .SkillAttackConfigs = skillAttackConfigs});
  const auto heroList = combatants.CreatePlayerHeroes();
  if (!heroList) RefuseLevel("Invalid player heroes list in");
  auto& heroes = objects.Make<Battle::BattlePlayerHeroes>(*heroList);
  // The kind of battle decides how its waves are made, and gets the combatants to make them with.
  // Null means that they couldn't be made.
  auto* const waves = _kind.CreateWaves(combatants, *_level);
  if (!waves) RefuseLevel("Invalid waves list in");

  auto& targetSelector =
      BattleTargetSelectorFactory::GetTargetSelector(objects, grid.Random(), _params);
  auto& enemiesStatuses = objects.Make<Battle::EnemiesStatusesProcessor>(*waves);
  auto& heroesStatuses = objects.Make<Battle::PlayerHeroesStatusesProcessor>(heroes);
  auto& enemiesAbility = objects.Make<Battle::EnemiesAbilityProcessor>(
      heroes, *waves, grid, _params.ManaEnemyGainPerTurn());
  auto& enemiesAttack = objects.Make<Battle::EnemiesAttackProcessor>(
      heroes, *waves, targetSelector,
      GetEnemiesAttackParameters(
          _params, _kind.Parts().DataRoot.GameSettings().BattleSetupAttackRateRemovePerTurn()));
  auto& gridCommandsProcessor = MakeGridCommandsProcessor(grid, heroes, *waves);
  // Besides the list for the controller, this fills the ConsumablesData of the config, from which
  // AddRequests later makes the factory for item requests.
  auto& consumables = CreateBattleConsumables(combatants);
  auto& autoBattle = MakeAutoBattle(grid, heroes);
  auto& movesRecorder = objects.Make<Battle::BattleMovesRecorder>();

  const GameControllerFactory factory(objects, _kind.Parts().DataRoot,
                                      _kind.Parts().FactoryGridItems);
  auto* const gameController =
      factory.GetGameController(_params, {.CommandsGatherer = grid.CommandsGatherer(),
                                          .GridController = gridController,
                                          .GridCommandsProcessor = gridCommandsProcessor,
                                          .BattlePlayerHeroes = heroes,
                                          .EnemiesWaves = *waves,
                                          .EnemiesStatusesProcessor = enemiesStatuses,
                                          .PlayerHeroesStatusesProcessor = heroesStatuses,
                                          .EnemiesAbilityProcessor = enemiesAbility,
                                          .EnemiesAttackProcessor = enemiesAttack,
                                          .EnemyMarkedTarget = markedTarget,
                                          .BattleConsumablesInfo = consumables,
                                          .AutoBattleManager = autoBattle,
                                          .BattleMovesRecorder = movesRecorder,
                                          .TriggersManager = triggersManager,
                                          .SuddenDeathData = GetSuddenDeath(_params)});
  if (!gameController) Refuse("Game controller is null");
  return *gameController;
}

Battle::GridCommandsProcessorBase& BattleAssembly::MakeGridCommandsProcessor(
    Battle::BattleGrid& grid, Battle::BattlePlayerHeroes& heroes, Battle::IEnemiesWaves& waves) {
  auto& objects = _battle->Objects;
  const auto& colorModifiers =
      objects.Make<Battle::ElementColorDamageModifiers>(GetColorDamageRulesList(_params));
  const Battle::GridAttackParts parts{.Grid = grid,
                                      .PlayerHeroes = heroes,
                                      .EnemiesWaves = waves,
                                      .ElementColorDamageModifiers = colorModifiers,
                                      .ComboMultiplier = objects.Make<Battle::ComboMultiplier>(
                                          _params.ComboStartValue(), _params.ComboMultiplier()),
                                      .MatchesCounter = _battle->MatchesCounter,
                                      .Parameters = GetGridAttackParameters(_params)};
  // The params choose the type of the processor, and null means that there is none for them. The
  // message names the level, because the type depends on its setup.
  auto* const processor = GridCommandsProcessorFactory::GetGridCommandsProcessor(
      objects, _params, parts, {1, 0.8, 0.6, 0.4, 0.2});
  if (!processor) {
    Refuse(Base::Format("Unknown type of GridCommandsProcessor LEVEL_TYPE: {0} LEVEL_NO: {1}",
                        _battle->LevelType, _battle->LevelNo));
  }
  return *processor;
}

// A consumable that can't be read is left out with a warning, whereas a hero that can't be read
// refuses the whole battle. With three item ids, one of them unknown, the battle starts with two
// consumables. The order of the ids is kept, and an id that is listed twice gives two entries.
Battle::BattleConsumablesInfo& BattleAssembly::CreateBattleConsumables(Combatants& combatants) {
  Battle::List<Battle::BattleConsumableInfo*> consumables;
  const auto items = _setup.AttackersItems();
  for (const uint64_t referenceId : items) {
    if (auto* const consumable = ParseBattleConsumable(referenceId, combatants)) {
      consumables.push_back(consumable);
    } else {
      GLog::Warning(Base::Format(
          "Can't parse consumable in player inventory with reference item id: {0}", referenceId));
    }
  }
  return _battle->Objects.Make<Battle::BattleConsumablesInfo>(std::move(consumables));
}

// Follows a chain from the reference id to the item in the inventory, to its template and to the
// skill of the template. Each broken link logs its own warning and returns null, after which the
// caller logs one more with the reference id.
Battle::BattleConsumableInfo* BattleAssembly::ParseBattleConsumable(uint64_t referenceId,
                                                                    Combatants& combatants) {
  Data::DataRoot& dataRoot = _kind.Parts().DataRoot;
  const auto item = dataRoot.CurrentPlayerItemsInventory().Find(referenceId);
  if (!item) {
    GLog::Warning(
        Base::Format("Can't find item reference in player inventory with id: {0}", referenceId));
    return nullptr;
  }
  const uint16_t templateId = item->Data().ItemTpl();
  const auto itemTemplate = dataRoot.ItemsTemplates().Find(templateId);
  if (!itemTemplate) {
    GLog::Warning(Base::Format("Can't find template item with id: {0}", templateId));
    return nullptr;
  }
  const uint16_t skillId = itemTemplate->Data().SkillId();
  auto skill = combatants.CreateSkill(skillId, {}, Battle::SkillSource::Consumable);
  if (!skill) {
    GLog::Warning(Base::Format("Can't create skill for item id: {0}", templateId));
    return nullptr;
  }
  auto& objects = _battle->Objects;
  // The player can bring no more than a stack and no more than he owns. With a stack size of 5, an
  // amount of 12 gives 5 and an amount of 3 gives 3. An amount of 0 still makes an entry, with a
  // count of 0.
  const uint32_t count =
      std::min<uint32_t>(item->Data().Amount(), itemTemplate->Data().BatleStackSize());
  auto& consumable = objects.Make<Battle::BattleConsumableItem>(std::move(skill));
  auto& info =
      objects.Make<Battle::BattleConsumableInfo>(combatants.CommandsGatherer(), count, consumable);
  constexpr uint32_t kAttack = 100;  // for the description, since consumables have no attack
  // The entry is filed under the address of `info`, which tells apart even two entries of the same
  // item. The skill is looked up again without a check for null, because CreateSkill has just
  // found the same id in the same cache and would have returned null otherwise.
  _battle->ConsumablesData.Add(
      &info,
      VanticBattleConsumableData(
          referenceId, info, itemTemplate,
          {.Name = itemTemplate->Name(),
           .Description = dataRoot.SkillsCache().Find(skillId)->GetDescription({}, kAttack)}));
  return &info;
}

Battle::AutoBattleManager& BattleAssembly::MakeAutoBattle(Battle::BattleGrid& grid,
                                                          Battle::BattlePlayerHeroes& heroes) {
  // The skills controller is given only the heroes and so has no access to the grid, while the
  // full one gets both.
  auto& objects = _battle->Objects;
  auto& full = objects.Make<Battle::AutoBattleController>(grid, heroes);
  auto& skills = objects.Make<Battle::AutoUseSkillsController>(heroes);
  return objects.Make<Battle::AutoBattleManager>(
      Battle::List<Battle::IAutoBattleController*>{&full, &skills}, grid.CommandsGatherer());
}

void BattleAssembly::AddRequests() {
  const BattleDataParts& parts = _kind.Parts();
  // Without a login manager the config is left with no requests at all, neither for the start nor
  // for the end or the use of items.
  if (!parts.LoginManager) return;
  _battle->BattleStartRequest = _kind.GetBattleStartRequestProvider(_battle->LevelNo, false);
  // The outcome isn't known yet, so a request is prepared for each, and they differ only in IsWin.
  // The config goes in as a plain reference, because it owns these requests: a shared pointer kept
  // in them would make a cycle that never frees it. The seed is the one that MakeGrid used.
  const auto makeEnd = [&](bool isWin) {
    return std::make_unique<BattleEndNetworkRequestProvider>(
        *parts.LoginManager, *_battle,
        BattleEndNetworkRequestProvider::Arguments{
            .GridTilesCache = parts.DataRoot.GridTilesCache(),
            .FactoryGridItems = parts.FactoryGridItems,
            .IsWin = isWin,
            .Seed = _setup.Seed(),
            .Additional = _kind.GetAdditionalParameters()});
  };
  _battle->BattleEndWinProviderRequest = makeEnd(true);
  _battle->BattleEndLoseProviderRequest = makeEnd(false);
  _battle->BattleItemUseRequestFactory =
      std::make_unique<BattleItemUseRequestFactory>(_battle->ConsumablesData);
}

void BattleAssembly::AddSides() {
  // Must come before the recommended power, which falls back to it. If the defenders have powers
  // of 300, 200 and 500, a recommendation of 0 becomes 1000, while one of 800 stays 800.
  _battle->DefendersPower = GetDefendersPower(_setup);
  _battle->RecommendedTeamPower =
      _setup.RecommendedTeamPower() != 0 ? _setup.RecommendedTeamPower() : _battle->DefendersPower;
  _battle->DefendersName = _setup.DefendersName().value_or("");
  _battle->TeamNo = _kind.Parts().TeamNo;
  _battle->CollectablesData = _kind.GetCollectables();
  _battle->CustomRewardsProvider = _kind.GetCustomRewardsProvider();
  _battle->BattleStartRequirementsProvider = _kind.GetStartBattleRequirementsProvider();
  _battle->CurrentBattleEvent = _kind.GetCurrentBattleEvent();
}

void BattleAssembly::AddSettings() {
  const BattleDataParts& parts = _kind.Parts();
  // During the tutorial both automatic modes are hidden, whatever the params say.
  const bool isFree = !parts.IsTutorialActive;
  _battle->AutoBattleState = parts.AutoBattleState;
  _battle->AutoBattleUsageData = Setup::AutoBattleUsageData(parts.AutoBattleState == 0);
  // The level itself counts as available: with a limit of 10 the button is shown on level 10 but
  // not on level 9. The automatic use of skills has no such limit.
  _battle->AutoBattleVisible = isFree && _params.BattleAutoVisible() &&
                               _params.AutoBattleLevelAvailable() <= _level->LevelNo();
  _battle->AutoSkillVisible = isFree && _params.BattleAutoSkillVisible();
  _battle->ConsumablesVisible = !_params.DisallowBattleItems();
  _battle->HighlightWaves = !_params.DisableWavesHighlighting();
  _battle->DisableFullDeckPopup = _params.DisableFullDeckPopup();
  _battle->CanUseReviveAfterDefeat = !_params.DisableRevive();
  _battle->PlayShowAnimationOnInit = _kind.PlayShowAnimationOnInit();
  _battle->BackgroundFileId = _level->BackgroundFileId();
  // Only the address is stored, so the data root has to live for as long as the config is in use.
  _battle->BattleStatusesCache = &parts.DataRoot.BattleStatusesCache();
  // Without client configs the last two settings keep their initial values. A new setting that
  // doesn't need these configs belongs above this line, or it would be skipped as well.
  if (!parts.ClientConfigs) return;
  _battle->BattleSpeedConfig = parts.ClientConfigs->BattleSpeedConfig();
  _battle->DefaultStatusIconAndDescriptionConfig =
      parts.ClientConfigs->DefaultStatusIconAndDescriptionConfig();
}

}  // namespace Brannick::Setup
