#pragma once

#include <cstdint>
#include <vector>

#include "app/contract/forward.h"
#include "battle/setup/forward.h"
#include "battle/setup/records/combatant_data.h"
#include "battle/setup/records/consumable_data.h"
#include "model/records/reward_entry_slot.h"
#include "net/contract/network_request.h"

namespace Brannick::Model {
class IHeroInstance;
}
namespace Brannick::Net {
class ILogin;
}

// What the battle screen asks a kind of battle.
namespace Brannick::Setup {

// Makes a new request each time: a report tells what has happened by then.
class IBattleNetworkRequestProvider {
 public:
  virtual ~IBattleNetworkRequestProvider() = default;
  virtual Net::RequestPointer GetRequest() = 0;
};

class BattleItemUseRequestFactory final {
 public:
  explicit BattleItemUseRequestFactory(const ConsumablesDisplayData& consumables)
      : _consumables(consumables) {}

  // Null for an item that isn't one of the battle's.
  Net::RequestPointer GetRequest(const Battle::BattleConsumableItem& item,
                                 const Net::ILogin& login) const;

 private:
  const ConsumablesDisplayData& _consumables;
};
using IBattleItemUseRequestFactory = BattleItemUseRequestFactory;

// Who may fight when. Here everybody may, at any time.
class BattleStartRequirementsProvider {
 public:
  virtual ~BattleStartRequirementsProvider() = default;

  // The player is told why not.
  virtual bool CanBattleBeStarted(ServiceLocator& /*services*/, uint16_t /*levelNo*/) {
    return true;
  }
  virtual void OnBattleStarted(ServiceLocator& /*services*/) {}
  virtual bool IsHeroInstanceAllowedInCurrentBattle(const Battle::BattleGrid& /*grid*/,
                                                    const Model::IHeroInstance& /*hero*/) {
    return true;
  }
};
using IBattleStartRequirementsProvider = BattleStartRequirementsProvider;

// Rewards of a victory that the server doesn't tell of.
class IBattleCustomRewardsProvider {
 public:
  virtual ~IBattleCustomRewardsProvider() = default;
  virtual std::vector<Model::RewardEntrySlot> GetCustomRewards(
      const std::vector<CollectedItems>& collected) = 0;
};

}  // namespace Brannick::Setup
