#include "base/enum_names.h"

#include <charconv>

namespace Base::Detail {

std::string_view FindEnumName(std::span<const EnumEntry> entries, std::int64_t number) {
  for (const EnumEntry& entry : entries) {
    if (entry.number == number) return entry.name;
  }
  return {};
}

std::string EnumText(std::span<const EnumEntry> entries, std::int64_t number) {
  const std::string_view name = FindEnumName(entries, number);
  return name.empty() ? std::to_string(number) : std::string(name);
}

std::optional<std::int64_t> ParseEnum(std::span<const EnumEntry> entries, std::string_view text) {
  for (const EnumEntry& entry : entries) {
    if (entry.name == text) return entry.number;
  }
  std::int64_t number = 0;
  const char* end = text.data() + text.size();
  const auto [stop, error] = std::from_chars(text.data(), end, number);
  if (error != std::errc() || stop != end || text.empty()) return std::nullopt;
  return number;
}

}  // namespace Base::Detail
