#pragma once

#include <cstdint>
#include <string>

#include "platform/math/vector.h"

namespace Ostrel::Vantic::ColorExtensions {

// "#FF7F00", without the alpha.
std::string ToRGBHex(const Platform::Color& color);

// From 0 to 1 becomes 0 to 255; what is outside of that is cut off.
uint8_t ToByte(float f);

}  // namespace Ostrel::Vantic::ColorExtensions
