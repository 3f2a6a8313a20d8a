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

// Knows all graphics at work and which of them the pointer hits.
class RayCasts : public RuntimeSystem {
 public:
  static RayCasts& Current() { return Runtime::Current().System<RayCasts>(); }

  // The graphics at a point of the screen, the one drawn last first. With a ray caster only those
  // of its own canvas.
  std::vector<Graphic*> Cast(Vector2 screen, const RayCaster* caster = nullptr) const;
  // The first of them, null when there is none.
  Graphic* Topmost(Vector2 screen) const;

  // Why the pointer can't hit the graphic where it is: "its canvas has no ray caster". Empty when
  // it can.
  static std::string_view ObstacleTo(const Graphic& graphic, Vector2 screen);

  // A new one has taken the place of the object's old rectangle.
  void FollowReplaced(const RectTransform& rectangle);

 private:
  friend class Graphic;

  void Add(Graphic& graphic);
  void Remove(Graphic& graphic);

  // The rectangles stand beside their graphics, for most of them are not hit and decide alone.
  struct Candidate {
    const RectTransform* Rectangle;
    Graphic* Target;
  };

  std::vector<Candidate> _candidates;
};

}  // namespace Platform
