#pragma once

#include "platform/scene/component.h"

namespace Ostrel::Vantic {

// These two functions begin to listen to the engine's log and to Platform::Trace. If that fails,
// they log a warning.
void AttachStartupLogs();
void AttachTrace();

// These two components catch log lines from the first scene on, before the application starts.
class VanticStartupLogsAttacher : public Platform::Component {
 public:
  void OnAwake() override { AttachStartupLogs(); }
};

class TraceAutoAttacher : public Platform::Component {
 public:
  void OnAwake() override { AttachTrace(); }
};

}  // namespace Ostrel::Vantic
