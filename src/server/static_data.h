#pragma once

#include <cstdint>
#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "data/tables/catalogue.h"

namespace Brannick::Server {

using Bytes = std::vector<std::uint8_t>;

// The static tables of the game, both as the files that clients get and as objects.
class StaticData {
 public:
  explicit StaticData(const std::filesystem::path& folder);

  // Clients notice the change with the next answer that has the hash of all tables.
  void Replace(const std::string& name, Bytes bytes);

  const Bytes* FindFile(const std::string& name) const;
  const Tables::StaticDataCrc& Crc() const { return _crc; }
  const Tables::StaticDataGlobalCrc& GlobalCrc() const { return _globalCrc; }

  template <class Table>
  const Table& Get() const {
    return std::get<Table>(_tables);
  }
  // Uses an index, because nearly every answer needs texts.
  std::optional<Tables::StaticClientStringEntity> FindText(const std::string& tag) const;

 private:
  void Bind(const std::string& name, const Bytes& bytes);
  void ComputeHashes();

  std::map<std::string, Bytes> _files;
  Tables::RootTables _tables;
  std::unordered_map<std::string, Tables::StaticClientStringEntity> _texts;  // by their tags
  Tables::StaticDataCrc _crc;
  Tables::StaticDataGlobalCrc _globalCrc;
};

// Returns the first row for which `fits` returns true, or nothing.
template <class Table, class Fits>
auto FindRow(const Table& table, Fits&& fits)
    -> std::optional<typename decltype(table.Collection())::value_type> {
  for (const auto& row : table.Collection()) {
    if (fits(row)) return row;
  }
  return std::nullopt;
}

template <class Table>
auto FindById(const Table& table, std::uint64_t id) {
  return FindRow(table, [&](const auto& row) { return row.Id() == id; });
}

}  // namespace Brannick::Server
