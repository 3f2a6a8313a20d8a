#pragma once

#include "platform/ui/sorting.h"
#include "platform/ui/ui_component.h"

namespace Platform {

// Whatever is below it is drawn on it. The topmost canvas of a tree spans the screen; those below
// are drawn as a part of it, unless they have a place of their own in the drawing order.
class Canvas : public UiComponent, public Sorted {
 public:
  // The object of a new root canvas that can be touched.
  static GameObject& Create(std::string name = "Canvas");
  // The nearest one at work, on the object or above it; null when there is none.
  static Canvas* Of(const GameObject& object);

  bool IsRoot() const { return &RootCanvas() == this; }
  Canvas& RootCanvas() const;

  bool OverridesSorting() const { return _overridesSorting; }
  void SetOverridesSorting(bool overrides) { _overridesSorting = overrides; }
  // Where it is really drawn. Those with the same place follow the order of the tree.
  SortingPlace DrawnPlace() const;

  // A root canvas takes on the size of the screen.
  void SpanScreen();

  void OnEnabled() override { SpanScreen(); }
  void OnParentChanged() override { SpanScreen(); }
  void Describe(Fields& fields) override;

 private:
  bool _overridesSorting = false;
};

// Lets a canvas be hit by the pointer, as long as it is enabled.
class RayCaster : public UiComponent {};

}  // namespace Platform
