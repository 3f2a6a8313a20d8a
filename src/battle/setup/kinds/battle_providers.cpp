/*
 * Creates the request for using a consumable by finding the battle's entry for the item.
 */
#include "battle/setup/kinds/battle_providers.h"

#include "net/requests/battle_requests.h"

namespace Brannick::Setup {

Net::RequestPointer BattleItemUseRequestFactory::GetRequest(
    const Battle::BattleConsumableItem& item, const Net::ILogin& login) const {
  for (const auto& [info, data] : _consumables) {
    // The addresses are compared, so an equal copy of the item isn't found.
    if (&info->Item() == &item) {
      return std::make_shared<Net::CampaignBattleItemUseRequest>(login, data.ReferenceId());
    }
  }
  return nullptr;
}

}  // namespace Brannick::Setup
