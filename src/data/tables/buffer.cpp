#include "data/tables/buffer.h"

#include <cstring>

namespace Brannick::Tables {
namespace {

struct Zeros {
  std::uint64_t Length = 1024;
  std::uint8_t Bytes[1024] = {};
};

constexpr Zeros zeros;

}  // namespace

Buffer::Buffer()
    : _storage(std::shared_ptr<void>(), reinterpret_cast<const std::uint8_t*>(&zeros)) {
  static_assert(offsetof(Zeros, Bytes) == LengthSize);
}

Buffer::Buffer(std::span<const std::uint8_t> bytes) {
  // An array of bytes from new is aligned for any number.
  auto storage = std::make_unique_for_overwrite<std::uint8_t[]>(LengthSize + bytes.size());
  const std::uint64_t length = bytes.size();
  std::memcpy(storage.get(), &length, LengthSize);
  if (!bytes.empty()) std::memcpy(storage.get() + LengthSize, bytes.data(), bytes.size());
  _storage = std::move(storage);
}

std::span<const std::uint8_t> Buffer::Bytes() const {
  std::uint64_t length;
  std::memcpy(&length, _storage.get(), LengthSize);
  return {At(0), static_cast<std::size_t>(length)};
}

}  // namespace Brannick::Tables
