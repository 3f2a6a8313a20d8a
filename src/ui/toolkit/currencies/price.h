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

// Returns whether the player has enough for the price. If he hasn't, the overloads with `whyNot`
// also tell him so. `whyNot` is a translation tag or an alert of the layout. The caller then needs
// no message of its own:
//
//   if (!CanPay({cost, Model::CurrencyType::Gems}, "T_NOT_ENOUGH_GEMS")) return;
bool CanPay(const Price& price);
bool CanPay(const Price& price, std::string_view whyNot);
bool CanPay(const Price& price, const ShowLocalizedAlertBehaviour& whyNot);

// The look of a button with a price. The button is grey if the player can't pay. He can still press
// it, and is told why. A layout with a switch for this uses a `MultiSwitchButtonLook` instead, with
// `_values: [Grey Gold]`.
Platform::ButtonLook LookOfPrice(const Price& price);

// Returns the price of a battle in the arena.
Price ArenaPrice();

}  // namespace Brannick::Ui
