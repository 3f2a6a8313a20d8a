#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "app/contract/forward.h"
#include "base/callback.h"
#include "base/liveness.h"
#include "battle/setup/forward.h"
#include "battle/setup/kinds/battle_data.h"
#include "data/tables/static/levels.h"

namespace Brannick::Setup {

struct BattleInitialData;

// What a kind of battle wants to know besides: ordinary ones whether heroes show themselves first,
// the arena the opponent's id in decimal.
using BattleParameters = std::vector<std::variant<bool, std::string>>;

struct BattleInitializationData {
  Tables::LevelType LevelType = Tables::LevelType::None;
  uint16_t LevelNo = 0;
  BattleParameters AdditionalParameters = {};
};

// The one way into a battle: asks the server for it and opens the battle screen.
class BattleDataFactory final : public Base::Living {
 public:
  // Is given the battle screen, or null when no battle begins.
  using BattleStartingCallback = Base::Callback<void(PanelBehaviour*)>;
  // The battle is null when it could not be set up, and both when there is none on the device.
  using StoredBattleCallback =
      Base::Callback<void(const BattleInitialData*, std::shared_ptr<VanticBattleGameConfig>)>;

  explicit BattleDataFactory(ServiceLocator& services) : _services(services) {}

  void GoToBattlePanel(Tables::LevelType levelType, uint16_t levelNo,
                       BattleStartingCallback battleStartingCallback = {},
                       BattleParameters additionalParameters = {});
  void RequestBattleStart(BattleInitializationData battle,
                          BattleStartingCallback battleStartingCallback = {});
  // The same battle once more.
  void GoToLastBattlePanel();

  // The battle that the server's answer sets up: for the look at both sides, or for the fight.
  // Null, with an error in the log, when the answer has none.
  std::shared_ptr<VanticBattleGameConfig> CreateBattle(const BattleInitializationData& battle,
                                                       const FlatBuffersNetworkResponse& response,
                                                       bool isPreBattle) const;

  // Null for a type of levels that nobody fights.
  std::unique_ptr<BattleDataDefault> GetBattleConfig(
      Tables::LevelType levelType, const BattleParameters& additionalParameters = {}) const;

  // For developers: the battle that was last stored on the device, without the server.
  void LoadLastStoredBattle(const StoredBattleCallback& onFinish) const;

 private:
  // The same without a word of its own in the log.
  std::shared_ptr<VanticBattleGameConfig> TryCreateBattle(
      const BattleInitializationData& battle, const FlatBuffersNetworkResponse& response,
      bool isPreBattle) const;
  void RequestLastBattleRestart();
  void ResponseReceived(const BattleInitializationData& battle,
                        const BattleStartingCallback& callback,
                        const FlatBuffersNetworkResponse& response);
  int32_t GetTeamId(Tables::LevelType levelType) const;
  int32_t GetAutoBattleState() const;
  bool IsTutorialActive() const;
  std::unique_ptr<BattleDataDefault> GetBattleConfig(BattleDataParts parts,
                                                     Tables::LevelType levelType,
                                                     const BattleParameters& parameters) const;

  ServiceLocator& _services;
  std::optional<BattleInitializationData> _mostRecentBattleInitData;
  BattleStartingCallback _mostRecentBattleStartingCallback;
};

}  // namespace Brannick::Setup
