#pragma once

#include "platform/scene/component.h"

namespace Ostrel::Vantic {

// These two functions log a warning if attaching fails.
void AttachStartupLogs();
void AttachTrace();

// These two components attach the logs when the first scene starts, before the application does.
class VanticStartupLogsAttacher : public Platform::Component {
 public:
  void OnAwake() override { AttachStartupLogs(); }
};

class TraceAutoAttacher : public Platform::Component {
 public:
  void OnAwake() override { AttachTrace(); }
};

}  // namespace Ostrel::Vantic
