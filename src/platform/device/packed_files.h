#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Platform {

// The read-only files that come with the application, named by paths relative to their folder, with
// "/" between the parts. A name that leads out of the folder counts as a missing file. Files may be
// read from any thread.
class PackedFiles {
 public:
  explicit PackedFiles(std::filesystem::path folder) : _folder(std::move(folder)) {}

  const std::filesystem::path& Folder() const { return _folder; }

  bool Has(std::string_view name) const { return WrittenAt(name).has_value(); }
  // Returns nullopt if there is no such file.
  std::optional<std::filesystem::file_time_type> WrittenAt(std::string_view name) const;
  // The Read functions throw std::filesystem::filesystem_error if a file is missing or can't be
  // read.
  std::vector<uint8_t> Read(std::string_view name) const;
  // Reads at most `most` bytes.
  std::vector<uint8_t> ReadBeginning(std::string_view name, size_t most) const;
  std::string ReadText(std::string_view name) const;
  // The names of all files in a folder and the folders below it, in the order of their names.
  std::vector<std::string> List(std::string_view folder = "") const;

 private:
  std::optional<std::filesystem::path> Find(std::string_view name) const;

  std::filesystem::path _folder;
};

}  // namespace Platform
