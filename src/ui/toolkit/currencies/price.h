#pragma once

#include <cstdint>
#include <string_view>

#include "model/items/currency_type.h"
#include "platform/ui/button.h"

namespace Brannick::Ui {

class ShowLocalizedAlertBehaviour;

struct Price {
  int64_t Amount = 0;
  Model::CurrencyType Currency = Model::CurrencyType::Unknown;
};

// Whether the player has enough for it. If he is told why not, by a translated tag or by an alert
// of the layout, there is nothing left to say:
//
//   if (!CanPay({cost, Model::CurrencyType::Gems}, "T_NOT_ENOUGH_GEMS")) return;
bool CanPay(const Price& price);
bool CanPay(const Price& price, std::string_view whyNot);
bool CanPay(const Price& price, const ShowLocalizedAlertBehaviour& whyNot);

// A button with a price is grey as long as the player can't pay it. He can still press it, and
// reads why. Where a layout has a switch for that, it leads a `MultiSwitchButtonLook { _values:
// [Grey Gold] }`.
Platform::ButtonLook LookOfPrice(const Price& price);

// What a battle in the arena costs.
Price ArenaPrice();

}  // namespace Brannick::Ui
