#pragma once

#include <cstdint>
#include <span>
#include <stdexcept>
#include <string_view>

#include "data/tables/place.h"

namespace Brannick::Tables {

// Thrown if received data is broken.
class DataParsingException : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

// Copies the bytes and finds their root table. Raises a DataParsingException if they don't contain
// a complete table of this type. A table without any fields may consist of a root offset of 0
// alone.
Place BindRoot(std::span<const std::uint8_t> bytes, std::string_view typeName,
               bool (*isValid)(std::span<const std::uint8_t>));

template <class Table>
Table Bind(std::span<const std::uint8_t> bytes) {
  return Table(BindRoot(bytes, Table::TypeName, &Table::IsValid));
}

}  // namespace Brannick::Tables
