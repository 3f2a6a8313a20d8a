#include "framework/core/log/log_file_handle.h"

#include <fcntl.h>
#include <pthread.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <chrono>
#include <cstring>
#include <filesystem>
#include <system_error>

#include "base/read_file.h"
#include "base/text.h"
#include "platform/device/log.h"

namespace Ostrel::Core {
namespace {

// Lines come in bursts. The writer pauses after each batch, so that it isn't woken for every line.
constexpr auto kGatherTime = std::chrono::milliseconds(2);
constexpr size_t kLargestKeptBatch = 1 << 10;

bool IsAscii(std::string_view text) {
  uint8_t bits = 0;
  for (const char each : text)
    bits |= each;
  return bits < 0x80;
}

}  // namespace

LogFileHandle::LogFileHandle(std::string path) : _filePath(std::move(path)) {
  _writer = std::thread([this] { RunWriter(); });
  // Thread names can't be longer than 15 characters.
  pthread_setname_np(_writer.native_handle(), "LogFileHandle");
}

LogFileHandle::~LogFileHandle() {
  Shutdown();
}

void LogFileHandle::AddLog(std::string_view message) {
  {
    const std::lock_guard lock(_queueLock);
    if (_isShuttingDown) return;
    _queue.append(message).push_back('\n');
  }
  _newLines.notify_one();
}

void LogFileHandle::Shutdown() {
  {
    const std::lock_guard lock(_queueLock);
    _isShuttingDown = true;
  }
  _newLines.notify_one();
  _shutdown.notify_one();
  const std::lock_guard lock(_joinLock);
  if (_writer.joinable()) _writer.join();
}

std::optional<std::string> LogFileHandle::GetContent() {
  WriteOutQueue();
  const std::lock_guard lock(_fileLock);
  return ReadLogFile(_filePath);
}

void LogFileHandle::RunWriter() {
  std::unique_lock lock(_queueLock);
  while (!_isShuttingDown) {
    _newLines.wait(lock, [this] { return _isShuttingDown || !_queue.empty(); });
    lock.unlock();
    WriteOutQueue();
    lock.lock();
    _shutdown.wait_for(lock, kGatherTime, [this] { return _isShuttingDown; });
  }
  lock.unlock();
  WriteOutQueue();
  const std::lock_guard fileLock(_fileLock);
  CloseFile();
}

void LogFileHandle::WriteOutQueue() {
  int error;
  {
    const std::lock_guard fileLock(_fileLock);
    {
      const std::lock_guard lock(_queueLock);
      _batch.swap(_queue);
    }
    error = WriteBatch();
    _batch.clear();
    if (_batch.capacity() > kLargestKeptBatch) _batch.shrink_to_fit();
  }
  // The warning is logged without holding a lock, because a log listener may want to read this
  // file.
  if (error != 0 && !_isFailureReported.exchange(true)) {
    Platform::Log::Warning("Cannot write the log file " + _filePath + ": " + std::strerror(error));
  }
}

// Returns the system's error number, or 0 on success.
int LogFileHandle::WriteBatch() {
  if (_batch.empty()) return 0;
  // A deleted file is created again, because lines written to the old one would be lost silently.
  const int removed = IsFileRemoved() ? ENOENT : 0;
  if (removed) CloseFile();
  if (const int error = OpenFile()) return error;

  if (!IsAscii(_batch)) _batch = Base::ReplaceInvalidUtf8(_batch, "|");
  const std::string_view text = _batch;
  size_t written = 0;
  while (written < text.size()) {
    const ssize_t count = write(_file, text.data() + written, text.size() - written);
    if (count >= 0) {
      written += count;
    } else if (errno != EINTR) {
      const int error = errno;
      RemoveCutLine(text.substr(0, written));
      return error;
    }
  }
  return removed;
}

bool LogFileHandle::IsFileRemoved() const {
  struct stat state;
  return _file != kClosed && fstat(_file, &state) == 0 && state.st_nlink == 0;
}

int LogFileHandle::OpenFile() {
  if (_file != kClosed) return 0;
  std::error_code ignored;
  std::filesystem::create_directories(std::filesystem::path(_filePath).parent_path(), ignored);
  _file = open(_filePath.c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0600);
  return _file == kClosed ? errno : 0;
}

void LogFileHandle::CloseFile() {
  if (_file != kClosed) close(_file);
  _file = kClosed;
}

// Removes the incomplete line that a full disk may have left at the end of the file.
void LogFileHandle::RemoveCutLine(std::string_view written) {
  const size_t cut = written.size() - (written.rfind('\n') + 1);
  if (cut == 0) return;
  const off_t end = lseek(_file, 0, SEEK_END);
  if (ftruncate(_file, end - static_cast<off_t>(cut)) != 0) CloseFile();
}

std::optional<std::string> ReadLogFile(const std::string& path) {
  try {
    return Base::ReadText(path);
  } catch (const std::filesystem::filesystem_error&) {
    return std::nullopt;
  }
}

}  // namespace Ostrel::Core
