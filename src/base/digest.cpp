#include "base/digest.h"

#include <openssl/evp.h>

#include <stdexcept>

namespace Base {

namespace {

std::string Digest(const void* bytes, std::size_t size, const EVP_MD* kind) {
  unsigned char digest[EVP_MAX_MD_SIZE];
  unsigned length = 0;
  if (EVP_Digest(bytes, size, digest, &length, kind, nullptr) != 1) {
    throw std::runtime_error("The digest is not available");
  }
  std::string text;
  text.reserve(2 * length);
  for (const unsigned char byte : std::span(digest, length)) {
    text += "0123456789abcdef"[byte >> 4];
    text += "0123456789abcdef"[byte & 15];
  }
  return text;
}

}  // namespace

std::string Md5(std::span<const std::uint8_t> bytes) {
  return Digest(bytes.data(), bytes.size(), EVP_md5());
}
std::string Md5(std::string_view text) {
  return Digest(text.data(), text.size(), EVP_md5());
}

std::string Sha1(std::span<const std::uint8_t> bytes) {
  return Digest(bytes.data(), bytes.size(), EVP_sha1());
}
std::string Sha1(std::string_view text) {
  return Digest(text.data(), text.size(), EVP_sha1());
}

}  // namespace Base
