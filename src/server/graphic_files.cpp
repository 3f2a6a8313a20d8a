/*
 * Chooses one file per picture for a wanted quality and loads contents on first request.
 * `FindFile` fills its cache although it is const, so calls must not overlap.
 */
#include "server/graphic_files.h"

#include "base/digest.h"
#include "base/read_file.h"

namespace Brannick::Server {

using Tables::Schema::FilesWithQualityT;
using Tables::Schema::FileWithQualityT;

GraphicFiles::GraphicFiles(const std::filesystem::path& folder, FilesWithQualityT all)
    : _all(std::move(all)) {
  std::string names;
  for (const auto& file : _all.Collection) {
    _files[file->Name].Path = folder / file->Name;
    names += file->Name;
  }
  // Twelve hexadecimal digits are 48 bits, which fit into the signed result. Only names count, not
  // contents.
  _version = std::stoll(Base::Sha1(names).substr(0, 12), nullptr, 16);
}

FilesWithQualityT GraphicFiles::ListFor(std::uint16_t quality) const {
  std::map<std::uint64_t, const FileWithQualityT*> chosen;
  for (const auto& file : _all.Collection) {
    const auto& best = chosen.try_emplace(file->Id, file.get()).first->second;
    // Above the wanted quality, lower is better; otherwise higher is. For quality 2 and files of
    // 3, 1, 2 and 4, the choice goes from 3 to 1 to 2 and stays there.
    const bool isBetter =
        best->Quality > quality ? file->Quality < best->Quality : file->Quality > best->Quality;
    if (isBetter && (file->Quality <= quality || best->Quality > quality)) {
      chosen[file->Id] = file.get();
    }
  }
  FilesWithQualityT list;
  for (const auto& [id, file] : chosen)
    list.Collection.push_back(std::make_unique<FileWithQualityT>(*file));
  return list;
}

const Bytes* GraphicFiles::FindFile(const std::string& name) const {
  const auto found = _files.find(name);
  if (found == _files.end()) return nullptr;
  File& file = found->second;
  if (file.Content.empty()) file.Content = Base::ReadBytes(file.Path);
  // Stays valid as long as this object, because entries are never removed.
  return &file.Content;
}

}  // namespace Brannick::Server
