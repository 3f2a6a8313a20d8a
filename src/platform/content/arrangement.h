#pragma once

#include "platform/content/open_parts.h"

namespace Platform {

class Scene;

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
void Arrange(const Scene& scene, OpenParts open);

}  // namespace Platform
