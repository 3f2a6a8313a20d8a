/*
 * Sets up the scene of a UI test: a screen and a canvas of the same size, and objects that are
 * placed on it by their rectangles.
 */
#include "ui_fixture.h"

#include "platform/device/host.h"
#include "platform/ui/screen_view.h"

namespace Platform {

UiFixture::UiFixture() : _canvas(Canvas::Create()) {
  Host::Current().Device().Screen.Resize(1000, 1000);
  ScreenView::Current().SetCanvasSize({1000, 1000});
}

GameObject& UiFixture::Make(std::string name, const Rect& place, GameObject* parent) {
  GameObject& object = GameObject::Create(std::move(name), parent ? parent : &_canvas);
  RectTransform& rectangle = *object.Transform().AsRectangle();
  rectangle.SetSize(place.Size());
  // The rectangle {100, 100, 20, 20} gives a size of 20 by 20 and the position 110, 110.
  rectangle.SetAnchoredPosition(place.Center());
  return object;
}

Button& UiFixture::MakeButton(std::string name, const Rect& place, GameObject* parent) {
  GameObject& object = Make(std::move(name), place, parent);
  object.Add<Graphic>();
  return object.Add<Button>();
}

}  // namespace Platform
