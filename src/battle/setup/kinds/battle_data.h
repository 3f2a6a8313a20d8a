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

// What a battle is set up from.
struct BattleDataParts {
  Data::DataRoot& DataRoot;
  const Battle::FactoryGridItems& FactoryGridItems;
  const Net::ILogin* LoginManager = nullptr;  // null for a battle that is no business of the server
  const Brannick::ClientConfigs* ClientConfigs = nullptr;    // null for a battle without a screen
  std::shared_ptr<Ostrel::Vantic::FileStorage> FileStorage;  // where developers find it again
  bool IsTutorialActive = false;
  int32_t AutoBattleState = -1;  // the id of what plays by itself when the fight begins
  int32_t TeamNo = 1;
};

// A kind of battle: what differs between the ways to fight. This is the ordinary one.
class BattleDataDefault {
 public:
  BattleDataDefault(BattleDataParts parts, Tables::LevelType levelType,
                    bool playShowAnimationOnInit = false)
      : _parts(std::move(parts)),
        _levelType(levelType),
        _playShowAnimationOnInit(playShowAnimationOnInit) {}
  virtual ~BattleDataDefault() = default;

  // From the server's last answer: first for a look at both sides, then for the fight. Null, and
  // the reason in the log, when no battle can be made of it.
  std::shared_ptr<VanticBattleGameConfig> CreateBattleConfig(uint16_t levelNo, bool storeBattle,
                                                             bool isPreBattle) const;
  virtual std::unique_ptr<IBattleNetworkRequestProvider> GetBattleStartRequestProvider(
      uint16_t levelNo, bool isPreBattle) const;

  const BattleDataParts& Parts() const { return _parts; }
  Tables::LevelType LevelType() const { return _levelType; }
  bool PlayShowAnimationOnInit() const { return _playShowAnimationOnInit; }

  // Of the requests at the beginning and at the end.
  virtual Net::ParameterList GetAdditionalParameters() const { return {}; }
  virtual std::vector<CollectableData> GetCollectables() const { return {}; }
  virtual std::vector<EnemyDropData> GetEnemyDropData(const Tables::BattleCharacter&) const {
    return {};
  }
  virtual std::unique_ptr<IBattleCustomRewardsProvider> GetCustomRewardsProvider() const;
  virtual std::unique_ptr<BattleStartRequirementsProvider> GetStartBattleRequirementsProvider()
      const;
  virtual std::shared_ptr<Model::PlayerEvent> GetCurrentBattleEvent() const { return nullptr; }

  // Null, with an error in the log, when they can't be made.
  virtual Battle::IEnemiesWaves* CreateWaves(Combatants& combatants,
                                             const Model::Level& level) const;
  virtual bool AreWavesLooping(const Tables::BattleParams& battleParams) const;
  // The first column from which an enemy is hit.
  virtual int32_t GetStartIndexForHitSlotPosition(const Tables::BattleCharacter& enemy,
                                                  const Battle::BattleGrid& grid) const;
  virtual Battle::Point2Int GetEnemyPositionForSkill(const Tables::BattleCharacter& enemy,
                                                     const Tables::BattleSetup& battleSetup,
                                                     const Battle::BattleGrid& grid) const;

  // For developers: the battle as files, from which it can be set up again, and its moves as they
  // are made.
  void StoreBattle(uint16_t levelNo) const;
  void StoreMoves(VanticBattleGameConfig& battle) const;

 private:
  const BattleDataParts _parts;
  const Tables::LevelType _levelType;
  const bool _playShowAnimationOnInit;
};

}  // namespace Brannick::Setup
