#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "data/tables/binding.h"

// Returns a table of the sample game in content/, as a game server would send it.
const std::vector<std::uint8_t>& SampleBytes(std::string_view tableName);

template <class Table>
const Table& Sample() {
  static const Table table = Brannick::Tables::Bind<Table>(SampleBytes(Table::TypeName));
  return table;
}
