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

// Interfaces through which the battle screen uses a kind of battle.
namespace Brannick::Setup {

// GetRequest creates a new request each time, because the report of a battle contains what has
// happened up to that moment.
class IBattleNetworkRequestProvider {
 public:
  virtual ~IBattleNetworkRequestProvider() = default;
  virtual Net::RequestPointer GetRequest() = 0;
};

class BattleItemUseRequestFactory final {
 public:
  explicit BattleItemUseRequestFactory(const ConsumablesDisplayData& consumables)
      : _consumables(consumables) {}

  // Returns null if the item doesn't belong to the battle.
  Net::RequestPointer GetRequest(const Battle::BattleConsumableItem& item,
                                 const Net::ILogin& login) const;

 private:
  const ConsumablesDisplayData& _consumables;
};
using IBattleItemUseRequestFactory = BattleItemUseRequestFactory;

// Decides when a battle can start, and which heroes may take part. This class has no restrictions.
class BattleStartRequirementsProvider {
 public:
  virtual ~BattleStartRequirementsProvider() = default;

  // Overrides that return false should tell the player why.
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

// Provides rewards that aren't in the server's answer.
class IBattleCustomRewardsProvider {
 public:
  virtual ~IBattleCustomRewardsProvider() = default;
  virtual std::vector<Model::RewardEntrySlot> GetCustomRewards(
      const std::vector<CollectedItems>& collected) = 0;
};

}  // namespace Brannick::Setup
