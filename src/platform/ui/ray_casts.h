#pragma once

#include <string_view>
#include <vector>

#include "platform/frame/runtime.h"
#include "platform/math/vector.h"

namespace Platform {

class GameObject;
class Graphic;
class RayCaster;
class RectTransform;

// Keeps a list of all enabled graphics, and finds those that the pointer hits.
class RayCasts : public RuntimeSystem {
 public:
  static RayCasts& Current() { return Runtime::Current().System<RayCasts>(); }

  // Returns the graphics at a point of the screen, the topmost one first. With a ray caster, only
  // returns those of its canvas.
  std::vector<Graphic*> Cast(Vector2 screen, const RayCaster* caster = nullptr) const;
  // Returns the topmost graphic at a point of the screen, or null.
  Graphic* Topmost(Vector2 screen) const;

  // Returns why the pointer can't hit the graphic at this point, for example "it is on no canvas".
  // Empty if it can.
  static std::string_view ObstacleTo(const Graphic& graphic, Vector2 screen);

  // Called when this rectangle has replaced the object's old one.
  void FollowReplaced(const RectTransform& rectangle);

 private:
  friend class Graphic;

  void Add(Graphic& graphic);
  void Remove(Graphic& graphic);

  // A graphic and its rectangle. For most graphics, the rectangle alone quickly shows that the
  // pointer doesn't hit them.
  struct Candidate {
    const RectTransform* Rectangle;
    Graphic* Target;
  };

  std::vector<Candidate> _candidates;
};

}  // namespace Platform
