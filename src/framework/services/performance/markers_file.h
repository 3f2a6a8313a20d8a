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

// The files into which one recorder writes its markers. Each holds so many of them and is written
// anew with every marker, until the next file begins. May be used from any thread.
class MarkersFile {
 public:
  MarkersFile(std::string directory, int64_t unixTimeSeconds,
              std::shared_ptr<FileStorage> fileStorage,
              std::shared_ptr<Core::IOstrelLogger> logger);

  // Adds markers, each a JSON array. The header is the beginning of the whole text, up to them.
  void Add(std::string header, std::vector<std::string> markers);
  // Writes what was added. After a failure the next save tries again.
  void Save();
  // Whether somebody has to start a job for the next save. One that has not begun yet serves all.
  bool NeedsSaveJob() { return !_isSaveComing.exchange(true); }

  // The file that is still being written.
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
  // Held for moments only, since the main thread takes it: never while writing or logging.
  mutable std::mutex _syncLock;
  uint32_t _fileIndex = 0;
  std::string _header;
  std::vector<std::string> _steps;
  int _writeErrors = 0;
};

}  // namespace Ostrel::Vantic::Performance
