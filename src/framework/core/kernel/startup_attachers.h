#pragma once

#include "platform/scene/component.h"

namespace Ostrel::Vantic {

// These two functions log a warning if attaching fails.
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
