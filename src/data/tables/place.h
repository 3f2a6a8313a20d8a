#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <string_view>

namespace Brannick::Tables {

// A position in the bytes of one table file or answer, with a share in them. The bytes were copied
// once, are aligned, never change, and live as long as the last place in them.
class Place {
 public:
  // The start of a block of zeros, which reads as a table without any field.
  Place();

  Place After(std::uint32_t distance) const { return {*this, distance}; }

  const std::uint8_t* Data() const { return _here.get(); }
  // All the bytes, from the first one on.
  std::span<const std::uint8_t> Buffer() const;

 private:
  // Nobody else gets at bytes that weren't checked.
  friend Place BindRoot(std::span<const std::uint8_t> bytes, std::string_view typeName,
                        bool (*isSound)(std::span<const std::uint8_t>));

  // The start of a copy of the bytes.
  explicit Place(std::span<const std::uint8_t> bytes);
  Place(const Place& from, std::uint32_t distance)
      : _here(from._here, from.Data() + distance), _position(from._position + distance) {}

  std::shared_ptr<const std::uint8_t> _here;
  std::uint32_t _position = 0;
};

}  // namespace Brannick::Tables
