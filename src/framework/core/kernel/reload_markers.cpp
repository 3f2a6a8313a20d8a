/*
 * Registers both marker components, and makes the runtime keep an object across scenes when its
 * DoNotDestroyOnLoad awakes.
 */
#include "framework/core/kernel/reload_markers.h"

#include "platform/frame/runtime.h"

namespace Ostrel::Kernel {
namespace {

const Platform::Registered<DoNotDestroyOnKernelReload, DoNotDestroyOnLoad> registered;

}  // namespace

void DoNotDestroyOnLoad::OnAwake() {
  Platform::Runtime::Current().KeepAcrossScenes(Object());
}

}  // namespace Ostrel::Kernel
