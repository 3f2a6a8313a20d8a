#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

// Digests, which name and compare files; they keep no secrets.
namespace Base {

// As lower-case hexadecimal text.
std::string Md5(std::span<const std::uint8_t> bytes);
std::string Md5(std::string_view text);
std::string Sha1(std::span<const std::uint8_t> bytes);
std::string Sha1(std::string_view text);

std::array<std::uint8_t, 16> Md5Bytes(std::span<const std::uint8_t> bytes);

// What only the owner of a secret key can have written, as hexadecimal text.
std::string Sign(std::string_view key, std::string_view text);
bool IsSigned(std::string_view key, std::string_view text, std::string_view signature);

}  // namespace Base
