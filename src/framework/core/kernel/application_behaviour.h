#pragma once

#include <memory>

#include "platform/scene/component.h"
#include "platform/scene/handle.h"

namespace Ostrel::Core {
class IStartupPerformance;
class OstrelCore;
class StartupPerformanceMonitor;
}  // namespace Ostrel::Core

namespace Ostrel::Kernel {

class ApplicationConfig;
class IApplication;

// Boots the game: starts the application, creates the framework's objects, one step per frame, and
// then hands over to the game master. It is a component of the boot scene. The first instance
// survives every restart, and later ones destroy themselves.
class ApplicationBehaviour : public Platform::Component {
 public:
  // Null if there is none.
  static ApplicationBehaviour* Instance();

  ApplicationBehaviour();
  ~ApplicationBehaviour() override;

  // Restarts the application inside the process.
  void Reload(const Core::StartupPerformanceMonitor* parentMonitor = nullptr);
  // Cancels the remaining steps if a run ends before it has booted.
  void StopBooting();
  Platform::RoutineHandle RunCoroutine(Platform::Routine routine);

  void Describe(Platform::Fields& fields) override;
  void OnAwake() override;
  void OnFirstFrame() override;

 private:
  using Monitor = std::unique_ptr<Core::StartupPerformanceMonitor>;

  void Initialize(const Core::StartupPerformanceMonitor* parentMonitor);
  void Restart(const char* finishedMessage);
  std::shared_ptr<IApplication> CreateApplication();
  Platform::Routine COR_AfterInit();
  void InitOstrelCore(const Core::StartupPerformanceMonitor* parentMonitor);
  void BindAnalytics();
  void ReplayStartupLogs();
  void DumpStartupPerformance(const Core::StartupPerformanceMonitor* parentMonitor);
  void LoadGame();
  Monitor Time(std::string_view section, const Core::StartupPerformanceMonitor* parent = nullptr);

  Platform::Handle<ApplicationConfig> _applicationConfig;
  std::shared_ptr<Core::IStartupPerformance> _startupPerformance;
  std::unique_ptr<Core::OstrelCore> _ostrelCore;  // the framework's objects for the current run
  Platform::RoutineHandle _afterInit;
};

}  // namespace Ostrel::Kernel
