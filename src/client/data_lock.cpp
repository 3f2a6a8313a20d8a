#include "client/data_lock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <thread>

namespace Client {
namespace {

int OpenLock(const std::filesystem::path& folder) {
  std::error_code error;
  std::filesystem::create_directories(folder, error);
  return open((folder / "lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0644);
}

bool IsHeldByAnother(int file) {
  return file >= 0 && flock(file, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK;
}

}  // namespace

// If the lock file can't be opened, assumes that no other client uses the folder, since others
// couldn't write there either.
DataLock::DataLock(const std::filesystem::path& folder, std::chrono::milliseconds patience)
    : _file(OpenLock(folder)), _isTaken(IsHeldByAnother(_file)) {
  constexpr std::chrono::milliseconds step(20);
  for (; _isTaken && patience.count() > 0; patience -= step) {
    std::this_thread::sleep_for(step);
    _isTaken = IsHeldByAnother(_file);
  }
}

DataLock::~DataLock() {
  if (_file >= 0) close(_file);
}

}  // namespace Client
