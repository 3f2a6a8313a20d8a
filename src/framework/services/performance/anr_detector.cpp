#include "framework/services/performance/anr_detector.h"

#include <chrono>
#include <exception>
#include <thread>
#include <utility>

#include "framework/services/storage/remove_file.h"
#include "platform/device/host.h"
#include "platform/device/log.h"
#include "platform/fields/class_info.h"

namespace Ostrel::Vantic::Performance::ANR {
namespace {

const Platform::Registered<ANRDetectorLoader> registered;

}  // namespace

void ANRDetector::SetSaver(std::shared_ptr<IAnrSaver> saver) {
  const std::lock_guard lock(_lock);
  _saver = std::move(saver);
}

// Nobody waits for the new thread to end, because it may itself be waiting for the main thread to
// log a line.
void ANRDetector::Start() {
  std::thread([weak = weak_from_this()] {
    while (true) {
      std::this_thread::sleep_for(std::chrono::milliseconds(STEP));
      const std::shared_ptr<ANRDetector> detector = weak.lock();
      if (!detector) return;
      try {
        detector->Check();
      } catch (const std::exception& error) {
        Platform::Log::Warning(std::string("can't save a stall report: ") + error.what());
      }
    }
  }).detach();
}

void ANRDetector::Check() {
  if (const auto saver = StartReport()) FinishReport(saver->SaveANR(DIR));
}

// Returns the saver if a report is due, or else null.
std::shared_ptr<IAnrSaver> ANRDetector::StartReport() {
  const std::lock_guard lock(_lock);
  _counter += STEP;
  if (_isPaused || _isANR || _counter < ANR_DELAY || !_saver) return nullptr;
  _isANR = true;
  return _saver;
}

// Deletes the report if the main thread has responded while it was being written.
void ANRDetector::FinishReport(std::string fileName) {
  {
    const std::lock_guard lock(_lock);
    if (_isANR) {
      _lastSavedFileName = std::move(fileName);
      return;
    }
  }
  DeleteReport(fileName);
}

void ANRDetector::DeleteReport(const std::string& fileName) const {
  TryRemoveFile(*_fileStorage, fileName);
}

void ANRDetector::TickOnMainThread() {
  std::string fileName;
  {
    const std::lock_guard lock(_lock);
    _counter = 0;
    _isANR = false;
    fileName.swap(_lastSavedFileName);
  }
  if (!fileName.empty()) DeleteReport(fileName);
}

void ANRDetector::Pause() {
  SetPaused(true);
  TickOnMainThread();
}

void ANRDetector::Resume() {
  TickOnMainThread();
  SetPaused(false);
}

void ANRDetector::SetPaused(bool isPaused) {
  const std::lock_guard lock(_lock);
  _isPaused = isPaused;
}

void ANRDetector::GenerateTestFile() {
  std::shared_ptr<IAnrSaver> saver;
  {
    const std::lock_guard lock(_lock);
    saver = _saver;
  }
  if (saver) saver->SaveANR(DIR);
}

void ANRDetectorLoader::SetSaver(std::shared_ptr<IAnrSaver> saver) {
  _anrDetector->SetSaver(std::move(saver));
}

void ANRDetectorLoader::OnAwake() {
  // This component wakes up before the game's services exist, so it creates its own storage.
  _anrDetector = std::make_shared<ANRDetector>(
      std::make_shared<FileStorage>(Platform::Host::Current().Device().PersistentDataFolder));
}

void ANRDetectorLoader::OnFirstFrame() {
  _anrDetector->Start();
}

void ANRDetectorLoader::OnUpdate() {
  _anrDetector->TickOnMainThread();
}

void ANRDetectorLoader::OnApplicationPause(bool isPaused) {
  isPaused ? _anrDetector->Pause() : _anrDetector->Resume();
}

}  // namespace Ostrel::Vantic::Performance::ANR
