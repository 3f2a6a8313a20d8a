#pragma once

#include <atomic>
#include <condition_variable>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <thread>

namespace Ostrel::Core {

// An open log file. Lines come in from any thread and wait in memory for the file's own thread, so
// that nobody who logs waits for the disk.
class LogFileHandle {
 public:
  explicit LogFileHandle(std::string path);
  LogFileHandle(const LogFileHandle&) = delete;
  LogFileHandle& operator=(const LogFileHandle&) = delete;
  ~LogFileHandle();

  void AddLog(std::string_view message);
  // Writes what waits, closes the file and ends its thread. Later lines are dropped.
  void Shutdown();
  // All that was logged so far; nothing when there is no file.
  std::optional<std::string> GetContent();

 private:
  void RunWriter();
  void WriteOutQueue();
  int WriteBatch();
  bool IsFileRemoved() const;
  int OpenFile();
  void CloseFile();
  void RemoveCutLine(std::string_view written);

  static constexpr int kClosed = -1;

  const std::string _filePath;

  std::mutex _queueLock;
  std::condition_variable _newLines;
  std::condition_variable _shutdown;
  std::string _queue;  // whole lines, each with its line feed
  bool _isShuttingDown = false;

  std::mutex _fileLock;
  std::string _batch;
  int _file = kClosed;
  std::atomic<bool> _isFailureReported = false;

  std::mutex _joinLock;
  std::thread _writer;
};

// Nothing when the file cannot be read.
std::optional<std::string> ReadLogFile(const std::string& path);

}  // namespace Ostrel::Core
