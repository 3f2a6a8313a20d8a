#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "platform/scene/handle.h"

namespace Platform {
class GameObject;
}

namespace Ostrel::Vantic {

// What a pool looks like to somebody who watches it.
struct PrefabsPoolInfo {
  int32_t ID = 0;
  std::string Name;
  Platform::Handle<Platform::GameObject> Parent;
  std::vector<Platform::Handle<Platform::GameObject>> Available;
  std::vector<Platform::Handle<Platform::GameObject>> Dispatched;
};

}  // namespace Ostrel::Vantic
