#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "app/contract/forward.h"
#include "battle/engine/core/point2int.h"
#include "battle/setup/forward.h"
#include "battle/setup/kinds/battle_providers.h"
#include "data/tables/player/battle_setup.h"
#include "data/tables/static/levels.h"
#include "net/requests/api_request.h"

namespace Brannick::Model {
class Level;
class PlayerEvent;
}  // namespace Brannick::Model

namespace Brannick::Setup {

class Combatants;

// The parts from which a battle is set up.
struct BattleDataParts {
  Data::DataRoot& DataRoot;
  const Battle::FactoryGridItems& FactoryGridItems;
  const Net::ILogin* LoginManager = nullptr;                 // null if the server isn't involved
  const Brannick::ClientConfigs* ClientConfigs = nullptr;    // null for a battle without a screen
  std::shared_ptr<Ostrel::Vantic::FileStorage> FileStorage;  // stores the battle for developers
  bool IsTutorialActive = false;
  int32_t AutoBattleState = -1;  // the auto battle mode that is on at the beginning; -1 for none
  int32_t TeamNo = 1;
};

// A kind of battle. This class is the normal one, and derived classes override what is different.
class BattleDataDefault {
 public:
  BattleDataDefault(BattleDataParts parts, Tables::LevelType levelType,
                    bool playShowAnimationOnInit = false)
      : _parts(std::move(parts)),
        _levelType(levelType),
        _playShowAnimationOnInit(playShowAnimationOnInit) {}
  virtual ~BattleDataDefault() = default;

  // Creates a battle from the server's last answer, for the preview if `isPreBattle` is true, else
  // for the fight. If that fails, logs the reason and returns null.
  std::shared_ptr<VanticBattleGameConfig> CreateBattleConfig(uint16_t levelNo, bool storeBattle,
                                                             bool isPreBattle) const;
  virtual std::unique_ptr<IBattleNetworkRequestProvider> GetBattleStartRequestProvider(
      uint16_t levelNo, bool isPreBattle) const;

  const BattleDataParts& Parts() const { return _parts; }
  Tables::LevelType LevelType() const { return _levelType; }
  bool PlayShowAnimationOnInit() const { return _playShowAnimationOnInit; }

  // Returns additional parameters for the requests at the beginning and at the end of the battle.
  virtual Net::ParameterList GetAdditionalParameters() const { return {}; }
  virtual std::vector<CollectableData> GetCollectables() const { return {}; }
  virtual std::vector<EnemyDropData> GetEnemyDropData(const Tables::BattleCharacter&) const {
    return {};
  }
  virtual std::unique_ptr<IBattleCustomRewardsProvider> GetCustomRewardsProvider() const;
  virtual std::unique_ptr<BattleStartRequirementsProvider> GetStartBattleRequirementsProvider()
      const;
  virtual std::shared_ptr<Model::PlayerEvent> GetCurrentBattleEvent() const { return nullptr; }

  // Returns null and logs an error if the waves can't be created.
  virtual Battle::IEnemiesWaves* CreateWaves(Combatants& combatants,
                                             const Model::Level& level) const;
  virtual bool AreWavesLooping(const Tables::BattleParams& battleParams) const;
  // The first column from which an enemy is hit.
  virtual int32_t GetStartIndexForHitSlotPosition(const Tables::BattleCharacter& enemy,
                                                  const Battle::BattleGrid& grid) const;
  virtual Battle::Point2Int GetEnemyPositionForSkill(const Tables::BattleCharacter& enemy,
                                                     const Tables::BattleSetup& battleSetup,
                                                     const Battle::BattleGrid& grid) const;

  // For developers. The first function stores the battle in files from which it can be set up
  // again, and the second one stores each of its moves.
  void StoreBattle(uint16_t levelNo) const;
  void StoreMoves(VanticBattleGameConfig& battle) const;

 private:
  const BattleDataParts _parts;
  const Tables::LevelType _levelType;
  const bool _playShowAnimationOnInit;
};

}  // namespace Brannick::Setup
