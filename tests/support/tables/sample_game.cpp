#include "tests/support/tables/sample_game.h"

#include <fstream>
#include <iterator>
#include <map>
#include <stdexcept>
#include <string>

#include "tests/support/paths.h"

namespace {

std::vector<std::uint8_t> ReadTable(std::string_view name) {
  const auto path = BuildFolder() / "content/static_data" / name;
  std::ifstream file(path, std::ios::binary | std::ios::ate);
  if (!file) throw std::runtime_error("the sample game has no " + path.string());
  std::vector<std::uint8_t> bytes(static_cast<std::size_t>(file.tellg()));
  file.seekg(0).read(reinterpret_cast<char*>(bytes.data()), std::ssize(bytes));
  return bytes;
}

}  // namespace

// Keeps the tables, since each test begins with some of them, and the texts alone take half a
// megabyte.
const std::vector<std::uint8_t>& SampleBytes(std::string_view tableName) {
  static std::map<std::string, std::vector<std::uint8_t>, std::less<>> tables;
  auto table = tables.find(tableName);
  if (table == tables.end()) table = tables.emplace(tableName, ReadTable(tableName)).first;
  return table->second;
}
