/*
 * Implements the normal kind of battle, whose virtual methods are the defaults for the others.
 * CreateBattleConfig passes this object to BattleAssembly, which creates the battle. In
 * development builds it can also store the battle before the assembly and attach a recorder for
 * the moves after it.
 */
#include "battle/setup/kinds/battle_data.h"

#include "battle/engine/controllers/game_config.h"
#include "battle/engine/controllers/game_controllers.h"
#include "battle/setup/assembly/battle_assembly.h"
#include "battle/setup/assembly/combatants.h"
#include "battle/setup/records/battle_game_config.h"
#include "battle/setup/start/last_battle.h"
#include "framework/core/kernel/code_statics.h"
#include "net/requests/battle_requests.h"
#include "platform/device/host.h"
#include "platform/device/settings_store.h"

namespace Brannick::Setup {
namespace {

class BattleStartNetworkRequestProvider final : public IBattleNetworkRequestProvider {
 public:
  BattleStartNetworkRequestProvider(const Net::ILogin& login, Net::BattleBegin battle)
      : _login(login), _battle(std::move(battle)) {}

  Net::RequestPointer GetRequest() override {
    return std::make_shared<Net::CampaignBattleBeginRequest>(_login, _battle);
  }

 private:
  // The login is referenced and must outlive the provider, while the battle's data is a copy that
  // each new request reuses.
  const Net::ILogin& _login;
  const Net::BattleBegin _battle;
};

}  // namespace

std::shared_ptr<VanticBattleGameConfig> BattleDataDefault::CreateBattleConfig(
    uint16_t levelNo, bool storeBattle, bool isPreBattle) const {
  const bool isStored = storeBattle && Ostrel::Core::CodeStatics::IsDevelopmentBuild();
  // The battle is stored before the assembly, so the files exist even if the assembly fails. The
  // moves have to wait, because their recorder belongs to the controller of the finished battle.
  if (isStored) StoreBattle(levelNo);
  auto battle = BattleAssembly(*this, levelNo, isPreBattle).Assemble();
  if (battle && isStored) StoreMoves(*battle);
  return battle;
}

std::unique_ptr<IBattleNetworkRequestProvider> BattleDataDefault::GetBattleStartRequestProvider(
    uint16_t levelNo, bool isPreBattle) const {
  // GetAdditionalParameters is virtual, so a derived kind can add parameters without replacing
  // this method. They are read now, and later changes don't reach the provider. LoginManager must
  // not be null here.
  return std::make_unique<BattleStartNetworkRequestProvider>(
      *_parts.LoginManager, Net::BattleBegin{.Type = _levelType,
                                             .LevelNo = levelNo,
                                             .TeamNo = _parts.TeamNo,
                                             .IsPreview = isPreBattle,
                                             .Additional = GetAdditionalParameters()});
}

std::unique_ptr<IBattleCustomRewardsProvider> BattleDataDefault::GetCustomRewardsProvider() const {
  // Null means that there are no rewards besides those in the server's answer, so callers have to
  // check for it.
  return nullptr;
}

std::unique_ptr<BattleStartRequirementsProvider>
BattleDataDefault::GetStartBattleRequirementsProvider() const {
  return std::make_unique<BattleStartRequirementsProvider>();
}

Battle::IEnemiesWaves* BattleDataDefault::CreateWaves(Combatants& combatants,
                                                      const Model::Level&) const {
  const auto waves = combatants.CreateWaves();
  // The 1 is the neutral value of loopHealthMultiplier.
  return waves ? &combatants.JoinWaves(*waves, 1) : nullptr;
}

// In battles with goals, the waves repeat until the goals are reached.
bool BattleDataDefault::AreWavesLooping(const Tables::BattleParams& battleParams) const {
  return battleParams.GameController() == 1;
}

int32_t BattleDataDefault::GetStartIndexForHitSlotPosition(const Tables::BattleCharacter& enemy,
                                                           const Battle::BattleGrid&) const {
  // The enemy's own column is used as it is, without regard to the grid.
  return enemy.PosX();
}

// The enemies of a wave are numbered from left to right, whatever their width is.
Battle::Point2Int BattleDataDefault::GetEnemyPositionForSkill(
    const Tables::BattleCharacter& enemy, const Tables::BattleSetup& battleSetup,
    const Battle::BattleGrid&) const {
  // Counts the enemies of the same wave that stand further left, so the order of the server's list
  // doesn't matter. In a wave with enemies at PosX 0, 2 and 5, the one at 5 gets index 2. The
  // comparison is strict, so the enemy doesn't count itself, and two enemies in the same column
  // get the same index.
  int32_t index = 0;
  const auto defenders = battleSetup.Defenders();
  for (const auto& other : defenders) {
    if (other.Wave() == enemy.Wave() && other.PosX() < enemy.PosX()) ++index;
  }
  return {index, enemy.PosY()};
}

void BattleDataDefault::StoreBattle(uint16_t levelNo) const {
  // FileStorage is dereferenced, so it must be set for a battle that is to be stored.
  SaveBattle({.LevelType = _levelType, .LevelNo = levelNo}, _parts.DataRoot, *_parts.FileStorage);
}

void BattleDataDefault::StoreMoves(VanticBattleGameConfig& battle) const {
  // The moves that are being played again must not be overwritten.
  if (Platform::Host::Current().Settings()->Has(REPLAY_MOVES_KEY)) return;
  // The object is made among the battle's own objects, so it needs no other owner here.
  battle.Objects.Make<BattleMovesSaveToFile>(
      battle.GameController->GameConfig().BattleMovesRecorder(), _parts.FileStorage,
      LAST_BATTLE_MOVES_FILE);
}

}  // namespace Brannick::Setup
