#pragma once

#include <cstdint>
#include <string>

namespace Brannick::Ui {

// Formats an amount of an item for use in a text. Currencies appear as their sign, other items by
// name.
std::string ItemAmount(uint32_t itemId, int64_t amount);

}  // namespace Brannick::Ui
