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

// The files that the client stores on the device, all in one folder. A file is identified by its
// path in that folder, with "/" as separator, or by its absolute path. Files outside the folder are
// never found, and writing them throws. If the path is empty, nothing is written or read.
//
// A file is replaced completely or not at all, whatever happens during the writing. A storage must
// be created on the main thread, but can be used on any thread. Several storages can use the same
// folder at the same time.
class FileStorage {
 public:
  explicit FileStorage(const std::filesystem::path& rootDirectory);

  // Returns an empty path for files outside the folder.
  std::string GetAbsolutePath(std::string_view localPath) const;
  bool FileExists(std::string_view localPath) const;
  // Returns absolute paths. The list is empty if there is no such folder.
  std::vector<std::string> GetAllFilesInDirectory(std::string_view localFolderPath,
                                                  bool isRecursive) const;

  // Both functions create missing folders, and throw std::filesystem::filesystem_error if the file
  // can't be written.
  void SaveFile(std::string_view localPath, std::span<const uint8_t> bytes,
                Safety safety = Safety::EndOfProcess);
  void SaveFile(std::string_view localPath, std::string_view text,
                Safety safety = Safety::EndOfProcess);

  // Throws std::filesystem::filesystem_error if the file is missing or can't be read.
  std::vector<uint8_t> LoadFile(std::string_view localPath) const;
  // Returns nullopt and logs a warning if the file is missing or can't be read.
  std::optional<std::string> LoadText(std::string_view localPath) const;

  // Returns false if there is no such file.
  bool RemoveFile(std::string_view localPath);
  // With `isRecursive`, removes the folder with its whole content. Otherwise, throws if it isn't
  // empty.
  bool RemoveDirectory(std::string_view localPath, bool isRecursive);
  // Returns false and moves nothing if the file can't be moved.
  bool MoveFile(std::string_view source, std::string_view destination, bool overwrite);

 private:
  struct Folder;

  // For files outside the folder, Find returns an empty path and Get throws.
  std::filesystem::path Find(std::string_view localPath) const;
  std::filesystem::path Get(std::string_view localPath) const;

  const std::filesystem::path _rootDirectory;
  const std::shared_ptr<Folder> _folder;  // shared by all storages of the same root
};

using IFileStorage = FileStorage;

}  // namespace Ostrel::Vantic
