#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

// Digests as lower-case hexadecimal text. They name and compare files; they keep no secrets.
namespace Base {

std::string Md5(std::span<const std::uint8_t> bytes);
std::string Md5(std::string_view text);
std::string Sha1(std::span<const std::uint8_t> bytes);
std::string Sha1(std::string_view text);

}  // namespace Base
