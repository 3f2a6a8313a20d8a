#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "platform/scene/handle.h"

namespace Platform {
class GameObject;
}

namespace Ostrel::Vantic {

// The state of a pool, for monitoring.
struct PrefabsPoolInfo {
  int32_t ID = 0;
  std::string Name;
  Platform::Handle<Platform::GameObject> Parent;
  std::vector<Platform::Handle<Platform::GameObject>> Available;
  std::vector<Platform::Handle<Platform::GameObject>> Dispatched;
};

}  // namespace Ostrel::Vantic
