/*
 * Logs rejected second subscriptions; as a plain function, it keeps the logging headers out of the
 * event template's header.
 */
#include "framework/core/events/weak_event.h"

#include "platform/device/log.h"
#include "platform/device/stack_text.h"

namespace Ostrel::Core {

void ReportLostOperation(const std::type_info& operation) {
  Platform::Log::Error("The target already listens to this event, so this is never called: " +
                       Platform::Demangle(operation.name()));
}

}  // namespace Ostrel::Core
