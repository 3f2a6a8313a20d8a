/*
 * Declares short forms for common tweens and defines the templates among them, which work with any
 * class that has the right getter and setter. The tweens begin from the value that they find then.
 * Alpha exists for a CanvasGroup and for coloured classes, and the argument's type picks the
 * overload.
 */
#pragma once

#include "platform/animation/tween.h"

namespace Platform {

class CanvasGroup;
class RectTransform;
class Transform;

// Common tweens from the current value to an end value.
namespace Tweens {

Tween Position(Transform& transform, const Vector3& end, float seconds);
Tween LocalPosition(Transform& transform, const Vector3& end, float seconds);
Tween Rotation(Transform& transform, float degrees, float seconds);  // about the view axis
Tween Scale(Transform& transform, const Vector3& end, float seconds);
Tween Scale(Transform& transform, float end, float seconds);  // the same on all axes
Tween ScaleX(Transform& transform, float end, float seconds);
Tween ScaleY(Transform& transform, float end, float seconds);

Tween AnchoredPosition(RectTransform& rectangle, Vector2 end, float seconds);
Tween AnchoredX(RectTransform& rectangle, float end, float seconds);
Tween AnchoredY(RectTransform& rectangle, float end, float seconds);
Tween Size(RectTransform& rectangle, Vector2 end, float seconds);

Tween Alpha(CanvasGroup& group, float end, float seconds);

// For all classes with a colour.
template <class Graphic>
concept Colored = requires(Graphic& graphic) {
  graphic.SetColor(graphic.Color());
};

template <Colored Graphic>
Tween Color(Graphic& graphic, const Platform::Color& end, float seconds) {
  return Tween::Property(graphic, &Graphic::Color, &Graphic::SetColor, end, seconds);
}

template <Colored Graphic>
Tween Alpha(Graphic& graphic, float end, float seconds) {
  return Tween::Property(
      graphic, [](const Graphic& from) { return from.Color().A; },
      [](Graphic& to, float alpha) {
        // Takes the present colour, so that other channels set meanwhile by other code survive.
        // The qualifier is needed, since Color alone names the function above.
        Platform::Color color = to.Color();
        color.A = alpha;
        to.SetColor(color);
      },
      end, seconds);
}

// Steps of an integer property are rounded: from 0 to 10, a progress of 0.26 shows 3 characters.
// To reveal a text from nothing, set the count to 0 first.
template <class Text>
Tween VisibleCharacters(Text& text, int end, float seconds) {
  return Tween::Property(text, &Text::VisibleCharacters, &Text::SetVisibleCharacters, end, seconds);
}

}  // namespace Tweens
}  // namespace Platform
