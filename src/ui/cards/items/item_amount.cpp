/*
 * Asks first whether the id belongs to a currency and looks up the item's template only if it
 * doesn't, so a currency's text never needs its item name.
 */
#include "ui/cards/items/item_amount.h"

#include "app/contract/scene_object.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "model/items/currencies.h"
#include "model/items/item_template.h"
#include "model/texts/string_formatter.h"

namespace Brannick::Ui {

std::string ItemAmount(uint32_t itemId, int64_t amount) {
  const auto& services = SceneObject::Services();
  // Both lookups below take the narrowed id, so ids must fit in 16 bits.
  const auto id = static_cast<uint16_t>(itemId);
  const auto currency = services.Currencies()->GetCurrencyType(id);
  if (currency != Model::CurrencyType::Unknown) {
    return services.StringFormatter()->FormatPrice(currency, amount);
  }
  const auto item = services.DataRoot()->ItemsTemplates().GetOrDefault(id, true);
  return services.StringFormatter()->FormatCurrencyAmount(amount) + " × " + item->Name();
}

}  // namespace Brannick::Ui
