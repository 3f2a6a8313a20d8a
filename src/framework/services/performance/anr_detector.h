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
  // Writes a report of a stall into the folder and returns its path, empty when it wrote none. It
  // is called on the watchdog's thread.
  virtual std::string SaveANR(std::string_view folder) = 0;
};

// Notices when the main thread has not answered for some seconds, and then has a report written.
// The report is deleted as soon as the main thread runs again: one that is found at the next start
// tells of a stall that ended the process.
class ANRDetector : public std::enable_shared_from_this<ANRDetector> {
 public:
  static constexpr std::string_view DIR = "anr";
  static constexpr int64_t STEP = 100;        // milliseconds
  static constexpr int64_t ANR_DELAY = 5000;  // milliseconds

  explicit ANRDetector(std::shared_ptr<FileStorage> fileStorage)
      : _fileStorage(std::move(fileStorage)) {}

  // Until there is one, no report is written.
  void SetSaver(std::shared_ptr<IAnrSaver> saver);

  // Starts a thread that looks after the main thread until the detector is gone.
  void Start();
  // One look of that thread, which it takes at each step.
  void Check();

  // The main thread calls it in every frame.
  void TickOnMainThread();
  // There are no frames in the background, and that is no stall.
  void Pause();
  void Resume();

  // Writes a report that stays.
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

// Keeps the watchdog for as long as its scene object lives.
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
