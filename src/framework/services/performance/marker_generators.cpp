/*
 * Turns readings of memory, frame rate and battery into JSON arrays for the section that has just
 * ended. Generate compares with, or resets, what the previous call left behind, so calls must
 * follow the order of the sections. The memory and battery generators also keep their latest
 * reading for GetAdditionalDataToSave, which therefore has to run after Generate to be up to date.
 */
#include "framework/services/performance/marker_generators.h"

#include <utility>

#include "base/json.h"
#include "framework/core/kernel/process_state.h"
#include "platform/device/host.h"

namespace Ostrel::Vantic::Performance {
namespace {

// Both values survive restarts of the game inside the process.
struct MemoryMarkers {
  bool HasGenerator = false;
  int32_t LastId = 0;
};

MemoryMarkers& TheMemoryMarkers() {
  return Kernel::ProcessState::Current().Slot<MemoryMarkers>();
}

// The tuple holds references, so nothing is copied before the text is made. The order of the
// arguments is the order in the array.
template <class... Values>
std::string Marker(const Values&... values) {
  return Base::ToJson(std::tie(values...), IPerformanceMarkerGenerator::Format);
}

}  // namespace

// The exchange returns the old flag: false for the first generator in the process, true for one
// created after a restart inside it.
MemoryDataGenerator::MemoryDataGenerator(
    std::shared_ptr<Core::ITimestampGenerator> timestampGenerator)
    : _timestampGenerator(std::move(timestampGenerator)),
      _isAfterReload(std::exchange(TheMemoryMarkers().HasGenerator, true)) {}

IPerformanceMarkerGenerator::Markers MemoryDataGenerator::Generate(std::string_view section) {
  const MemoryStats stats = MemoryStatsProvider().GetMemoryStats();
  // The first call compares with zeros, so its difference is the whole amount. Readings of 120 MB
  // and then 150 MB give differences of 120 and 30.
  const MemoryStats before = std::exchange(_lastStats, stats).value_or(MemoryStats());
  const auto seconds = static_cast<float>(_timestampGenerator->GetSecondsFromStartup());
  // Both markers of a call share this id. The count goes on after a restart inside the process.
  const int32_t id = ++TheMemoryMarkers().LastId;
  const auto marker = [&](std::string_view type, float megabytes, float megabytesBefore) {
    return Marker(section, seconds, megabytes, type, megabytes - megabytesBefore, id);
  };
  return {marker("GC", stats.GCMemoryInUseMB(), before.GCMemoryInUseMB()),
          marker("Vantic", stats.VanticMemoryInUseMB(), before.VanticMemoryInUseMB())};
}

void MemoryDataGenerator::GetAdditionalDataToSave(Base::JsonWriter& writer) {
  writer.Member("reload", _isAfterReload);
  if (!_lastStats) return;
  writer.Member("total_memory", static_cast<float>(_lastStats->TotalMemoryInUseMegaBytes()));
  writer.Member("total_memory_gc", _lastStats->GCMemoryInUseMB());
  writer.Member("total_memory_vantic", _lastStats->VanticMemoryInUseMB());
}

FpsDataGenerator::FpsDataGenerator(const FpsStatsProvider& fpsStatsProvider)
    : _fpsStatsProvider(fpsStatsProvider) {
  _monitor.Get()->SetInterval(UPDATE_INTERVAL);
}

IPerformanceMarkerGenerator::Markers FpsDataGenerator::Generate(std::string_view section) {
  FpsMonitor* const monitor = _monitor.Get();
  if (!monitor) return {};
  monitor->ForceRecalculate();
  const auto average = static_cast<float>(monitor->GetCurrentAverageFps());
  const auto lowest = static_cast<float>(monitor->MinAvgFps.value_or(0));
  const auto highest = static_cast<float>(monitor->MaxAvgFps.value_or(0));
  // Must be built before Restart, which begins a new measurement and with it a new duration.
  const std::string marker =
      Marker(section, average, lowest, highest, monitor->TotalDurationSeconds());
  monitor->Restart();
  return {marker};
}

void FpsDataGenerator::GetAdditionalDataToSave(Base::JsonWriter& writer) {
  writer.Member("avg_fps", static_cast<float>(_fpsStatsProvider.GetTotalAverageFps()));
}

IPerformanceMarkerGenerator::Markers BatteryDataGenerator::Generate(std::string_view section) {
  const Platform::Battery battery = Platform::Host::Current().Device().Battery();
  // One reading with another status makes this false for good. The status is read only here, so a
  // change between two calls goes unnoticed.
  _isDischarging &= battery.Status == Platform::BatteryStatus::Discharging;
  const Measurement now = {battery.Level,
                           _gameplayTimerData ? _gameplayTimerData->DurationWithPause : 0};
  const bool isFirst = !_initPct;
  const Measurement before = std::exchange(_last, now);
  if (isFirst) _initPct = now.Pct;
  // Readings of 80 and then 77 give a change of -3; the first call has nothing to compare with and
  // gives 0. The pause flag is cleared as it is read, so the next marker starts without it.
  return {Marker(section, now.Pct, isFirst ? 0 : now.Pct - before.Pct,
                 Base::EnumName(battery.Status), std::exchange(_wasGamePaused, false),
                 isFirst ? 0 : static_cast<float>(now.Seconds - before.Seconds))};
}

void BatteryDataGenerator::GetAdditionalDataToSave(Base::JsonWriter& writer) {
  writer.Member("discharging", _isDischarging);
  // Before the first Generate there is no level to report, so the members are left out.
  if (!_initPct) return;
  writer.Member("init_pct", *_initPct);
  writer.Member("last_pct", _last.Pct);
}

}  // namespace Ostrel::Vantic::Performance
