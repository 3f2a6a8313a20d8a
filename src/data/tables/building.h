#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "data/tables/static/records.h"
#include "data/tables/static/versions.h"

// Functions that build tables in code instead of reading them from received bytes.
namespace Brannick::Tables {

ItemPair BuildItemPair(std::uint16_t itemId, std::uint32_t amount);

struct TableFile {
  std::string_view Name;
  std::span<const std::uint8_t> Bytes;
};

// Combines the digests of all table files into one, to compare two sets of files.
std::string GlobalCrc(std::vector<std::string> fileDigests);

StaticDataCrc BuildStaticDataCrc(std::span<const TableFile> files);
StaticDataGlobalCrc BuildStaticDataGlobalCrc(std::span<const TableFile> files);

}  // namespace Brannick::Tables
