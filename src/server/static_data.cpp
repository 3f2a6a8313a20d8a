/*
 * Loads the files of a folder and keeps each as raw bytes, and those named after a table also as a
 * typed table. Bind also rebuilds the index of texts when the table of strings changes. The hashes
 * cover all files, so they are computed again after loading and after each replacement.
 */
#include "server/static_data.h"

#include "base/read_file.h"
#include "data/tables/binding.h"
#include "data/tables/building.h"

namespace Brannick::Server {

StaticData::StaticData(const std::filesystem::path& folder) {
  for (const auto& file : std::filesystem::directory_iterator(folder)) {
    const auto name = file.path().filename().string();
    Bind(name, _files[name] = Base::ReadBytes(file.path()));
  }
  ComputeHashes();
}

void StaticData::Replace(const std::string& name, Bytes bytes) {
  // Binding comes first, because `bytes` can't be relied on after the move. The move hands over
  // the vector's buffer, so the bound bytes keep their place in memory.
  Bind(name, bytes);
  _files[name] = std::move(bytes);
  ComputeHashes();
}

const Bytes* StaticData::FindFile(const std::string& name) const {
  const auto found = _files.find(name);
  return found == _files.end() ? nullptr : &found->second;
}

void StaticData::Bind(const std::string& name, const Bytes& bytes) {
  Tables::WithTable<Tables::RootTables>(
      name, [&]<class Table>() { std::get<Table>(_tables) = Tables::Bind<Table>(bytes); });
  if (name != Tables::StaticClientStrings::TypeName) return;
  _texts.clear();
  // If a tag occurs twice, the first row counts.
  for (const auto& text : Get<Tables::StaticClientStrings>().Collection())
    _texts.try_emplace(text.Key().value_or(""), text);
}

std::optional<Tables::StaticClientStringEntity> StaticData::FindText(const std::string& tag) const {
  const auto found = _texts.find(tag);
  return found == _texts.end() ? std::nullopt : std::optional(found->second);
}

void StaticData::ComputeHashes() {
  std::vector<Tables::TableFile> files;
  // The map is sorted by name, so the order of the files doesn't depend on how the folder lists
  // them.
  for (const auto& [name, bytes] : _files)
    files.push_back({name, bytes});
  _crc = Tables::BuildStaticDataCrc(files);
  _globalCrc = Tables::BuildStaticDataGlobalCrc(files);
}

}  // namespace Brannick::Server
