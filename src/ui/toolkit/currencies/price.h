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

// Returns whether the player has enough for the price. If he hasn't, the functions with the
// parameter `whyNot` also show him this message. It is a translation tag, or a component of the
// layout that shows an alert:
//
//   if (!CanPay({cost, Model::CurrencyType::Gems}, "T_NOT_ENOUGH_GEMS")) return;
bool CanPay(const Price& price);
bool CanPay(const Price& price, std::string_view whyNot);
bool CanPay(const Price& price, const ShowLocalizedAlertBehaviour& whyNot);

// Returns the look for a button with a price: grey if the player can't pay, otherwise gold. He can
// still press a grey button, which then tells him why he can't pay. Layouts can use a
// `MultiSwitchButtonLook` with `_values: [Grey Gold]` instead of this function.
Platform::ButtonLook LookOfPrice(const Price& price);

// Returns the price of a battle in the arena.
Price ArenaPrice();

}  // namespace Brannick::Ui
