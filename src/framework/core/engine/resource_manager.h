#pragma once

#include "platform/scene/game_object.h"

namespace Ostrel::Vantic {

// Copies and destroys scene objects.
class ResourceManager {
 public:
  // Copies an object. If `source` is a component, copies its whole object.
  template <class T>
  T& Instantiate(const T& source, Platform::GameObject* parent = nullptr,
                 bool worldPositionStays = false) const {
    return Platform::Copy(source, parent, worldPositionStays);
  }
  // The object exists until the end of the frame.
  void Destroy(Platform::EngineObject* object) const { Platform::Destroy(object); }
};

}  // namespace Ostrel::Vantic
