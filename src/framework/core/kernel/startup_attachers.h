#pragma once

#include "platform/scene/component.h"

namespace Ostrel::Vantic {

// A failure to attach is only a warning.
void AttachStartupLogs();
void AttachTrace();

// Catch what is logged from the first scene on, before the application starts.
class VanticStartupLogsAttacher : public Platform::Component {
 public:
  void OnAwake() override { AttachStartupLogs(); }
};

class TraceAutoAttacher : public Platform::Component {
 public:
  void OnAwake() override { AttachTrace(); }
};

}  // namespace Ostrel::Vantic
