#include "data/tables/binding.h"

#include <string>

#include "data/tables/row.h"

namespace Brannick::Tables {
namespace {

// Offsets in a buffer are read as signed 32-bit numbers, which limits the buffer's length.
constexpr std::size_t kLongestBuffer = 0x7FFFFFFE;

}  // namespace

Place BindRoot(std::span<const std::uint8_t> bytes, std::string_view typeName,
               bool (*isValid)(std::span<const std::uint8_t>)) {
  const auto fail = [&] {
    return DataParsingException("Error while trying to update field data. Data type name: '" +
                                std::string(typeName) + "'");
  };
  if (bytes.size() < sizeof(std::uint32_t) || bytes.size() > kLongestBuffer) throw fail();
  const auto root = Load<std::uint32_t>(bytes.data());
  if (root == 0) return {};
  const Place start(bytes);
  if (!isValid(start.Buffer())) throw fail();
  return start.After(root);
}

}  // namespace Brannick::Tables
