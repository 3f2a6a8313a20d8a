#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "data/tables/binding.h"

namespace flatbuffers {
class Parser;
}

// Converts a table from readable text into the bytes that a server would send:
//
//   Written<Tables::PlayerHeroRef>("{Id: 7, HeroTpl: 3, TeamPositions: [0, 2]}")
//
// Enum values are written by name. Fields and values that the schemas don't know are errors.
std::vector<std::uint8_t> WrittenBytes(std::string_view typeName, const std::string& text);

template <class Table>
std::vector<std::uint8_t> WrittenBytes(const std::string& text) {
  return WrittenBytes(Table::TypeName, text);
}

template <class Table>
Table Written(const std::string& text) {
  return Brannick::Tables::Bind<Table>(WrittenBytes<Table>(text));
}

// The schema that holds a table, with that table as its root.
flatbuffers::Parser& SchemaOf(std::string_view typeName);
