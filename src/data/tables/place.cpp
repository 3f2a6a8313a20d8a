#include "data/tables/place.h"

#include <cstring>

namespace Brannick::Tables {
namespace {

// The number of bytes stands before the first of them.
constexpr std::size_t LengthSize = 8;

struct Zeros {
  std::uint64_t Length = 1024;
  std::uint8_t Bytes[1024] = {};
};
static_assert(offsetof(Zeros, Bytes) == LengthSize);

constexpr Zeros zeros;

}  // namespace

Place::Place() : _here(std::shared_ptr<void>(), zeros.Bytes) {}

Place::Place(std::span<const std::uint8_t> bytes) {
  // An array of bytes from new is aligned for any number.
  const std::shared_ptr<std::uint8_t[]> storage(new std::uint8_t[LengthSize + bytes.size()]);
  const std::uint64_t length = bytes.size();
  std::memcpy(storage.get(), &length, LengthSize);
  if (!bytes.empty()) std::memcpy(storage.get() + LengthSize, bytes.data(), bytes.size());
  _here = {storage, storage.get() + LengthSize};
}

std::span<const std::uint8_t> Place::Buffer() const {
  const std::uint8_t* start = Data() - _position;
  std::uint64_t length;
  std::memcpy(&length, start - LengthSize, LengthSize);
  return {start, static_cast<std::size_t>(length)};
}

}  // namespace Brannick::Tables
