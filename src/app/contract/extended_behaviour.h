#pragma once

#include "platform/scene/component.h"

namespace Brannick {

// The base class of the game's scene components. Subclasses override the four hooks below, and also
// call the version of their base class.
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

// A condition that a layout can attach to an action.
class RequirementBehaviourBase : public ExtendedBehaviour {
 public:
  virtual bool IsMet() = 0;
};

}  // namespace Brannick
