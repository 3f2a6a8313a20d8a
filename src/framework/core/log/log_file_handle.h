#pragma once

#include <atomic>
#include <condition_variable>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <thread>

namespace Ostrel::Core {

// An open log file. Any thread can log. Its lines wait in memory until the file's own thread writes
// them, so that logging never waits for the disk.
class LogFileHandle {
 public:
  explicit LogFileHandle(std::string path);
  LogFileHandle(const LogFileHandle&) = delete;
  LogFileHandle& operator=(const LogFileHandle&) = delete;
  ~LogFileHandle();

  void AddLog(std::string_view message);
  // Writes the waiting lines, closes the file and ends its thread. Later lines are dropped.
  void Shutdown();
  // Returns everything logged so far, or nullopt if the file can't be read.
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

// Returns nullopt if the file can't be read.
std::optional<std::string> ReadLogFile(const std::string& path);

}  // namespace Ostrel::Core
