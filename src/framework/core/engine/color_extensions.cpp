/*
 * Writes a color as text, with two hexadecimal digits for each of red, green and blue.
 */
#include "framework/core/engine/color_extensions.h"

#include "base/format.h"

namespace Ostrel::Vantic {

std::string ColorExtensions::ToRGBHex(const Platform::Color& color) {
  return Base::Format("#{0:X2}{1:X2}{2:X2}", ToByte(color.R), ToByte(color.G), ToByte(color.B));
}

uint8_t ColorExtensions::ToByte(float f) {
  if (!(f > 0)) return 0;  // NaN also becomes 0
  // The cast drops the fraction: 0.5 gives 127.5 and so 127.
  return f >= 1 ? 255 : static_cast<uint8_t>(f * 255);
}

}  // namespace Ostrel::Vantic
