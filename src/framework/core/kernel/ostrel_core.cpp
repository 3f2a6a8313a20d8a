/*
 * Builds the container with the framework's basic services: clocks, logging and monitoring. The
 * constructor times itself and, within that, the creation of the bindings, so two measurements are
 * reported for each core. The container is then kept until the core is destroyed.
 */
#include "framework/core/kernel/ostrel_core.h"

#include "framework/core/kernel/clocks.h"
#include "framework/core/kernel/cross_frames_monitoring.h"
#include "framework/core/kernel/injection_container.h"
#include "framework/core/kernel/monitoring_receivers.h"
#include "framework/core/kernel/single_frame_monitoring.h"
#include "framework/core/kernel/startup_performance.h"
#include "framework/core/log/log_io.h"
#include "framework/core/log/log_remover.h"
#include "framework/core/log/ostrel_logger.h"
#include "framework/core/log/vantic_log_path_provider.h"

namespace Ostrel::Core {
namespace {

std::unique_ptr<IContainer> CreateObjectsGraph(
    const std::shared_ptr<IStartupPerformance>& startupPerformance) {
  // Reports the time when it goes out of scope at the end of the function. If there is no
  // startupPerformance, it is null and nothing is measured.
  const auto monitor =
      StartupPerformanceMonitor::CreateMonitor(startupPerformance, "OstrelCore.CreateObjectsGraph");
  auto container = std::make_unique<InjectionContainer>();
  // This pointer doesn't own the container, which would otherwise keep itself alive.
  const std::shared_ptr<IContainer> itself(std::shared_ptr<void>(), container.get());
  // Objects that receive this pointer must not use it after the core has been destroyed, because
  // it doesn't keep the container alive.
  container->BindToInstance<IDependencyInjector, IContainer>(itself);
  container->BindAsSingle<ZeroTimestampGenerator>();
  container->BindToAsSingle<ITimestampGenerator, TimestampGenerator>();
  container->BindToAsSingle<IUnixTimeProvider, UnixTimeProvider>();
  container->BindToAsSingle<ILogPathProvider, Vantic::VanticLogPathProvider>();
  container->BindToAsSingle<LogIO, ILogWriter, ILogReader, LogIO>();
  container->BindAsSingle<LogRemover>();
  container->BindAsSingle<OstrelLogger>();
  container->BindAsSingle<LoggingMonitoringReceiver>();
  // Transient, unlike the bindings around it, so that the two monitors below don't share one
  // cache. Otherwise dumping the cache of one would also pass on the results of the other.
  container->BindAsTransient<CachedMonitoringReceiver>();
  container->BindToAsSingle<IMonitoringConfiguration, DefaultMonitoringConfiguration>();
  // The receiver is bound separately for each monitor, so that one can be changed without
  // affecting the other.
  container->BindToWhenInjectedInto<IMonitoringReceiver, CachedMonitoringReceiver,
                                    SingleFrameMonitoring>();
  container->BindToAsSingle<ISingleFrameMonitoring, SingleFrameMonitoring>();
  container->BindToWhenInjectedInto<IMonitoringReceiver, CachedMonitoringReceiver,
                                    CrossFramesMonitoring>();
  container->BindToAsSingle<ICrossFramesMonitoring, CrossFramesMonitoring>();
  return container;
}

}  // namespace

OstrelCore::OstrelCore(const std::shared_ptr<IStartupPerformance>& startupPerformance) {
  const auto monitor =
      StartupPerformanceMonitor::CreateMonitor(startupPerformance, "OstrelCore:constructor");
  _diContainer = CreateObjectsGraph(startupPerformance);
}

// Defined here because the header only declares IContainer, and unique_ptr needs the complete type
// to delete it.
OstrelCore::~OstrelCore() = default;

}  // namespace Ostrel::Core
