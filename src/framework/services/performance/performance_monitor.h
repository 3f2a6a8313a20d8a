#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/callback.h"
#include "base/liveness.h"
#include "framework/services/performance/device_memory_profile.h"
#include "framework/services/performance/markers_sender.h"
#include "framework/services/performance/recordable_markers.h"
#include "framework/services/performance/thread_pool_monitor.h"
#include "net/contract/network_communicator.h"

namespace Ostrel::Vantic::Performance {

// Measures memory, frame rate and battery while the game runs, and sends the data to the monitoring
// server. Also adapts settings to the device's memory. For the main thread only.
class PerformanceMonitor : public Base::Living {
 public:
  using Communicator = Brannick::Net::INetworkCommunicator<Brannick::Net::JsonResponse>;

  struct Services {
    std::shared_ptr<Core::IOstrelLogger> Logger;
    std::shared_ptr<Core::IUnixTimeProvider> UnixTimeProvider;
    std::shared_ptr<Core::ITimestampGenerator> TimestampGenerator;
    std::shared_ptr<Core::Threading::IBackgroundWorker> BackgroundWorker;
    std::shared_ptr<Core::Threading::ThreadPool> ThreadPool;
    std::shared_ptr<Vantic::FileStorage> FileStorage;
    std::shared_ptr<Vantic::DeviceInfo> DeviceInfo;
    Core::IApplicationController* ApplicationController = nullptr;
    Wrappers::ICoroutineRunner* CoroutineRunner = nullptr;
    PerformanceMonitor::Communicator* Communicator = nullptr;  // if null, nothing is sent
  };
  struct Game {
    std::string Version;
    uint32_t MemoryCleanFrequency = 0;
    IPerformanceMarkerGenerator::GameplayTimerData GameplayTimerData;
    Base::Callback<int64_t()> GetServerTimestamp;  // 0 until it is known
    Base::Callback<std::string()> GetAccountId;    // must not be secret; empty until it is known
  };

  PerformanceMonitor(const Services& services, const Game& game);

  // Ends the current section of the measurements, and begins a new one with this name.
  void Mark(std::string_view name);
  void Stop();
  void GamePaused(bool isPaused);

  // Both functions multiply a value for 1 GB of memory by the number of gigabytes of the device.
  uint32_t FixMemoryCleanDelay(uint32_t delay) const;
  int64_t FixCacheSizeMB(int64_t size) const;
  // The number of full-screen panels after which memory is cleaned.
  uint32_t MemoryCleanFrequency() const { return _memoryCleanFrequency; }

  DeviceGraphicsQuality GraphicQuality();
  void SetGraphicQuality(DeviceGraphicsQuality quality) { _graphicQuality = quality; }
  // Returns the quality that suits the device. In development builds, a developer can set another
  // one.
  static DeviceGraphicsQuality DefaultGraphicsQuality();
  void SetDefaultGraphicsQuality(DeviceGraphicsQuality quality);
  // Returns true unless a developer has set another quality. ForgetSetQuality deletes that setting.
  static bool IsQualityBasedOnRam();
  void ForgetSetQuality();
  void ResetQualitySettings() { _graphicQuality = DefaultGraphicsQuality(); }

  Performance::FpsStatsProvider FpsStatsProvider;
  Performance::MemoryStatsProvider MemoryStatsProvider;

 private:
  struct Recorder {
    std::string Directory;
    std::string LogTag;
    std::unique_ptr<IPerformanceMarkerGenerator> Generator;
    MarkersSender::Send Send;
  };
  template <class Request>
  MarkersSender::Send SendAs(PerformanceMonitor::Communicator* communicator) const;
  void Add(Recorder recorder, const std::shared_ptr<const MarkersSession>& session,
           const Services& services);

  const std::shared_ptr<Core::IOstrelLogger> _logger;
  const uint32_t _memoryCleanFrequency;
  Threading::ThreadPoolMonitor _threadPoolMonitor;
  std::vector<std::unique_ptr<RecordableMarkers>> _recordableMarkers;
  std::optional<DeviceGraphicsQuality> _graphicQuality;
};

}  // namespace Ostrel::Vantic::Performance
