#include "platform/device/packed_files.h"

#include <algorithm>
#include <fstream>

namespace Platform {
namespace {

namespace fs = std::filesystem;

// Folders have no size.
template <class Bytes>
Bytes ReadFile(const std::optional<fs::path>& path, std::string_view name) {
  const auto fail = [&](std::errc error) {
    throw fs::filesystem_error("Can't read the packed file", fs::path(name),
                               std::make_error_code(error));
  };
  if (!path) fail(std::errc::no_such_file_or_directory);
  Bytes bytes;
  bytes.resize(fs::file_size(*path));
  std::ifstream file(*path, std::ios::binary);
  file.read(reinterpret_cast<char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
  if (!file) fail(std::errc::io_error);
  return bytes;
}

}  // namespace

std::optional<fs::path> PackedFiles::Find(std::string_view name) const {
  if (name.find('\0') != name.npos) return {};  // the system would take what stands before it
  const fs::path relative = fs::path(name).lexically_normal();
  if (relative.empty() || relative.is_absolute() || *relative.begin() == "..") return {};
  return _folder / relative;
}

bool PackedFiles::Has(std::string_view name) const {
  const auto path = Find(name);
  std::error_code error;
  return path && fs::is_regular_file(*path, error);
}

std::vector<uint8_t> PackedFiles::Read(std::string_view name) const {
  return ReadFile<std::vector<uint8_t>>(Find(name), name);
}

std::string PackedFiles::ReadText(std::string_view name) const {
  return ReadFile<std::string>(Find(name), name);
}

std::vector<std::string> PackedFiles::List(std::string_view folder) const {
  const auto path = folder.empty() ? _folder : Find(folder);
  std::vector<std::string> names;
  std::error_code error;
  if (!path || !fs::is_directory(*path, error)) return names;
  for (const auto& entry : fs::recursive_directory_iterator(*path)) {
    if (entry.is_regular_file()) {
      names.push_back(entry.path().lexically_relative(_folder).generic_string());
    }
  }
  std::ranges::sort(names);
  return names;
}

}  // namespace Platform
