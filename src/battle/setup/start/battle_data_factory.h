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

// Additional parameters of a kind of battle. For normal battles: whether the enemies play an
// animation when they appear. For the arena: the opponent's id as a decimal string.
using BattleParameters = std::vector<std::variant<bool, std::string>>;

struct BattleInitializationData {
  Tables::LevelType LevelType = Tables::LevelType::None;
  uint16_t LevelNo = 0;
  BattleParameters AdditionalParameters = {};
};

// The only way into a battle. Asks the server for the battle and opens the battle screen.
class BattleDataFactory final : public Base::Living {
 public:
  // Called with the battle screen, or with null if no battle begins.
  using BattleStartingCallback = Base::Callback<void(PanelBehaviour*)>;
  // The first argument is null if no stored battle could be loaded. The second one is null if the
  // battle couldn't be loaded or set up.
  using StoredBattleCallback =
      Base::Callback<void(const BattleInitialData*, std::shared_ptr<VanticBattleGameConfig>)>;

  explicit BattleDataFactory(ServiceLocator& services) : _services(services) {}

  void GoToBattlePanel(Tables::LevelType levelType, uint16_t levelNo,
                       BattleStartingCallback battleStartingCallback = {},
                       BattleParameters additionalParameters = {});
  void RequestBattleStart(BattleInitializationData battle,
                          BattleStartingCallback battleStartingCallback = {});
  // Starts the last battle again.
  void GoToLastBattlePanel();

  // Creates the battle in the server's answer, either for the preview or for the fight. If that
  // fails, logs an error and returns null.
  std::shared_ptr<VanticBattleGameConfig> CreateBattle(const BattleInitializationData& battle,
                                                       const FlatBuffersNetworkResponse& response,
                                                       bool isPreBattle) const;

  // Returns null if levels of this type have no battles.
  std::unique_ptr<BattleDataDefault> GetBattleConfig(
      Tables::LevelType levelType, const BattleParameters& additionalParameters = {}) const;

  // For developers: sets up the battle that was last stored on the device, without the server.
  void LoadLastStoredBattle(const StoredBattleCallback& onFinish) const;

 private:
  // Does the same as CreateBattle, but doesn't log its failure.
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
