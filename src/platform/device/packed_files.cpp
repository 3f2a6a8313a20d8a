#include "platform/device/packed_files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <limits>

namespace Platform {
namespace {

namespace fs = std::filesystem;

class OpenFile {
 public:
  explicit OpenFile(const fs::path& path) : Number(open(path.c_str(), O_RDONLY | O_CLOEXEC)) {}
  OpenFile(const OpenFile&) = delete;
  OpenFile& operator=(const OpenFile&) = delete;
  ~OpenFile() {
    if (Number >= 0) close(Number);
  }

  const int Number;
};

// A screen has a hundred files, so each is looked up only once.
template <class Bytes>
Bytes ReadFile(const std::optional<fs::path>& path, std::string_view name,
               size_t most = std::numeric_limits<size_t>::max()) {
  const auto fail = [&](int error) {
    throw fs::filesystem_error("Can't read the packed file", fs::path(name),
                               std::error_code(error, std::generic_category()));
  };
  if (!path) fail(ENOENT);
  const OpenFile file(*path);
  struct stat status;
  if (file.Number < 0 || fstat(file.Number, &status) != 0) fail(errno);
  if (!S_ISREG(status.st_mode)) fail(EISDIR);
  Bytes bytes;
  bytes.resize(std::min(static_cast<size_t>(status.st_size), most));
  for (size_t done = 0; done < bytes.size();) {
    const ssize_t count = read(file.Number, bytes.data() + done, bytes.size() - done);
    if (count < 0 && errno == EINTR) continue;
    if (count <= 0) fail(count < 0 ? errno : EIO);
    done += static_cast<size_t>(count);
  }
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

std::vector<uint8_t> PackedFiles::ReadBeginning(std::string_view name, size_t most) const {
  return ReadFile<std::vector<uint8_t>>(Find(name), name, most);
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
