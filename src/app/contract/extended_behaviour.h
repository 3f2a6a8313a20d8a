#pragma once

#include "platform/scene/component.h"

namespace Brannick {

// The base of the game's scene components. They override the four hooks below, whose base classes'
// versions come first.
class ExtendedBehaviour : public Platform::Component {
 public:
  void OnAwake() final { CustomAwake(); }
  void OnEnabled() final { CustomOnEnable(); }
  void OnFirstFrame() final { CustomStart(); }
  void OnDisabled() final { CustomOnDisable(); }

 protected:
  virtual void CustomAwake() {}
  virtual void CustomOnEnable() {}
  virtual void CustomStart() {}
  virtual void CustomOnDisable() {}
};

// A condition that a screen sets for something.
class RequirementBehaviourBase : public ExtendedBehaviour {
 public:
  virtual bool IsMet() = 0;
};

}  // namespace Brannick
