#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "app/contract/panel_config.h"
#include "app/contract/panel_type.h"
#include "battle/engine/controllers/battle_objects.h"
#include "battle/engine/grid/matches_counter.h"
#include "battle/setup/forward.h"
#include "battle/setup/kinds/battle_providers.h"
#include "battle/setup/records/combatant_data.h"
#include "battle/setup/records/consumable_data.h"
#include "battle/setup/records/report_data.h"
#include "battle/setup/records/skill_data.h"
#include "data/tables/static/levels.h"
#include "framework/core/utils/gameplay_timer_data.h"
#include "platform/scene/handle.h"

namespace Brannick::Data {
class DataRoot;
}
namespace Brannick::Model {
class PlayerEvent;
}
namespace Brannick::Ui {
class BattleSpeedConfig;
class DefaultStatusIconAndDescriptionConfig;
}  // namespace Brannick::Ui

namespace Brannick::Setup {

class BattleStatusesCache;

// Everything that the battle screen needs for one battle. It also owns the battle.
struct VanticBattleGameConfig final {
  static constexpr auto Screen = PanelType::Battle;

  // The preview before the fight, the fight after it, or a fight without a preview.
  enum class PanelInitializationTypeEnum : int32_t {
    PreBattle,
    BattleFromPreBattle,
    BattleWithoutPreBattle
  };

  // Only set for a battle that was loaded from the device, which has its own tables.
  std::shared_ptr<Data::DataRoot> OwnDataRoot;
  Battle::BattleObjects Objects;
  Battle::GameControllerBase* GameController = nullptr;

  // In the order of creation.
  CombatantsDisplayData BattleHeroesData;
  SkillsDisplayData SkillsData;
  ConsumablesDisplayData ConsumablesData;

  // This member and the next three are null if the server isn't involved in the battle.
  std::unique_ptr<IBattleNetworkRequestProvider> BattleStartRequest;
  std::unique_ptr<IBattleNetworkRequestProvider> BattleEndWinProviderRequest;
  std::unique_ptr<IBattleNetworkRequestProvider> BattleEndLoseProviderRequest;
  std::unique_ptr<Setup::BattleItemUseRequestFactory> BattleItemUseRequestFactory;
  std::unique_ptr<IBattleNetworkRequestProvider> ReRollRequest;  // null in all battles so far

  // Collected during the battle, for the report at its end.
  std::vector<DeadEnemyData> DeadEnemiesData;
  std::vector<Setup::SkillUsedData> SkillUsedData;
  Setup::AutoBattleUsageData AutoBattleUsageData;
  Ostrel::Core::Utils::GameplayTimerData TimerData;
  Battle::MatchesCounter MatchesCounter;

  std::vector<CollectableData> CollectablesData;
  std::unique_ptr<IBattleCustomRewardsProvider> CustomRewardsProvider;  // null for none
  std::unique_ptr<Setup::BattleStartRequirementsProvider> BattleStartRequirementsProvider;
  std::shared_ptr<Model::PlayerEvent> CurrentBattleEvent;  // null for none

  uint64_t BackgroundFileId = 0;
  Platform::Handle<Ui::BattleSpeedConfig> BattleSpeedConfig;
  Platform::Handle<Ui::DefaultStatusIconAndDescriptionConfig> DefaultStatusIconAndDescriptionConfig;
  Setup::BattleStatusesCache* BattleStatusesCache = nullptr;

  bool AutoBattleVisible = false;
  bool AutoSkillVisible = false;
  bool ConsumablesVisible = false;
  bool HighlightWaves = false;
  bool DisableFullDeckPopup = false;
  bool CanUseReviveAfterDefeat = false;
  bool PlayShowAnimationOnInit = false;
  int32_t AutoBattleState = -1;  // the auto battle mode that is on at the beginning; -1 for none

  std::string DefendersName;
  int64_t DefendersPower = 0;
  int64_t RecommendedTeamPower = 0;
  Tables::LevelType LevelType = Tables::LevelType::None;
  uint16_t LevelNo = 0;
  int32_t TeamNo = 1;
};

}  // namespace Brannick::Setup
