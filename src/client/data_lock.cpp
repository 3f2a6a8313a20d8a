#include "client/data_lock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>

namespace Client {
namespace {

int OpenLock(const std::filesystem::path& folder) {
  std::error_code error;
  std::filesystem::create_directories(folder, error);
  return open((folder / "lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0644);
}

}  // namespace

// Where nothing can be written, nothing can be spoilt either.
DataLock::DataLock(const std::filesystem::path& folder)
    : _file(OpenLock(folder)),
      _isTaken(_file >= 0 && flock(_file, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) {}

DataLock::~DataLock() {
  if (_file >= 0) close(_file);
}

}  // namespace Client
