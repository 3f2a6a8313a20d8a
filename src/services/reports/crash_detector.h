#pragma once

#include <optional>

#include "platform/frame/subscription.h"
#include "platform/scene/component.h"

namespace Brannick {

// Detects whether the last run crashed. A flag is stored on the device while the game has the
// focus, so it is still there after a crash. The next login reports the crash once.
class CrashDetector final : public Platform::Component {
 public:
  // Empty until the detector has started in this process.
  static std::optional<bool>& WasAppClosedProperly();

  void OnFirstFrame() override;
  void OnDestroyed() override;

 private:
  void OnFocusChanged(bool hasFocus);
  static void SetFlag(bool isAlive);

  Platform::Subscription _quitting;
  Platform::Subscription _focus;
};

}  // namespace Brannick
