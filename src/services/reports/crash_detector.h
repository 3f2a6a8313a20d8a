#pragma once

#include <optional>

#include "platform/frame/subscription.h"
#include "platform/scene/component.h"

namespace Brannick {

// Tells whether the last run ended in the middle of the game: a flag lies on the device as long as
// the game has the focus. The next login reports a crash, once.
class CrashDetector final : public Platform::Component {
 public:
  // Nothing until the detector has started in this process.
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
