#pragma once

#include <cstdint>

#include "base/liveness.h"

namespace Platform {

class GameObject;

// The root of all that the engine's handles refer to: objects, components and assets.
class EngineObject : public Base::Living {
 public:
  EngineObject(const EngineObject&) = delete;
  EngineObject& operator=(const EngineObject&) = delete;
  virtual ~EngineObject() = default;

  // Never 0, and no other engine object has the same one.
  int32_t InstanceId() const;

  // Whether it has itself been told to go, which it does when the frame ends.
  bool IsDestroyed() const { return _stage != Stage::Alive; }

 protected:
  EngineObject() = default;

 private:
  friend class Component;
  friend class LifeCycle;
  friend class TreeCopy;
  friend class GameObject;

  // Doomed until the frame ends, leaving while its last hooks run, then gone: all handles to it
  // read as missing, only its memory is still there for a moment.
  enum class Stage : uint8_t { Alive, Doomed, Leaving, Gone };

  mutable EngineObject* _copy = nullptr;  // while a tree is being copied
  mutable int32_t _instanceId = 0;        // given when first asked for
  Stage _stage = Stage::Alive;
};

// Removes an object with all below it, or a single component, after the late updates of the frame.
// Until then it lives on and can be reached; from then on every handle to it reads as missing.
void Destroy(EngineObject* object);

}  // namespace Platform
