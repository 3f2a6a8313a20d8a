#include "data/tables/place.h"

#include <cstring>

namespace Brannick::Tables {
namespace {

// The length of the buffer is stored in front of it.
constexpr std::size_t kLengthSize = 8;

struct Zeros {
  std::uint64_t Length = 1024;
  std::uint8_t Bytes[1024] = {};
};
static_assert(offsetof(Zeros, Bytes) == kLengthSize);

constexpr Zeros kZeros;

}  // namespace

Place::Place() : _here(std::shared_ptr<void>(), kZeros.Bytes) {}

Place::Place(std::span<const std::uint8_t> bytes) {
  // `new` aligns an array of bytes so that it can hold any type of number.
  const std::shared_ptr<std::uint8_t[]> storage(new std::uint8_t[kLengthSize + bytes.size()]);
  const std::uint64_t length = bytes.size();
  std::memcpy(storage.get(), &length, kLengthSize);
  if (!bytes.empty()) std::memcpy(storage.get() + kLengthSize, bytes.data(), bytes.size());
  _here = {storage, storage.get() + kLengthSize};
}

std::span<const std::uint8_t> Place::Buffer() const {
  const std::uint8_t* start = Data() - _position;
  std::uint64_t length;
  std::memcpy(&length, start - kLengthSize, kLengthSize);
  return {start, static_cast<std::size_t>(length)};
}

}  // namespace Brannick::Tables
