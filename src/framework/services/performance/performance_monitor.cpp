/*
 * Builds the recording of memory, frame rate and battery, and derives settings from the device's
 * memory. For each kind, Add connects a generator, a file and a background sender; Mark, Stop and
 * GamePaused then reach all the recorders in turn. The graphics quality is worked out on first use
 * and kept until it is set or reset. A stored quality takes precedence over the device's own, but
 * only in development builds.
 */
#include "framework/services/performance/performance_monitor.h"

#include "framework/core/kernel/code_statics.h"
#include "framework/services/performance/stats_requests.h"
#include "platform/device/host.h"

namespace Ostrel::Vantic::Performance {
namespace {

constexpr std::string_view kForcedQualityKey = "perf_force_quality_v2";

// For example "0f8fad5b-d9cb-469f-a165-70867728950e".
std::string MakeSessionId() {
  // The groups hold 32 random digits, which with four hyphens makes 36 characters. It only looks
  // like a UUID, as no version bits are set.
  std::string id;
  for (const int length : {8, 4, 4, 4, 12}) {
    if (!id.empty()) id += '-';
    for (int i = 0; i < length; ++i)
      id += "0123456789abcdef"[Platform::Host::Current().Random().Range(0, 16)];
  }
  return id;
}

// The cast drops any fraction, so the functions that multiply by this work with whole gigabytes.
uint32_t Gigabytes() {
  return static_cast<uint32_t>(DeviceInfo::PhysicalMemoryGB());
}

}  // namespace

// The thread pool monitor is given _logger, so _logger has to stay declared before it.
PerformanceMonitor::PerformanceMonitor(const Services& services, const Game& game)
    : _logger(std::make_shared<Core::OstrelLoggerWrapper>(services.Logger, "PERF")),
      _memoryCleanFrequency(FixMemoryCleanDelay(game.MemoryCleanFrequency)),
      _threadPoolMonitor(_logger, *services.CoroutineRunner, *services.ApplicationController,
                         services.ThreadPool) {
  // The recorders share this session, so their files carry the same id and start time. Their
  // directories differ, which keeps equal file names apart.
  const auto session = std::make_shared<const MarkersSession>(
      MarkersSession{.Id = MakeSessionId(),
                     .GameVersion = game.Version,
                     .Device = services.DeviceInfo,
                     .GameplayTimerData = game.GameplayTimerData,
                     .GetServerTimestamp = game.GetServerTimestamp,
                     .GetAccountId = game.GetAccountId,
                     .LocalTimestamp = services.UnixTimeProvider->GetUnixTimeSeconds()});
  Add({.Directory = "perf/mem",
       .LogTag = "MEM",
       .Generator = std::make_unique<MemoryDataGenerator>(services.TimestampGenerator),
       .Send = SendAs<MemoryStatsRequest>(services.Communicator)},
      session, services);
  // The generator keeps a reference to FpsStatsProvider. That member is declared before
  // _recordableMarkers, so it is destroyed after the generator.
  Add({.Directory = "perf/fps",
       .LogTag = "FPS",
       .Generator = std::make_unique<FpsDataGenerator>(FpsStatsProvider),
       .Send = SendAs<FpsStatsRequest>(services.Communicator)},
      session, services);
  Add({.Directory = "perf/battery",
       .LogTag = "BATTERY",
       .Generator = std::make_unique<BatteryDataGenerator>(game.GameplayTimerData),
       .Send = SendAs<BatteryStatsRequest>(services.Communicator)},
      session, services);
}

void PerformanceMonitor::Add(Recorder recorder,
                             const std::shared_ptr<const MarkersSession>& session,
                             const Services& services) {
  const auto file = std::make_shared<MarkersFile>(
      std::move(recorder.Directory), session->LocalTimestamp, services.FileStorage,
      std::make_shared<Core::OstrelLoggerWrapper>(_logger, recorder.LogTag));
  _recordableMarkers.push_back(std::make_unique<RecordableMarkers>(
      session, file, std::move(recorder.Generator), services.BackgroundWorker));
  // Nothing here keeps the sender; its job holds a shared pointer to it. Start needs the object to
  // be owned by a shared pointer already.
  std::make_shared<MarkersSender>(file, services.FileStorage, _logger, std::move(recorder.Send))
      ->Start(*services.BackgroundWorker);
}

// Returns a function that sends a text as a request of this type. Jobs may still call it when the
// communicator is gone, so it does nothing once this monitor is destroyed.
template <class Request>
MarkersSender::Send PerformanceMonitor::SendAs(
    PerformanceMonitor::Communicator* communicator) const {
  // An empty function makes the sender delete finished files, so they don't pile up on the device.
  if (!communicator) return {};
  return {this, [communicator](const std::string& json, Base::Callback<void()> answered) {
            // The content of the response isn't examined: its arrival is enough for the sender to
            // delete the file.
            communicator->SendRequest(
                std::make_shared<Request>(json),
                {.ResponseReceived = [answered](const auto&) { answered(); }});
          }};
}

void PerformanceMonitor::Mark(std::string_view name) {
  for (const auto& markers : _recordableMarkers)
    markers->Mark(name);
}

void PerformanceMonitor::Stop() {
  for (const auto& markers : _recordableMarkers)
    markers->Stop();
}

void PerformanceMonitor::GamePaused(bool isPaused) {
  for (const auto& markers : _recordableMarkers)
    markers->GamePaused(isPaused);
}

uint32_t PerformanceMonitor::FixMemoryCleanDelay(uint32_t delay) const {
  // For example, 20 on a device with 6 GB gives 120. The product is a 32-bit unsigned number and
  // wraps around above 4294967295.
  return delay * Gigabytes();
}

int64_t PerformanceMonitor::FixCacheSizeMB(int64_t size) const {
  // Calculated in 64 bits: 512 on a device with 8 GB gives 4096.
  return size * Gigabytes();
}

DeviceGraphicsQuality PerformanceMonitor::GraphicQuality() {
  if (!_graphicQuality) ResetQualitySettings();
  return *_graphicQuality;
}

DeviceGraphicsQuality PerformanceMonitor::DefaultGraphicsQuality() {
  if (Core::CodeStatics::IsDevelopmentBuild()) {
    const auto& settings = Platform::Host::Current().Settings();
    if (settings->Has(kForcedQualityKey)) {
      return static_cast<DeviceGraphicsQuality>(settings->GetInteger(kForcedQualityKey));
    }
  }
  return DeviceMemoryProfile::DeviceMemoryQuality(DeviceInfo::PhysicalMemoryMB());
}

bool PerformanceMonitor::IsQualityBasedOnRam() {
  // Has to test the same conditions as DefaultGraphicsQuality, or the answer wouldn't match the
  // quality in use.
  return !Core::CodeStatics::IsDevelopmentBuild() ||
         !Platform::Host::Current().Settings()->Has(kForcedQualityKey);
}

void PerformanceMonitor::ForgetSetQuality() {
  const auto& settings = Platform::Host::Current().Settings();
  settings->Delete(kForcedQualityKey);
  settings->Save();
  // Comes after the deletion, because it reads the setting again.
  ResetQualitySettings();
}

// In other builds this changes nothing, not even the quality in use; SetGraphicQuality changes
// that one without storing it.
void PerformanceMonitor::SetDefaultGraphicsQuality(DeviceGraphicsQuality quality) {
  if (Core::CodeStatics::IsDevelopmentBuild()) {
    _graphicQuality = quality;
    const auto& settings = Platform::Host::Current().Settings();
    settings->SetInteger(kForcedQualityKey, static_cast<int32_t>(quality));
    settings->Save();
  }
}

}  // namespace Ostrel::Vantic::Performance
