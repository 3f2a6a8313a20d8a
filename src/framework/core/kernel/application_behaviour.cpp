/*
 * Boots the game from a scene component, of which the first to wake up becomes the single
 * instance. The first frame and every later reload take the same path: the kernel gets a function
 * that creates the application and one that starts COR_AfterInit when the kernel is done. That
 * routine builds the core of the run, connects analytics, logging and timing to its container, and
 * finally loads the game. Its steps depend on each other, so their order matters. A shutdown stops
 * the routine through StopBooting.
 */
#include "framework/core/kernel/application_behaviour.h"

#include "framework/core/kernel/application.h"
#include "framework/core/kernel/application_config.h"
#include "framework/core/kernel/container.h"
#include "framework/core/kernel/game_master_base.h"
#include "framework/core/kernel/monitoring_receivers.h"
#include "framework/core/kernel/ostrel_core.h"
#include "framework/core/kernel/process_state.h"
#include "framework/core/kernel/startup_performance.h"
#include "framework/core/log/ostrel_logger.h"
#include "framework/services/analytics/analytics_container.h"
#include "platform/device/log.h"
#include "platform/fields/fields.h"
#include "platform/scene/scene_loader.h"

namespace Ostrel::Kernel {
namespace {

const Platform::Registered<ApplicationBehaviour> registered;

}  // namespace

ApplicationBehaviour::ApplicationBehaviour() = default;
ApplicationBehaviour::~ApplicationBehaviour() = default;

// Null until a boot component has woken up.
ApplicationBehaviour* ApplicationBehaviour::Instance() {
  return ProcessState::Current().BootComponent.Get();
}

void ApplicationBehaviour::Describe(Platform::Fields& fields) {
  Component::Describe(fields);
  fields.SameObject(FIELDS(_applicationConfig));
}

void ApplicationBehaviour::OnAwake() {
  // Comes first, because Time passes this object to each monitor.
  _startupPerformance = std::make_shared<Core::StartupPerformance>();
  const Monitor monitor = Time("ApplicationBehaviour.Awake");
  // A reference, so the assignment below registers this component for the whole process.
  auto& instance = ProcessState::Current().BootComponent;
  if (!instance) {
    instance = this;
    return;
  }
  Platform::Log::Info("ApplicationBehaviour instance is already created. Destroying.");
  // The destroyed object would otherwise stay active until the end of the frame.
  Object().SetActive(false);
  Platform::Destroy(&Object());
}

void ApplicationBehaviour::OnFirstFrame() {
  const Monitor monitor = Time("ApplicationBehaviour.Start");
  Initialize(monitor.get());
}

void ApplicationBehaviour::Initialize(const Core::StartupPerformanceMonitor* parentMonitor) {
  const Monitor monitor = Time("ApplicationBehaviour.Initialize", parentMonitor);
  Restart("Kernel: first app initialization finished");
}

void ApplicationBehaviour::Reload(const Core::StartupPerformanceMonitor* parentMonitor) {
  const Monitor monitor = Time("ApplicationBehaviour.Reload", parentMonitor);
  Restart("Kernel: app initialization finished");
}

void ApplicationBehaviour::Restart(const char* finishedMessage) {
  // Both functions capture `this`, so the component has to exist until the kernel has called them.
  // The message is captured as a bare pointer, which suits the string literals that the callers
  // pass.
  Kernel::Instance().RestartApplication([this] { return CreateApplication(); },
                                        [this, finishedMessage] {
                                          Platform::Log::Info(finishedMessage);
                                          // The handle is kept so that StopBooting can end the
                                          // routine.
                                          _afterInit = StartRoutine(COR_AfterInit());
                                        });
}

void ApplicationBehaviour::StopBooting() {
  _afterInit.Stop();
}

Platform::RoutineHandle ApplicationBehaviour::RunCoroutine(Platform::Routine routine) {
  return StartRoutine(std::move(routine));
}

std::shared_ptr<IApplication> ApplicationBehaviour::CreateApplication() {
  const Monitor monitor = Time("ApplicationBehaviour.CreateApplication");
  // Each run gets a new application, but all of them share the timing object that was created in
  // OnAwake.
  return std::make_shared<Application>(_applicationConfig, _startupPerformance);
}

// Every wait gives the frame back between two steps, and is also a point at which StopBooting can
// cut the sequence short. `monitor` lives in the routine, so it covers the waits as well.
Platform::Routine ApplicationBehaviour::COR_AfterInit() {
  const Monitor monitor = Time("ApplicationBehaviour.COR_AfterInit");
  co_await Platform::NextFrame();
  // Has to come before the other steps, which use the container of the new core.
  InitOstrelCore(monitor.get());
  co_await Platform::NextFrame();
  BindAnalytics();
  co_await Platform::NextFrame();
  ReplayStartupLogs();
  co_await Platform::NextFrame();
  DumpStartupPerformance(monitor.get());
  co_await Platform::NextFrame();
  // The game master is only looked up one frame after this call, in LoadGame.
  Platform::SceneLoader::Current().Load(_applicationConfig->GetLoadingSceneName());
  co_await Platform::NextFrame();
  LoadGame();
}

// Creates the OstrelCore of the new run. The old run's core is only destroyed here, so that the old
// log also contains the messages of the shutdown.
void ApplicationBehaviour::InitOstrelCore(const Core::StartupPerformanceMonitor* parentMonitor) {
  const Monitor monitor = Time("ApplicationBehaviour.InitOstrelCore", parentMonitor);
  // Released separately, because the assignment below would construct the new core while the old
  // one still existed.
  _ostrelCore = nullptr;
  _ostrelCore = std::make_unique<Core::OstrelCore>(_startupPerformance);
}

void ApplicationBehaviour::BindAnalytics() {
  // Bound before LoadGame passes the injector of this container to the game.
  _ostrelCore->DiContainer()
      .BindToAsSingle<Analytics::IAnalyticsService, Analytics::IAnalyticsContainer,
                      Analytics::AnalyticsContainer>();
}

void ApplicationBehaviour::ReplayStartupLogs() {
  const auto logger = _ostrelCore->DiContainer().Resolve<Core::OstrelLogger>();
  // Messages from before the core existed were cached in the process state, as there was no logger
  // yet. This hands them the logger and ends the caching.
  ProcessState::Current().StartupLogs.StopCaching(*logger);
}

void ApplicationBehaviour::DumpStartupPerformance(
    const Core::StartupPerformanceMonitor* parentMonitor) {
  const Monitor monitor = Time("ApplicationBehaviour.DumpStartupPerformance", parentMonitor);
  Core::IContainer& container = _ostrelCore->DiContainer();
  const auto monitoring = container.Resolve<Core::ICrossFramesMonitoring>();
  // Timing starts in OnAwake, long before there is a container, so the monitoring and its receiver
  // can only be connected here.
  _startupPerformance->SetSingleFrameMonitoring(monitoring);
  monitoring->SetMonitoringReceiver(container.Resolve<Core::LoggingMonitoringReceiver>());
}

void ApplicationBehaviour::LoadGame() {
  GameMasterBase* const gameMaster = GameMasterBase::Instance();
  if (!gameMaster) {
    throw KernelFatalErrorException("Could not load game: could not find GameMasterBase");
  }
  // Taken from the core of the current run, so after a reload the game master works with the new
  // services. An exception here or above ends COR_AfterInit.
  const auto injector = _ostrelCore->DiContainer().Resolve<Core::IDependencyInjector>();
  if (!injector) {
    throw KernelFatalErrorException("Could not load game: could not find IDependencyInjector");
  }
  gameMaster->LoadGame(*injector);
}

// Callers hold the result in a local variable, so the section ends when they return. A parent has
// to outlive the call that it is passed to, which the callers ensure by keeping it in their own
// scope.
ApplicationBehaviour::Monitor ApplicationBehaviour::Time(
    std::string_view section, const Core::StartupPerformanceMonitor* parent) {
  return Core::StartupPerformanceMonitor::CreateMonitor(_startupPerformance, section, parent);
}

}  // namespace Ostrel::Kernel
