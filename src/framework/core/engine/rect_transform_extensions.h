#pragma once

#include <cstdint>
#include <optional>

#include "platform/math/vector.h"
#include "platform/scene/handle.h"

namespace Platform {
class Camera;
class RectTransform;
}  // namespace Platform

namespace Ostrel::Vantic::RectTransformExtensions {

// Returns the area that the rectangle covers, in world coordinates.
Platform::Rect WorldRect(const Platform::RectTransform& rectangle);

// Rectangles that only touch don't overlap. With `allowInverse`, a mirrored rectangle, which has a
// negative size, counts as the area that it covers.
bool Overlaps(const Platform::RectTransform& a, const Platform::RectTransform& b,
              bool allowInverse = false);

// Returns true if `b` lies inside `a` and doesn't touch its upper or right edge.
bool Contains(const Platform::RectTransform& a, const Platform::RectTransform& b);

// The axes on which a rectangle had to be moved. The values can be combined.
enum class ModifiedAxis : int32_t { None = 0, Horizontal = 1, Vertical = 2 };

constexpr ModifiedAxis operator|(ModifiedAxis a, ModifiedAxis b) {
  return static_cast<ModifiedAxis>(static_cast<int32_t>(a) | static_cast<int32_t>(b));
}
constexpr ModifiedAxis& operator|=(ModifiedAxis& a, ModifiedAxis b) {
  return a = a | b;
}

// Moves the rectangle to its original position, and from there just far enough to fit into the
// screen, or into the containment rectangle if there is one. The first call fills in `parentRect`,
// `originalPosition` and `screenDiff` (half the rectangle's size on the screen), and later calls
// reuse them.
ModifiedAxis KeepStaticRectInScreen(Platform::RectTransform* rectangle,
                                    const Platform::Camera* camera,
                                    Platform::Handle<Platform::RectTransform>& parentRect,
                                    std::optional<Platform::Vector2>& originalPosition,
                                    std::optional<Platform::Vector2>& screenDiff,
                                    const Platform::RectTransform* containmentRect);

// Like KeepStaticRectInScreen, but for a rectangle whose size changes.
ModifiedAxis KeepDynamicRectInScreen(Platform::RectTransform* rectangle,
                                     const Platform::Camera* camera,
                                     Platform::Handle<Platform::RectTransform>& parentRect,
                                     std::optional<Platform::Vector2>& originalPosition,
                                     const Platform::RectTransform* containmentRect);

}  // namespace Ostrel::Vantic::RectTransformExtensions
