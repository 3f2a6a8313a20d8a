#pragma once

#include "platform/frame/runtime.h"

namespace Platform {

// Whether the device may switch its screen off when nobody touches it for a while. The window
// applies this setting.
class ScreenSleep : public RuntimeSystem {
 public:
  static ScreenSleep& Current() { return Runtime::Current().System<ScreenSleep>(); }

  bool IsAllowed() const { return _isAllowed; }
  void SetAllowed(bool isAllowed) { _isAllowed = isAllowed; }

 private:
  bool _isAllowed = true;
};

}  // namespace Platform
