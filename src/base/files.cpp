#include "base/files.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <system_error>

namespace Base {

namespace fs = std::filesystem;

namespace {

[[noreturn]] void Fail(const char* what, const fs::path& path) {
  throw fs::filesystem_error(what, path, std::error_code(errno, std::generic_category()));
}

class File {
 public:
  File(const fs::path& path, int flags)
      : _path(path), _number(open(path.c_str(), flags | O_CLOEXEC, 0600)) {
    if (_number < 0) Fail("Can't open", path);
  }
  File(const File&) = delete;
  File& operator=(const File&) = delete;
  ~File() { close(_number); }

  void Write(std::span<const std::byte> bytes) {
    while (!bytes.empty()) {
      const ssize_t written = write(_number, bytes.data(), bytes.size());
      if (written < 0 && errno == EINTR) continue;
      if (written < 0) Fail("Can't write", _path);
      bytes = bytes.subspan(static_cast<std::size_t>(written));
    }
  }

  // fsync fails with EINVAL if the file system can't sync folders. That error is ignored.
  void Sync() {
    if (fsync(_number) != 0 && errno != EINVAL) Fail("Can't save", _path);
  }

 private:
  const fs::path& _path;
  const int _number;
};

void MakeFolderOf(const fs::path& path) {
  if (path.has_parent_path()) fs::create_directories(path.parent_path());
}

}  // namespace

void WriteNewFile(const fs::path& path, std::span<const std::byte> bytes, Safety safety) {
  MakeFolderOf(path);
  File file(path, O_WRONLY | O_CREAT | O_TRUNC);
  try {
    file.Write(bytes);
    if (safety == Safety::PowerCut) file.Sync();
  } catch (const fs::filesystem_error&) {
    std::error_code ignored;
    fs::remove(path, ignored);
    throw;
  }
}

// A renamed file survives a power cut only if its folder is synced, too.
void MoveIntoPlace(const fs::path& from, const fs::path& to, Safety safety) {
  try {
    MakeFolderOf(to);
    fs::rename(from, to);
  } catch (const fs::filesystem_error&) {
    std::error_code ignored;
    fs::remove(from, ignored);
    throw;
  }
  if (safety == Safety::PowerCut) {
    const fs::path folder = to.has_parent_path() ? to.parent_path() : fs::path(".");
    File(folder, O_RDONLY | O_DIRECTORY).Sync();
  }
}

void ReplaceFile(const fs::path& path, std::span<const std::byte> bytes, Safety safety) {
  fs::path unfinished = path;
  unfinished += ".new";
  WriteNewFile(unfinished, bytes, safety);
  MoveIntoPlace(unfinished, path, safety);
}

}  // namespace Base
