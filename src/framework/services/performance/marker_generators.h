#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/json_writer.h"
#include "framework/core/kernel/clocks.h"
#include "framework/core/utils/gameplay_timer_data.h"
#include "framework/services/performance/fps_monitor.h"
#include "framework/services/performance/memory_stats.h"

namespace Ostrel::Vantic::Performance {

// Measures one aspect of the game's performance, such as memory, separately for each section of a
// run. For the main thread only.
class IPerformanceMarkerGenerator {
 public:
  using Markers = std::vector<std::string>;
  using GameplayTimerData = std::shared_ptr<const Core::Utils::GameplayTimerData>;

  // The JSON format of the files with the measurements.
  static constexpr Base::JsonFormat Format = {.OnlyAscii = true, .FloatDecimals = 2};

  virtual ~IPerformanceMarkerGenerator() = default;
  // Returns the measurements of the section that has just ended. Each marker is a JSON array.
  virtual Markers Generate(std::string_view section) = 0;
  // Writes additional members of the file's JSON object.
  virtual void GetAdditionalDataToSave(Base::JsonWriter& writer) = 0;
  virtual void GamePaused(bool /*isPaused*/) {}
};

class MemoryDataGenerator final : public IPerformanceMarkerGenerator {
 public:
  explicit MemoryDataGenerator(std::shared_ptr<Core::ITimestampGenerator> timestampGenerator);

  Markers Generate(std::string_view section) override;
  void GetAdditionalDataToSave(Base::JsonWriter& writer) override;

 private:
  const std::shared_ptr<Core::ITimestampGenerator> _timestampGenerator;
  const bool _isAfterReload;
  std::optional<MemoryStats> _lastStats;
};

class FpsDataGenerator final : public IPerformanceMarkerGenerator {
 public:
  explicit FpsDataGenerator(const FpsStatsProvider& fpsStatsProvider);

  Markers Generate(std::string_view section) override;
  void GetAdditionalDataToSave(Base::JsonWriter& writer) override;

 private:
  static constexpr float UPDATE_INTERVAL = 0.5F;

  const FpsStatsProvider& _fpsStatsProvider;
  const OwnFpsMonitor _monitor{"MarkedFpsMonitor"};  // measures since the last call of Generate
};

class BatteryDataGenerator final : public IPerformanceMarkerGenerator {
 public:
  explicit BatteryDataGenerator(GameplayTimerData gameplayTimerData)
      : _gameplayTimerData(std::move(gameplayTimerData)) {}

  Markers Generate(std::string_view section) override;
  void GetAdditionalDataToSave(Base::JsonWriter& writer) override;
  void GamePaused(bool isPaused) override { _wasGamePaused |= isPaused; }

 private:
  struct Measurement {
    float Pct = 0;
    double Seconds = 0;
  };

  const GameplayTimerData _gameplayTimerData;
  bool _isDischarging = true;
  bool _wasGamePaused = false;
  std::optional<float> _initPct;
  Measurement _last;
};

}  // namespace Ostrel::Vantic::Performance
