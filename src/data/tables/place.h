#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <string_view>

namespace Brannick::Tables {

// A position in the bytes of one table file or answer. The bytes are an aligned copy, which never
// changes. It exists until the last Place in it is destroyed.
class Place {
 public:
  // Points at a block of zeros, which reads as a table without any fields.
  Place();

  Place After(std::uint32_t distance) const { return {*this, distance}; }

  const std::uint8_t* Data() const { return _here.get(); }
  // The whole buffer.
  std::span<const std::uint8_t> Buffer() const;

 private:
  // Only BindRoot may create a Place for new bytes, since it checks them.
  friend Place BindRoot(std::span<const std::uint8_t> bytes, std::string_view typeName,
                        bool (*isValid)(std::span<const std::uint8_t>));

  // Copies the bytes and points at the start of the copy.
  explicit Place(std::span<const std::uint8_t> bytes);
  Place(const Place& from, std::uint32_t distance)
      : _here(from._here, from.Data() + distance), _position(from._position + distance) {}

  std::shared_ptr<const std::uint8_t> _here;
  std::uint32_t _position = 0;
};

}  // namespace Brannick::Tables
