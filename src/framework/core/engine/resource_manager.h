#pragma once

#include "platform/scene/game_object.h"

namespace Ostrel::Vantic {

// The one way in which the framework copies and destroys objects of the scene.
class ResourceManager {
 public:
  // The copy of a component comes with a copy of its whole object.
  template <class T>
  T& Instantiate(const T& source, Platform::GameObject* parent = nullptr,
                 bool worldPositionStays = false) const {
    return Platform::Copy(source, parent, worldPositionStays);
  }
  // It is gone when the frame ends.
  void Destroy(Platform::EngineObject* object) const { Platform::Destroy(object); }
};

}  // namespace Ostrel::Vantic
