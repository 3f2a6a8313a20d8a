#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/files.h"

namespace Ostrel::Vantic {

using Base::Safety;

// The files that the client keeps on the device, below one folder. They are named by their paths in
// it, with "/" between the parts; an absolute path serves as well when it lies inside. What leads
// out of the folder is no file: it is never found, and writing it throws. An empty path names none:
// nothing is written, and nothing read.
//
// A file is replaced as a whole or not at all, whatever happens meanwhile. A storage is made on the
// main thread and used by any, and several storages of one folder may work side by side.
class FileStorage {
 public:
  explicit FileStorage(const std::filesystem::path& rootDirectory);

  // Empty for what lies outside.
  std::string GetAbsolutePath(std::string_view localPath) const;
  bool FileExists(std::string_view localPath) const;
  // The absolute paths, none when there is no such folder.
  std::vector<std::string> GetAllFilesInDirectory(std::string_view localFolderPath,
                                                  bool isRecursive) const;

  // Both make the folders that are missing, and throw std::filesystem::filesystem_error when the
  // file can't be written.
  void SaveFile(std::string_view localPath, std::span<const uint8_t> bytes,
                Safety safety = Safety::EndOfProcess);
  void SaveFile(std::string_view localPath, std::string_view text,
                Safety safety = Safety::EndOfProcess);

  // Throws std::filesystem::filesystem_error when the file is missing or can't be read.
  std::vector<uint8_t> LoadFile(std::string_view localPath) const;
  // Nothing, and a warning in the log, when the file is missing or can't be read.
  std::optional<std::string> LoadText(std::string_view localPath) const;

  // False when there is none.
  bool RemoveFile(std::string_view localPath);
  // With everything in it, or only when it is empty: then a full one throws.
  bool RemoveDirectory(std::string_view localPath, bool isRecursive);
  // False, and nothing has changed, when it can't be done.
  bool MoveFile(std::string_view source, std::string_view destination, bool overwrite);

 private:
  struct Folder;

  // Empty for what lies outside, which the second one refuses.
  std::filesystem::path Find(std::string_view localPath) const;
  std::filesystem::path Get(std::string_view localPath) const;

  const std::filesystem::path _rootDirectory;
  const std::shared_ptr<Folder> _folder;  // shared by all storages of the same root
};

using IFileStorage = FileStorage;

}  // namespace Ostrel::Vantic
