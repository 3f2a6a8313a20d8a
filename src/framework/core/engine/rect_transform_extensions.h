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

// What a rectangle covers in the world.
Platform::Rect WorldRect(const Platform::RectTransform& rectangle);

// Those that only touch don't overlap. A rectangle that is mirrored has a negative size; with
// `allowInverse` it counts as the one that it covers.
bool Overlaps(const Platform::RectTransform& a, const Platform::RectTransform& b,
              bool allowInverse = false);

// The upper and the right edge don't belong to a rectangle, so none contains itself.
bool Contains(const Platform::RectTransform& a, const Platform::RectTransform& b);

// Where a rectangle had to be moved; the values combine.
enum class ModifiedAxis : int32_t { None = 0, Horizontal = 1, Vertical = 2 };

constexpr ModifiedAxis operator|(ModifiedAxis a, ModifiedAxis b) {
  return static_cast<ModifiedAxis>(static_cast<int32_t>(a) | static_cast<int32_t>(b));
}
constexpr ModifiedAxis& operator|=(ModifiedAxis& a, ModifiedAxis b) {
  return a = a | b;
}

// Puts the rectangle at its start position, and from there as far as it takes to have all of it on
// the screen, or inside the containment rectangle if there is one. The parent and the start
// position are found out when they are not given, and the size on the screen when it was not
// measured yet.
ModifiedAxis KeepStaticRectInScreen(Platform::RectTransform* rectangle,
                                    const Platform::Camera* camera,
                                    Platform::Handle<Platform::RectTransform>& parentRect,
                                    std::optional<Platform::Vector2>& originalPosition,
                                    std::optional<Platform::Vector2>& screenDiff,
                                    const Platform::RectTransform* containmentRect);

// The same for a rectangle whose size changes.
ModifiedAxis KeepDynamicRectInScreen(Platform::RectTransform* rectangle,
                                     const Platform::Camera* camera,
                                     Platform::Handle<Platform::RectTransform>& parentRect,
                                     std::optional<Platform::Vector2>& originalPosition,
                                     const Platform::RectTransform* containmentRect);

}  // namespace Ostrel::Vantic::RectTransformExtensions
