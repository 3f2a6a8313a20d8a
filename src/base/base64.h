#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Base {

std::string ToBase64(std::span<const std::uint8_t> bytes);

// Ignores white space. Returns nullopt if the text isn't valid, complete Base64.
std::optional<std::vector<std::uint8_t>> FromBase64(std::string_view text);

}  // namespace Base
