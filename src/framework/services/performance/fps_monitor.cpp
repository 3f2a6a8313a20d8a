#include "framework/services/performance/fps_monitor.h"

#include <algorithm>
#include <utility>

#include "platform/device/host.h"
#include "platform/fields/class_info.h"
#include "platform/frame/idle_wait.h"
#include "platform/scene/game_object.h"

namespace Ostrel::Vantic::Performance {
namespace {

const Platform::Registered<FpsMonitor> registered;

}  // namespace

void FpsMonitor::SetInterval(float seconds) {
  _updateIntervalSeconds = seconds;
  if (_updateInterval) _updateInterval->IntervalSeconds = seconds;
}

void FpsMonitor::Restart() {
  _frames.Clear();
  _stopwatch.reset();
  _totalAverageFrameTime = 0;
  _totalFramesCount = 0;
  MinAvgFps.reset();
  MaxAvgFps.reset();
}

void FpsMonitor::ForceRecalculate() {
  if (_updateInterval) _updateInterval->Recalculate();
}

double FpsMonitor::GetCurrentAverageFps() {
  return _updateInterval ? _updateInterval->GetValue() : 0;
}

double FpsMonitor::GetTotalAverageFps() const {
  return _totalAverageFrameTime == 0 ? 0 : 1000 / _totalAverageFrameTime;
}

float FpsMonitor::TotalDurationSeconds() const {
  return static_cast<float>(_totalAverageFrameTime * static_cast<double>(_totalFramesCount) / 1000);
}

void FpsMonitor::OnAwake() {
  Platform::Runtime::Current().KeepAcrossScenes(Object());
  _updateInterval.emplace(Platform::Host::Current().Clock(), _updateIntervalSeconds,
                          [this] { return CalculateAverageFps(); });
}

void FpsMonitor::OnUpdate() {
  if (_appIsInBackground) return;
  if (!_stopwatch) {
    _stopwatch.emplace(Platform::Host::Current().Clock());
    return;
  }
  const bool isIdle = Platform::Runtime::Current().System<Platform::IdleWait>().WasBeforeThisFrame;
  if (std::exchange(_calculateNextFrame, true) && !isIdle) {
    _frames.Push(_stopwatch->ElapsedSeconds() * 1000);
  }
  _stopwatch->Restart();
  _updateInterval->GetValue();
}

// Also adds all frames in the buffer to the total average. A frame that is still in the buffer at
// the next call is counted again. At 30 frames per second and the default interval, each frame
// counts about once.
double FpsMonitor::CalculateAverageFps() {
  const auto count = static_cast<double>(_frames.Count());
  if (count == 0) return 0;
  double sum = 0;
  _frames.ForEach([&](double milliseconds) { sum += milliseconds; });
  const double average = 1000 * count / sum;
  MinAvgFps = std::min(MinAvgFps.value_or(average), average);
  MaxAvgFps = std::max(MaxAvgFps.value_or(average), average);

  const auto countBefore = static_cast<double>(_totalFramesCount);
  _totalAverageFrameTime = (sum + _totalAverageFrameTime * countBefore) / (countBefore + count);
  _totalFramesCount += static_cast<int64_t>(count);
  return average;
}

void FpsMonitor::SetBackground(bool isInBackground) {
  _appIsInBackground = isInBackground;
  _calculateNextFrame = false;
}

OwnFpsMonitor::OwnFpsMonitor(std::string name)
    : _monitor(&Platform::GameObject::Create(std::move(name)).Add<FpsMonitor>()) {}

OwnFpsMonitor::~OwnFpsMonitor() {
  if (_monitor) Platform::Destroy(&_monitor->Object());
}

void FpsStatsProvider::StartFpsMeasure() {
  if (!_monitor) _monitor.emplace("FpsMonitor");
}

double FpsStatsProvider::GetCurrentAverageFps() const {
  return Monitor() ? Monitor()->GetCurrentAverageFps() : 0;
}

double FpsStatsProvider::GetTotalAverageFps() const {
  return Monitor() ? Monitor()->GetTotalAverageFps() : 0;
}

}  // namespace Ostrel::Vantic::Performance
