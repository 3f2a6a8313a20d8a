/*
 * Collects markers in memory and writes them as complete JSON files. Save copies the buffer under
 * _syncLock, writes without that lock, then takes it again to record the outcome. It holds
 * _fileOperationsLock throughout, so no other save can change the file index or remove markers in
 * between.
 */
#include "framework/services/performance/markers_file.h"

#include <algorithm>
#include <exception>
#include <iterator>
#include <utility>

#include "base/text.h"
#include "framework/core/kernel/code_statics.h"

namespace Ostrel::Vantic::Performance {

MarkersFile::MarkersFile(std::string directory, int64_t unixTimeSeconds,
                         std::shared_ptr<FileStorage> fileStorage,
                         std::shared_ptr<Core::IOstrelLogger> logger)
    : _directory(std::move(directory)),
      _fileName(_directory + "/" + std::to_string(unixTimeSeconds)),
      _fileStorage(std::move(fileStorage)),
      _logger(std::move(logger)) {
  if (_fileStorage->FileExists(FileName())) BeginNextFile();
}

// Reads _fileIndex, so callers hold _syncLock, except in the constructor. Code that already holds
// it can't use GetCurrentFileName, as the mutex isn't recursive.
std::string MarkersFile::FileName() const {
  return _fileName + "_" + std::to_string(_fileIndex);
}

std::string MarkersFile::GetCurrentFileName() const {
  const std::lock_guard lock(_syncLock);
  return FileName();
}

// Skips existing files, since a run that began in the same second may have left files that haven't
// been sent yet.
void MarkersFile::BeginNextFile() {
  do {
    ++_fileIndex;
  } while (_fileStorage->FileExists(FileName()));
}

void MarkersFile::Add(std::string header, std::vector<std::string> markers) {
  if (Core::CodeStatics::IsDevelopmentBuild()) {
    for (const std::string& marker : markers)
      _logger->Info(marker);
  }
  const std::lock_guard lock(_syncLock);
  _header = std::move(header);
  std::ranges::move(markers, std::back_inserter(_steps));
}

void MarkersFile::Save() {
  std::string error;
  {
    const std::lock_guard files(_fileOperationsLock);
    // Cleared before the buffer is copied. If it were cleared afterwards, a marker added in
    // between could be left without a job to write it.
    _isSaveComing = false;
    std::unique_lock lock(_syncLock);
    const size_t count = _steps.size();
    const std::string fileName = FileName();
    // The header ends with the name of a member, so this adds its array and closes the object.
    const std::string text = _header + "[" + Base::Join(_steps, ",") + "]}\n";
    lock.unlock();
    try {
      _fileStorage->SaveFile(fileName, text);
    } catch (const std::exception& exception) {
      error = exception.what();
    }
    lock.lock();
    error.empty() ? OnSaved(count) : OnFailed();
  }
  if (error.empty()) return;
  _logger->Warning("Exception during saving recordable markers", {"reason: " + error});
}

// Only the first `count` markers were written; others may have been added in the meantime.
void MarkersFile::OnSaved(size_t count) {
  _writeErrors = 0;
  // With 49 markers the next save rewrites the same file; with 50 or more, a new file begins.
  if (count < MAX_STEPS_IN_SINGLE_FILE) return;
  BeginNextFile();
  _steps.erase(_steps.begin(), _steps.begin() + static_cast<ptrdiff_t>(count));
}

void MarkersFile::OnFailed() {
  // Two failures in a row keep the file name; the third moves on to another.
  if (++_writeErrors < MAX_WRITE_ERRORS) return;
  _writeErrors = 0;
  BeginNextFile();
  if (_steps.size() < 2 * MAX_STEPS_IN_SINGLE_FILE) return;
  // Limits the buffer while writing keeps failing: of 120 markers, the oldest 50 go and 70 stay.
  _steps.erase(_steps.begin(), _steps.begin() + MAX_STEPS_IN_SINGLE_FILE);
}

}  // namespace Ostrel::Vantic::Performance
