#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// Digests that name and compare files, and a byte scrambler. None of this keeps secrets.
namespace Ostrel::Core::Utils::Crypto {

using Bytes = std::span<const uint8_t>;

// These four functions return lower-case hexadecimal strings.
std::string GenerateMD5(std::string_view text);
std::string GenerateMD5(Bytes bytes);
std::string GenerateSHA1(std::string_view text);
std::string GenerateSHA1(Bytes bytes);

std::array<uint8_t, 16> GenerateMD5ByteArray(Bytes bytes);
bool IsMD5Machting(Bytes md5, Bytes data);

// Scrambling twice with the same key restores the data. Key 0 means the key that was set at build
// time.
std::vector<uint8_t> EncryptDecrypt(std::vector<uint8_t> data, uint8_t key);
uint8_t EncryptDecrypt(uint8_t value, uint8_t key);

}  // namespace Ostrel::Core::Utils::Crypto
