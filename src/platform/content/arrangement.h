#pragma once

#include <unordered_set>

namespace Platform {

class GameObject;
class Scene;

// The objects whose places a scene leaves open.
using UnplacedObjects = std::unordered_set<GameObject*>;

// Implemented by components whose parts belong into certain places, such as the content of a scroll
// view into its viewport. Asked once for each tree that is read, after all parts were made and the
// component's own rectangle has its size. Whoever places an object takes it out of `open`:
//
//   if (open.erase(&_content->Object())) _content->Object().SetParent(&_viewport->Object(), false);
class IArranger {
 public:
  virtual ~IArranger() = default;
  virtual void Arrange(UnplacedObjects& open) = 0;
};

// Gives every rectangle that is left its own part of its parent, so that none covers another one.
void Arrange(const Scene& scene, UnplacedObjects open);

}  // namespace Platform
