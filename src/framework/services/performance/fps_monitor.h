#pragma once

#include <cstdint>
#include <optional>

#include "framework/core/threading/circular_buffer.h"
#include "framework/services/performance/update_interval.h"
#include "platform/scene/component.h"
#include "platform/scene/handle.h"

namespace Ostrel::Vantic::Performance {

// Measures how long the frames take. Frames that span a time in the background don't count.
class FpsMonitor : public Platform::Component {
 public:
  // Sets how often the current average is calculated. The default is once a second.
  void SetInterval(float seconds);
  // Discards all measurements.
  void Restart();
  void ForceRecalculate();

  // The average of the latest frames, or 0 if there are none.
  double GetCurrentAverageFps();
  // These two functions cover the time since the last call of Restart. Of each interval, only the
  // last 30 frames count.
  double GetTotalAverageFps() const;
  float TotalDurationSeconds() const;

  // The lowest and the highest current average since the last call of Restart.
  std::optional<double> MinAvgFps;
  std::optional<double> MaxAvgFps;

  void OnAwake() override;
  void OnUpdate() override;
  void OnApplicationFocus(bool hasFocus) override { SetBackground(!hasFocus); }
  void OnApplicationPause(bool isPaused) override { SetBackground(isPaused); }
  void OnApplicationQuit() override { SetBackground(true); }

 private:
  static constexpr size_t kFramesToMeasure = 30;

  double CalculateAverageFps();
  void SetBackground(bool isInBackground);

  float _updateIntervalSeconds = 1;
  Core::Collections::CircularBuffer<double> _frames{kFramesToMeasure};  // milliseconds
  std::optional<Platform::Stopwatch> _stopwatch;
  std::optional<UpdateInterval<double>> _updateInterval;
  double _totalAverageFrameTime = 0;
  int64_t _totalFramesCount = 0;
  bool _calculateNextFrame = true;
  bool _appIsInBackground = false;
};

// A monitor on its own scene object. The object survives the loading of scenes, and is destroyed
// together with this OwnFpsMonitor.
class OwnFpsMonitor {
 public:
  explicit OwnFpsMonitor(std::string name);
  OwnFpsMonitor(const OwnFpsMonitor&) = delete;
  OwnFpsMonitor& operator=(const OwnFpsMonitor&) = delete;
  ~OwnFpsMonitor();

  // Null if something else has destroyed the object.
  FpsMonitor* Get() const { return _monitor.Get(); }

 private:
  const Platform::Handle<FpsMonitor> _monitor;
};

// The frame rate of the whole run.
class FpsStatsProvider {
 public:
  void StartFpsMeasure();
  // Both functions return 0 until something was measured.
  double GetCurrentAverageFps() const;
  double GetTotalAverageFps() const;

 private:
  FpsMonitor* Monitor() const { return _monitor ? _monitor->Get() : nullptr; }

  std::optional<OwnFpsMonitor> _monitor;
};

using IFpsStatsProvider = FpsStatsProvider;

}  // namespace Ostrel::Vantic::Performance
