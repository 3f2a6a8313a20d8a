#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

// MD5 and SHA-1 digests, for naming and comparing files but not for protecting secrets.
namespace Base {

// Md5 and Sha1 return lower-case hexadecimal digits.
std::string Md5(std::span<const std::uint8_t> bytes);
std::string Md5(std::string_view text);
std::string Sha1(std::span<const std::uint8_t> bytes);
std::string Sha1(std::string_view text);

std::array<std::uint8_t, 16> Md5Bytes(std::span<const std::uint8_t> bytes);

// Signs a text, so that IsSigned can tell whether its author knew the secret key. The signature
// consists of hexadecimal digits.
std::string Sign(std::string_view key, std::string_view text);
bool IsSigned(std::string_view key, std::string_view text, std::string_view signature);

}  // namespace Base
