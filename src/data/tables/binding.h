#pragma once

#include <cstdint>
#include <span>
#include <stdexcept>
#include <string_view>
#include <utility>

#include "data/tables/row.h"

namespace Brannick::Tables {

// Received data is not what it should be.
class DataParsingException : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

// The root table of a buffer of its own. Raises a DataParsingException unless the bytes hold a
// whole table of that type. A table without any field may come as a root offset of 0 alone.
Row BindRoot(std::span<const std::uint8_t> bytes, std::string_view typeName,
             bool (*isSound)(const Buffer&));

template <class Table>
Table Bind(std::span<const std::uint8_t> bytes) {
  const Row root = BindRoot(bytes, Table::TypeName, &Table::IsSound);
  return Table(root.ByteBuffer(), root.Position());
}

}  // namespace Brannick::Tables
