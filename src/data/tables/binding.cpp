#include "data/tables/binding.h"

#include <string>

namespace Brannick::Tables {
namespace {

// Offsets are read as signed numbers.
constexpr std::size_t LongestBuffer = 0x7FFFFFFE;

}  // namespace

Row BindRoot(std::span<const std::uint8_t> bytes, std::string_view typeName,
             bool (*isSound)(const Buffer&)) {
  const auto fail = [&] {
    return DataParsingException("Error while trying to update field data. Data type name: '" +
                                std::string(typeName) + "'");
  };
  if (bytes.size() < sizeof(std::uint32_t) || bytes.size() > LongestBuffer) throw fail();
  const auto root = Load<std::uint32_t>(bytes.data());
  if (root == 0) return {};
  Buffer buffer(bytes);
  if (!isSound(buffer)) throw fail();
  return {std::move(buffer), root};
}

}  // namespace Brannick::Tables
