#pragma once

#include <memory>
#include <string>
#include <string_view>

namespace Ostrel::Core {

class IMonitoring;
class ITimestampGenerator;

// A named, timed piece of work. After it has stopped, its monitor reuses the object.
class MonitoringSection {
 public:
  void Initialize(IMonitoring& monitoring, std::shared_ptr<ITimestampGenerator> timestampGenerator,
                  std::string section);
  // Stops the timer and passes the result to the monitor.
  void Dispose();

  const std::string& Section() const { return _section; }
  // In milliseconds. Until the section stops, this is the time up to now.
  double GetElapsedTime() const;

 private:
  std::string _section;
  IMonitoring* _monitoring = nullptr;
  std::shared_ptr<ITimestampGenerator> _timestampGenerator;
  double _startTimestamp = 0;
  double _endTimestamp = 0;
  bool _timerStopped = false;
};

// Stops the section (a timed piece of work) at the end of the scope. Exceptions are only logged.
struct StopAtScopeEnd {
  void operator()(MonitoringSection* section) const;
};
using OpenSection = std::unique_ptr<MonitoringSection, StopAtScopeEnd>;

class IMonitoring {
 public:
  virtual ~IMonitoring() = default;
  virtual OpenSection MarkSection(std::string_view sectionName,
                                  std::string_view subSectionName = {}) = 0;
  virtual void StopSection(MonitoringSection& section) = 0;
};

class IMonitoringReceiver {
 public:
  virtual ~IMonitoringReceiver() = default;
  virtual void ReceiveResult(const std::string& section, double elapsedMilliseconds) = 0;
  virtual void DumpCacheTo(IMonitoringReceiver& targetReceiver) = 0;
};

class IMonitoringConfiguration {
 public:
  virtual ~IMonitoringConfiguration() = default;
  virtual bool ShouldMonitorSection(std::string_view section) = 0;
};

// Measures sections (timed pieces of work) that are nested within one frame.
class ISingleFrameMonitoring : public IMonitoring {};

// Measures sections (timed pieces of work) that may last several frames and overlap.
class ICrossFramesMonitoring : public IMonitoring {
 public:
  using IMonitoring::MarkSection;

  virtual std::shared_ptr<IMonitoringReceiver> MonitoringReceiver() const = 0;
  virtual void SetMonitoringReceiver(std::shared_ptr<IMonitoringReceiver> receiver) = 0;
  // If `logDuration` is false, the section reports 0 ms.
  virtual OpenSection MarkSection(std::string_view sectionName, std::string_view subSectionName,
                                  bool logDuration) = 0;
};

class DefaultMonitoringConfiguration final : public IMonitoringConfiguration {
 public:
  bool ShouldMonitorSection(std::string_view) override { return true; }
};

class NullMonitoring final : public IMonitoring {
 public:
  OpenSection MarkSection(std::string_view, std::string_view) override { return nullptr; }
  void StopSection(MonitoringSection&) override {}
};

}  // namespace Ostrel::Core
