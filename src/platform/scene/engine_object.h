#pragma once

#include <cstdint>

#include "base/liveness.h"

namespace Platform {

class GameObject;

// The base class of everything that a handle can refer to: objects, components and assets.
class EngineObject : public Base::Living {
 public:
  EngineObject(const EngineObject&) = delete;
  EngineObject& operator=(const EngineObject&) = delete;
  virtual ~EngineObject() = default;

  // Unique among all engine objects, and never 0.
  int32_t InstanceId() const;

  // Whether this object itself was destroyed. A destroyed object still exists until the frame ends.
  // Until then, this returns false for its descendants.
  bool IsDestroyed() const { return _stage != Stage::Alive; }

 protected:
  EngineObject() = default;

 private:
  friend class Component;
  friend class LifeCycle;
  friend class TreeCopy;
  friend class GameObject;

  // A destroyed object is Doomed until the frame ends, and Leaving while its last hooks run (see
  // Component::OnDestroyed). Then it is Gone: all handles to it are null, but its memory is not
  // freed yet.
  enum class Stage : uint8_t { Alive, Doomed, Leaving, Gone };

  mutable EngineObject* _copy = nullptr;  // this object's copy, while its tree is being copied
  mutable int32_t _instanceId = 0;        // 0 until it is first requested
  Stage _stage = Stage::Alive;
};

// Removes an object with all its descendants, or a single component, after the late updates of the
// frame. Until then it stays usable; afterwards all handles to it are null.
void Destroy(EngineObject* object);

}  // namespace Platform
