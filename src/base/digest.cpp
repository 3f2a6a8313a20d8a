#include "base/digest.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/hmac.h>

#include <stdexcept>

namespace Base {

namespace {

using Bytes = std::span<const std::uint8_t>;

template <std::size_t length>
std::array<std::uint8_t, length> Digest(Bytes bytes, const EVP_MD* kind) {
  std::array<std::uint8_t, length> digest;
  if (EVP_Digest(bytes.data(), bytes.size(), digest.data(), nullptr, kind, nullptr) != 1) {
    throw std::runtime_error("The digest is not available");
  }
  return digest;
}

std::string Hexadecimal(Bytes bytes) {
  std::string text;
  text.reserve(2 * bytes.size());
  for (const std::uint8_t byte : bytes) {
    text += "0123456789abcdef"[byte >> 4];
    text += "0123456789abcdef"[byte & 15];
  }
  return text;
}

Bytes BytesOf(std::string_view text) {
  return {reinterpret_cast<const std::uint8_t*>(text.data()), text.size()};
}

}  // namespace

std::array<std::uint8_t, 16> Md5Bytes(Bytes bytes) {
  return Digest<16>(bytes, EVP_md5());
}

std::string Md5(Bytes bytes) {
  return Hexadecimal(Md5Bytes(bytes));
}
std::string Md5(std::string_view text) {
  return Md5(BytesOf(text));
}

std::string Sha1(Bytes bytes) {
  return Hexadecimal(Digest<20>(bytes, EVP_sha1()));
}
std::string Sha1(std::string_view text) {
  return Sha1(BytesOf(text));
}

std::string Sign(std::string_view key, std::string_view text) {
  std::array<std::uint8_t, 32> signature{};
  const Bytes bytes = BytesOf(text);
  if (!HMAC(EVP_sha256(), key.data(), static_cast<int>(key.size()), bytes.data(), bytes.size(),
            signature.data(), nullptr)) {
    throw std::runtime_error("Signatures are not available");
  }
  return Hexadecimal(signature);
}

// Compares in constant time, which doesn't reveal how much of a wrong signature is right.
bool IsSigned(std::string_view key, std::string_view text, std::string_view signature) {
  const std::string right = Sign(key, text);
  return right.size() == signature.size() &&
         CRYPTO_memcmp(right.data(), signature.data(), right.size()) == 0;
}

}  // namespace Base
