/*
 * Keeps a flag in the device's settings while the game has the focus, and turns its presence at
 * the next start into an answer about the last run. The first frame reads the flag and then sets
 * it; focus changes and quitting update it.
 */
#include "services/reports/crash_detector.h"

#include <string>

#include "framework/core/kernel/process_state.h"
#include "platform/device/application.h"
#include "platform/device/host.h"
#include "platform/device/log.h"
#include "platform/device/settings_store.h"
#include "platform/fields/class_info.h"
#include "services/log/logs_composer.h"

namespace Brannick {
namespace {

const Platform::Registered<CrashDetector> registered;

constexpr auto kKey = "[APP_ALIVE]";

// A type of its own gives the answer its own slot in the process state, where it outlives the
// component.
struct Answer {
  std::optional<bool> WasClosedProperly;
};

void Tell(const std::string& what) {
  Platform::Log::Info(kKey + (" " + what));
}

}  // namespace

std::optional<bool>& CrashDetector::WasAppClosedProperly() {
  return Ostrel::Kernel::ProcessState::Current().Slot<Answer>().WasClosedProperly;
}

void CrashDetector::SetFlag(bool isAlive) {
  auto& settings = *Platform::Host::Current().Settings();
  // Only the presence of the key counts; the value 1 is never read.
  isAlive ? settings.SetInteger(kKey, 1) : settings.Delete(kKey);
}

void CrashDetector::OnFirstFrame() {
  auto& application = Platform::Application::Current();
  _quitting = application.Quitting.Subscribe([] {
    Tell("exiting");
    SetFlag(false);
  });
  _focus = application.FocusChanged.Subscribe([this](bool hasFocus) { OnFocusChanged(hasFocus); });
  // Reads the flag only at the first start in this process. After that, the flag is this process's
  // own and says nothing about the last one.
  if (!WasAppClosedProperly()) {
    // Must run before SetFlag(true) below, or it would find this run's own flag.
    WasAppClosedProperly() = !Platform::Host::Current().Settings()->Has(kKey);
  }
  Tell("starting");
  SetFlag(true);
}

// Losing the focus deletes the flag, so a run that ends in the background counts as closed
// properly.
void CrashDetector::OnFocusChanged(bool hasFocus) {
  const std::string what = hasFocus ? "focused" : "going to background";
  LogsComposer::AddToBatch(LogsComposer::LogsBatchName::NeverLoadingOffers, what, kKey);
  Tell(what);
  SetFlag(hasFocus);
}

void CrashDetector::OnDestroyed() {
  // The focus handler holds a plain `this`, so it must not outlast the component. The flag is left
  // as it is.
  _quitting = {};
  _focus = {};
}

}  // namespace Brannick
