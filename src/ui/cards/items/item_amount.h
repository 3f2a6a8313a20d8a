#pragma once

#include <cstdint>
#include <string>

namespace Brannick::Ui {

// So much of an item within a text: a currency by its sign, anything else by its name.
std::string ItemAmount(uint32_t itemId, int64_t amount);

}  // namespace Brannick::Ui
