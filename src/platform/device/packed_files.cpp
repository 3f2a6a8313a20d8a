#include "platform/device/packed_files.h"

#include <algorithm>
#include <system_error>

#include "base/read_file.h"

namespace Platform {
namespace {

namespace fs = std::filesystem;

// Returns the path, or throws if the name can't belong to a packed file. Doesn't check whether the
// file exists, since that takes time, and reading a missing file fails anyway.
const fs::path& Found(const std::optional<fs::path>& path, std::string_view name) {
  if (path) return *path;
  throw fs::filesystem_error("Invalid name of a packed file", fs::path(name),
                             std::make_error_code(std::errc::no_such_file_or_directory));
}

}  // namespace

std::optional<fs::path> PackedFiles::Find(std::string_view name) const {
  if (name.find('\0') != name.npos) return {};  // the system would ignore everything after it
  const fs::path relative = fs::path(name).lexically_normal();
  if (relative.empty() || relative.is_absolute() || *relative.begin() == "..") return {};
  return _folder / relative;
}

std::optional<fs::file_time_type> PackedFiles::WrittenAt(std::string_view name) const {
  const auto path = Find(name);
  std::error_code error;
  if (!path || !fs::is_regular_file(*path, error)) return {};
  const fs::file_time_type time = fs::last_write_time(*path, error);
  return error ? std::optional<fs::file_time_type>() : time;
}

std::vector<uint8_t> PackedFiles::Read(std::string_view name) const {
  return Base::ReadBytes(Found(Find(name), name));
}

std::vector<uint8_t> PackedFiles::ReadBeginning(std::string_view name, size_t most) const {
  return Base::ReadBytes(Found(Find(name), name), most);
}

std::string PackedFiles::ReadText(std::string_view name) const {
  return Base::ReadText(Found(Find(name), name));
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
