#include "tests/support/tables/sample_game.h"

#include <fstream>
#include <iterator>
#include <stdexcept>
#include <string>

#include "tests/support/paths.h"

std::vector<std::uint8_t> SampleBytes(std::string_view tableName) {
  const auto path = BuildFolder() / "content/static_data" / tableName;
  std::ifstream file(path, std::ios::binary | std::ios::ate);
  if (!file) throw std::runtime_error("the sample game has no " + path.string());
  std::vector<std::uint8_t> bytes(static_cast<std::size_t>(file.tellg()));
  file.seekg(0).read(reinterpret_cast<char*>(bytes.data()), std::ssize(bytes));
  return bytes;
}
