#pragma once

#include "platform/ui/sorting.h"
#include "platform/ui/ui_component.h"

namespace Platform {

// The descendants of a canvas are drawn on it. The topmost canvas of a tree covers the screen. The
// canvases inside it are drawn as parts of it, unless they have their own place in the drawing
// order.
class Canvas : public UiComponent, public Sorted {
 public:
  // Creates a root canvas that can be touched, and returns its object.
  static GameObject& Create(std::string name = "Canvas");
  // Returns the nearest enabled canvas, on the object or its ancestors, or null.
  static Canvas* Of(const GameObject& object);

  bool IsRoot() const { return &RootCanvas() == this; }
  Canvas& RootCanvas() const;

  bool OverridesSorting() const { return _overridesSorting; }
  void SetOverridesSorting(bool overrides) { _overridesSorting = overrides; }
  // The actual place in the drawing order. Canvases with the same place follow the order of the
  // tree.
  SortingPlace DrawnPlace() const;

  // Gives a root canvas the size of the screen.
  void SpanScreen();

  void OnEnabled() override { SpanScreen(); }
  void OnParentChanged() override { SpanScreen(); }
  void Describe(Fields& fields) override;

 private:
  bool _overridesSorting = false;
};

// The pointer can only hit a canvas with this component, and only while it is enabled.
class RayCaster : public UiComponent {};

}  // namespace Platform
