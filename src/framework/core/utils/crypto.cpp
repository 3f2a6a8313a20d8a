#include "framework/core/utils/crypto.h"

#include <algorithm>

#include "base/digest.h"

namespace Ostrel::Core::Utils::Crypto {
namespace {

constexpr uint8_t CRYPTO_KEY = BRANNICK_CRYPTO_KEY;
static_assert(CRYPTO_KEY != 0);

uint8_t DigitValue(char digit) {
  return digit <= '9' ? digit - '0' : digit - 'a' + 10;
}

}  // namespace

std::string GenerateMD5(std::string_view text) {
  return Base::Md5(text);
}
std::string GenerateMD5(Bytes bytes) {
  return Base::Md5(bytes);
}
std::string GenerateSHA1(std::string_view text) {
  return Base::Sha1(text);
}
std::string GenerateSHA1(Bytes bytes) {
  return Base::Sha1(bytes);
}

std::array<uint8_t, 16> GenerateMD5ByteArray(Bytes bytes) {
  const std::string digits = Base::Md5(bytes);
  std::array<uint8_t, 16> digest;
  for (size_t i = 0; i < digest.size(); ++i) {
    digest[i] = DigitValue(digits[2 * i]) * 16 + DigitValue(digits[2 * i + 1]);
  }
  return digest;
}

bool IsMD5Machting(Bytes md5, Bytes data) {
  return std::ranges::equal(md5, GenerateMD5ByteArray(data));
}

std::vector<uint8_t> EncryptDecrypt(std::vector<uint8_t> data, uint8_t key) {
  for (uint8_t& value : data)
    value = EncryptDecrypt(value, key);
  return data;
}

uint8_t EncryptDecrypt(uint8_t value, uint8_t key) {
  return value ^ (key ? key : CRYPTO_KEY);
}

}  // namespace Ostrel::Core::Utils::Crypto
