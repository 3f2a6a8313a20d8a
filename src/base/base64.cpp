/*
 * Converts bytes to padded Base64 text and back. Both directions work on groups of three bytes,
 * held as 24 bits and written as four digits of 6 bits. Decoding skips whitespace, but returns
 * nullopt for any other foreign character or wrong padding; empty text gives an empty vector.
 */
#include "base/base64.h"

namespace Base {

namespace {

constexpr std::string_view kDigits =
    "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

constexpr int ValueOf(char c) {
  if (c >= 'A' && c <= 'Z') return c - 'A';
  if (c >= 'a' && c <= 'z') return c - 'a' + 26;
  if (c >= '0' && c <= '9') return c - '0' + 52;
  return c == '+' ? 62 : c == '/' ? 63 : -1;
}

}  // namespace

std::string ToBase64(std::span<const std::uint8_t> bytes) {
  std::string text;
  text.reserve((bytes.size() + 2) / 3 * 4);
  for (std::size_t at = 0; at < bytes.size(); at += 3) {
    const auto group = bytes.subspan(at, std::min<std::size_t>(3, bytes.size() - at));
    std::uint32_t bits = 0;
    for (std::size_t byte = 0; byte < 3; ++byte) {
      bits = bits << 8 | (byte < group.size() ? group[byte] : 0u);
    }
    for (std::size_t digit = 0; digit < 4; ++digit) {
      // A group of n bytes fills n + 1 digits, and "=" fills the rest. The single byte 77 gives
      // the digits 19 and 16, so "TQ==".
      text += digit <= group.size() ? kDigits[bits >> (18 - 6 * digit) & 63] : '=';
    }
  }
  return text;
}

std::optional<std::vector<std::uint8_t>> FromBase64(std::string_view text) {
  std::vector<std::uint8_t> bytes;
  bytes.reserve(text.size() / 4 * 3);
  std::uint32_t bits = 0;
  std::size_t digits = 0;
  std::size_t padding = 0;
  for (const char c : text) {
    if (c == ' ' || c == '\t' || c == '\r' || c == '\n') continue;
    const int value = ValueOf(c);
    if (c == '=') {
      ++padding;
    } else if (value < 0 || padding > 0) {
      return std::nullopt;
    } else {
      bits = bits << 6 | static_cast<std::uint32_t>(value);
      // Bits of earlier groups may remain above the lowest 24, but the casts to one byte cut them
      // off.
      if (++digits % 4 == 0) {
        for (const int shift : {16, 8, 0})
          bytes.push_back(static_cast<std::uint8_t>(bits >> shift));
      }
    }
  }
  const std::size_t rest = digits % 4;
  // A single leftover digit has only 6 bits, too few for a byte. Two leftover digits need two "=",
  // three need one, and complete groups need none.
  if (rest == 1 || padding != (4 - rest) % 4) return std::nullopt;
  // Two digits hold 12 bits, of which the last 4 are filler; three hold 18 with 2 of filler. For
  // "TQ==", 19 * 64 + 16 = 1232, and shifting by 4 restores 77.
  if (rest >= 2) bytes.push_back(static_cast<std::uint8_t>(bits >> (rest == 2 ? 4 : 10)));
  if (rest == 3) bytes.push_back(static_cast<std::uint8_t>(bits >> 2));
  return bytes;
}

}  // namespace Base
