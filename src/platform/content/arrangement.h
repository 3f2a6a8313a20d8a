#pragma once

#include "platform/content/open_parts.h"

namespace Platform {

class Scene;

// Implemented by components that know where their parts belong, such as a scroll view, whose
// content belongs in its viewport. Arrange is called once for each tree that is read, after all
// parts were created and the component's own rectangle has got its size. It must remove the objects
// that it places from `open`:
//
//   if (open.erase(&_content->Object())) _content->Object().SetParent(&_viewport->Object(), false);
class IArranger {
 public:
  virtual ~IArranger() = default;
  virtual void Arrange(UnplacedObjects& open) = 0;
};

// Places all rectangles whose positions are still open. Those that get the usual position of a
// title or of a button that closes the screen are removed from `open`. The others share the area of
// their parent.
void Arrange(const Scene& scene, OpenParts& open);

}  // namespace Platform
