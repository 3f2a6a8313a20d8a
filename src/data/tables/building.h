#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "data/tables/static/records.h"
#include "data/tables/static/versions.h"

// The few tables that don't always come from a server.
namespace Brannick::Tables {

ItemPair BuildItemPair(std::uint16_t itemId, std::uint32_t amount);

struct TableFile {
  std::string_view Name;
  std::span<const std::uint8_t> Bytes;
};

// The digest by which two sets of table files are compared, from the digests of the files.
std::string GlobalCrc(std::vector<std::string> fileDigests);

StaticDataCrc BuildStaticDataCrc(std::span<const TableFile> files);
StaticDataGlobalCrc BuildStaticDataGlobalCrc(std::span<const TableFile> files);

}  // namespace Brannick::Tables
