/*
 * Lets the first component in the process that reaches its first frame start the telemetry, then
 * logs the start code and each upload.
 */
#include "framework/services/performance/game_performance_loader.h"

#include <utility>

#include "framework/core/kernel/process_state.h"
#include "framework/services/ports/outside_services.h"
#include "platform/device/log.h"
#include "platform/fields/class_info.h"

namespace Ostrel::Vantic::Performance {
namespace {

const Platform::Registered<GamePerformanceLoader> registered;

struct GamePerformanceManager {
  bool IsInitialized = false;
};

}  // namespace

void GamePerformanceLoader::OnFirstFrame() {
  auto& manager = Kernel::ProcessState::Current().Slot<GamePerformanceManager>();
  // The flag is set when the routine is started, not when it finishes, so another component's
  // first frame can't start a second one during the wait.
  if (!std::exchange(manager.IsInitialized, true)) StartRoutine(Initialize());
}

Platform::Routine GamePerformanceLoader::Initialize() {
  co_await Platform::EndOfFrame();
  const int32_t code =
      Ports::OutsideServices::Current().FrameTelemetry->Start([](const std::string& requestName) {
        Platform::Log::Info("Telemetry uploaded with request name: " + requestName);
      });
  Platform::Log::Info("Android Performance Tuner started with code: " + std::to_string(code));
}

}  // namespace Ostrel::Vantic::Performance
