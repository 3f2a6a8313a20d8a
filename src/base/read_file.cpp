/*
 * Reads a regular file into a byte vector or a string through one shared template. It opens the
 * file, sizes the buffer from the open descriptor and reads until the buffer is full. A failed
 * step throws with the path and the system's error code, and the descriptor is closed on every way
 * out.
 */
#include "base/read_file.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <system_error>

namespace Base {
namespace {

class OpenFile {
 public:
  explicit OpenFile(const std::filesystem::path& path)
      : Number(open(path.c_str(), O_RDONLY | O_CLOEXEC)) {}
  OpenFile(const OpenFile&) = delete;
  OpenFile& operator=(const OpenFile&) = delete;
  ~OpenFile() {
    if (Number >= 0) close(Number);
  }

  const int Number;
};

// Gets the size from the open file, since another file may replace the one at this path meanwhile.
template <class Content>
Content Read(const std::filesystem::path& path, std::size_t most) {
  const auto fail = [&](int error) {
    throw std::filesystem::filesystem_error("Can't read", path,
                                            std::error_code(error, std::generic_category()));
  };
  const OpenFile file(path);
  struct stat status;
  // If open fails, fstat is skipped, so errno still holds the reason from open.
  if (file.Number < 0 || fstat(file.Number, &status) != 0) fail(errno);
  if (!S_ISREG(status.st_mode)) fail(EISDIR);
  Content content;
  content.resize(std::min(static_cast<std::size_t>(status.st_size), most));
  for (std::size_t done = 0; done < content.size();) {
    const ssize_t count = read(file.Number, content.data() + done, content.size() - done);
    if (count < 0 && errno == EINTR) continue;
    // A count of 0 means that the file became shorter after fstat. Without this check the loop
    // would never end.
    if (count <= 0) fail(count < 0 ? errno : EIO);
    done += static_cast<std::size_t>(count);
  }
  return content;
}

}  // namespace

std::vector<std::uint8_t> ReadBytes(const std::filesystem::path& path, std::size_t most) {
  return Read<std::vector<std::uint8_t>>(path, most);
}

std::string ReadText(const std::filesystem::path& path, std::size_t most) {
  return Read<std::string>(path, most);
}

}  // namespace Base
