#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>

namespace Brannick::Tables {

// The bytes of one table file or answer, copied once, aligned and never changed. Everything read
// out of them shares them, so that they live as long as the last reader. A buffer made without
// bytes is one block of zeros that all such buffers share: every table in it is empty.
class Buffer {
 public:
  Buffer();
  explicit Buffer(std::span<const std::uint8_t> bytes);

  std::span<const std::uint8_t> Bytes() const;
  const std::uint8_t* At(std::uint32_t position) const {
    return _storage.get() + LengthSize + position;
  }

 private:
  static constexpr std::size_t LengthSize = 8;

  // The number of bytes, then the bytes: a buffer is read without a detour through its length.
  std::shared_ptr<const std::uint8_t[]> _storage;
};

}  // namespace Brannick::Tables
