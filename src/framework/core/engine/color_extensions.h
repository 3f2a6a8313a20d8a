#pragma once

#include <cstdint>
#include <string>

#include "platform/math/vector.h"

namespace Ostrel::Vantic::ColorExtensions {

// For example "#FF7F00". Ignores the alpha value.
std::string ToRGBHex(const Platform::Color& color);

// Maps 0 to 1 onto 0 to 255. Values outside that range are clamped.
uint8_t ToByte(float f);

}  // namespace Ostrel::Vantic::ColorExtensions
