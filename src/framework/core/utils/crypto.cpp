#include "framework/core/utils/crypto.h"

#include <algorithm>

#include "base/digest.h"

namespace Ostrel::Core::Utils::Crypto {
namespace {

constexpr uint8_t CRYPTO_KEY = BRANNICK_CRYPTO_KEY;
static_assert(CRYPTO_KEY != 0);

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
  return Base::Md5Bytes(bytes);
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
