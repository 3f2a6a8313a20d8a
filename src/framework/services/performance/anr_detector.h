#pragma once

#include <cstdint>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>

#include "framework/services/storage/file_storage.h"
#include "platform/scene/component.h"

namespace Ostrel::Vantic::Performance::ANR {

class IAnrSaver {
 public:
  virtual ~IAnrSaver() = default;
  // Writes a report about a stall into the folder. Returns its path, or an empty string if nothing
  // was written. Called on the watchdog's thread.
  virtual std::string SaveANR(std::string_view folder) = 0;
};

// Detects that the main thread hasn't responded for some seconds, and then has a report written.
// The report is deleted as soon as the main thread runs again. So a report that exists at the next
// start is about a stall that ended the process.
class ANRDetector : public std::enable_shared_from_this<ANRDetector> {
 public:
  static constexpr std::string_view DIR = "anr";
  static constexpr int64_t STEP = 100;        // milliseconds
  static constexpr int64_t ANR_DELAY = 5000;  // milliseconds

  explicit ANRDetector(std::shared_ptr<FileStorage> fileStorage)
      : _fileStorage(std::move(fileStorage)) {}

  // Without a saver, no reports are written.
  void SetSaver(std::shared_ptr<IAnrSaver> saver);

  // Starts a thread that watches the main thread until the detector is destroyed.
  void Start();
  // The check that the watchdog thread makes at each step.
  void Check();

  // Must be called by the main thread in every frame.
  void TickOnMainThread();
  // Stops the detection until Resume is called. Used while the application is in the background,
  // where there are no frames.
  void Pause();
  void Resume();

  // Writes a report that isn't deleted automatically.
  void GenerateTestFile();

 private:
  std::shared_ptr<IAnrSaver> StartReport();
  void FinishReport(std::string fileName);
  void DeleteReport(const std::string& fileName) const;
  void SetPaused(bool isPaused);

  const std::shared_ptr<FileStorage> _fileStorage;
  std::mutex _lock;  // never held while a report is written or deleted
  std::shared_ptr<IAnrSaver> _saver;
  int64_t _counter = 0;  // milliseconds since the last tick
  bool _isANR = false;
  bool _isPaused = false;
  std::string _lastSavedFileName;
};

// Owns the watchdog, which lives as long as this component.
class ANRDetectorLoader : public Platform::Component {
 public:
  void SetSaver(std::shared_ptr<IAnrSaver> saver);

  void OnAwake() override;
  void OnFirstFrame() override;
  void OnUpdate() override;
  void OnApplicationPause(bool isPaused) override;
  void OnApplicationFocus(bool hasFocus) override { OnApplicationPause(!hasFocus); }
  void OnApplicationQuit() override { OnApplicationPause(true); }

 private:
  std::shared_ptr<ANRDetector> _anrDetector;
};

}  // namespace Ostrel::Vantic::Performance::ANR
