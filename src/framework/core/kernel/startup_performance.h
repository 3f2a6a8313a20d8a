#pragma once

#include <chrono>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

namespace Ostrel::Core {

class ICrossFramesMonitoring;

struct StartupPerformanceSingleResults {
  std::string Section;
  double ElapsedMilliseconds;
};

class IStartupPerformance {
 public:
  virtual ~IStartupPerformance() = default;
  virtual void MeasurementFinished(const StartupPerformanceSingleResults& results) = 0;
  virtual void SetSingleFrameMonitoring(std::weak_ptr<ICrossFramesMonitoring> monitoring) = 0;
};

// Keeps the timings of the start-up until a run's monitoring takes them. Survives restarts.
class StartupPerformance final : public IStartupPerformance {
 public:
  void MeasurementFinished(const StartupPerformanceSingleResults& results) override;
  void SetSingleFrameMonitoring(std::weak_ptr<ICrossFramesMonitoring> monitoring) override;

 private:
  std::mutex _lock;
  std::vector<StartupPerformanceSingleResults> _cachedMonitors;
  std::weak_ptr<ICrossFramesMonitoring> _targetMonitoring;
};

// Measures a step of the start-up, from its own creation until its destruction.
class StartupPerformanceMonitor {
 public:
  // `root` receives the measured time. If it is null, this function returns null and nothing is
  // measured.
  static std::unique_ptr<StartupPerformanceMonitor> CreateMonitor(
      std::shared_ptr<IStartupPerformance> root, std::string_view sectionName,
      const StartupPerformanceMonitor* parentMonitor = nullptr);

  StartupPerformanceMonitor(const StartupPerformanceMonitor&) = delete;
  StartupPerformanceMonitor& operator=(const StartupPerformanceMonitor&) = delete;
  ~StartupPerformanceMonitor();

 private:
  StartupPerformanceMonitor(std::shared_ptr<IStartupPerformance> root, std::string sectionName);

  const std::shared_ptr<IStartupPerformance> _root;
  const std::string _sectionName;  // includes the parents' names, as in "parent.child"
  const std::chrono::steady_clock::time_point _start;
};

}  // namespace Ostrel::Core
