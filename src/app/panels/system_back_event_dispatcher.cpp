#include "app/panels/system_back_event_dispatcher.h"

#include "platform/fields/class_info.h"
#include "platform/ui/input.h"

namespace Brannick::App {
namespace {

const Platform::Registered<SystemBackEventDispatcher> registered;

}  // namespace

void SystemBackEventDispatcher::OnUpdate() {
  if (Platform::Input::Current().WasBackPressed()) BackButtonPressedEvent.Invoke({});
}

}  // namespace Brannick::App
