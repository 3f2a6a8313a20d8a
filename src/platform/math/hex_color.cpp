#include "platform/math/hex_color.h"

#include <array>
#include <charconv>

namespace Platform {

std::optional<Color> ParseHexColor(std::string_view text) {
  if (!text.starts_with('#')) return std::nullopt;
  text.remove_prefix(1);
  const bool isShort = text.size() == 3 || text.size() == 4;
  if (!isShort && text.size() != 6 && text.size() != 8) return std::nullopt;
  const size_t digits = isShort ? 1 : 2;
  std::array<float, 4> channels{1, 1, 1, 1};
  for (size_t i = 0; i * digits < text.size(); ++i) {
    const std::string_view part = text.substr(i * digits, digits);
    unsigned value = 0;
    const auto [end, error] = std::from_chars(part.data(), part.data() + digits, value, 16);
    if (error != std::errc() || end != part.data() + digits) return std::nullopt;
    channels[i] = static_cast<float>(value) / (isShort ? 15.0F : 255.0F);
  }
  return Color{channels[0], channels[1], channels[2], channels[3]};
}

}  // namespace Platform
