#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "framework/core/log/logger.h"
#include "framework/services/storage/file_storage.h"

namespace Ostrel::Vantic::Performance {

// The files that store performance measurements (markers) of one kind. Each new marker rewrites the
// current file. When that file has enough of them, the next one begins. Can be used from any
// thread.
class MarkersFile {
 public:
  MarkersFile(std::string directory, int64_t unixTimeSeconds,
              std::shared_ptr<FileStorage> fileStorage,
              std::shared_ptr<Core::IOstrelLogger> logger);

  // Adds markers, each of which is a JSON array. The header is the file's text before the markers.
  void Add(std::string header, std::vector<std::string> markers);
  // Writes the added markers. If that fails, the next save tries again.
  void Save();
  // Returns whether the caller must start a job that calls Save. If such a job is already waiting
  // to begin, it also writes the new markers.
  bool NeedsSaveJob() { return !_isSaveComing.exchange(true); }

  // Returns the name of the file that is still being written.
  std::string GetCurrentFileName() const;
  const std::string& GetDirectory() const { return _directory; }

 private:
  static constexpr size_t MAX_STEPS_IN_SINGLE_FILE = 50;
  static constexpr int MAX_WRITE_ERRORS = 3;

  std::string FileName() const;
  void BeginNextFile();
  void OnSaved(size_t count);
  void OnFailed();

  const std::string _directory;
  const std::string _fileName;
  const std::shared_ptr<FileStorage> _fileStorage;
  const std::shared_ptr<Core::IOstrelLogger> _logger;
  std::atomic<bool> _isSaveComing = false;
  std::mutex _fileOperationsLock;  // one save at a time
  // Only held briefly, because the main thread takes it too: never while writing or logging.
  mutable std::mutex _syncLock;
  uint32_t _fileIndex = 0;
  std::string _header;
  std::vector<std::string> _steps;
  int _writeErrors = 0;
};

}  // namespace Ostrel::Vantic::Performance
