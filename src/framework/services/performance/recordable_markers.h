#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "base/callback.h"
#include "framework/core/threading/background_worker.h"
#include "framework/services/device/device_info.h"
#include "framework/services/performance/marker_generators.h"
#include "framework/services/performance/markers_file.h"

namespace Ostrel::Vantic::Performance {

// Data about the run and the device that is stored with all performance measurements.
struct MarkersSession {
  std::string Id;
  std::string GameVersion;
  std::shared_ptr<DeviceInfo> Device;
  IPerformanceMarkerGenerator::GameplayTimerData GameplayTimerData;
  // Returns 0 until the server's time is known.
  Base::Callback<int64_t()> GetServerTimestamp;
  // Returns an empty string until the player has logged in. Must never return his token.
  Base::Callback<std::string()> GetAccountId;
  int64_t LocalTimestamp = 0;  // when the session began
};

// Measures the game's performance from each call of Mark to the next. For the main thread only, but
// a background job writes the file.
class RecordableMarkers {
 public:
  RecordableMarkers(std::shared_ptr<const MarkersSession> session,
                    std::shared_ptr<MarkersFile> file,
                    std::unique_ptr<IPerformanceMarkerGenerator> generator,
                    std::shared_ptr<Core::Threading::IBackgroundWorker> backgroundWorker);

  // Ends the current measurement, and begins the next one with this name.
  void Mark(std::string_view name);
  // Ends the last measurement, and returns once everything is written.
  void Stop();
  void GamePaused(bool isPaused) { _generator->GamePaused(isPaused); }

  const std::shared_ptr<MarkersFile>& File() const { return _file; }

 private:
  void BeginSection(std::string_view name);
  std::string MakeHeader();
  int64_t Timestamp();

  const std::shared_ptr<const MarkersSession> _session;
  const std::shared_ptr<MarkersFile> _file;
  const std::unique_ptr<IPerformanceMarkerGenerator> _generator;
  const std::shared_ptr<Core::Threading::IBackgroundWorker> _backgroundWorker;
  std::optional<std::string> _currentSection;
  int64_t _serverTimestamp = 0;
};

}  // namespace Ostrel::Vantic::Performance
