#pragma once

#include <compare>
#include <string>
#include <string_view>
#include <vector>

#include "platform/frame/runtime.h"
#include "platform/scene/component.h"

namespace Platform {

// The named layers in which things are drawn, the lowest first. A layer's id is its index.
class SortingLayers : public RuntimeSystem {
 public:
  static SortingLayers& Current() { return Runtime::Current().System<SortingLayers>(); }

  // Creates "Default", "UI-1" to "UI-20", and the layers above all screens.
  SortingLayers();

  // Returns 0, the default layer, if there is no layer with this name.
  int IdOf(std::string_view name) const;

 private:
  std::vector<std::string> _names;
};

// A place in the drawing order. Places that are drawn later compare greater.
struct SortingPlace {
  int LayerId = 0;
  int Order = 0;

  auto operator<=>(const SortingPlace&) const = default;
};

// The common base class of canvases, sorting groups and renderers.
class Sorted {
 public:
  int SortingLayerId() const { return _sortingLayerId; }
  void SetSortingLayerId(int id) { _sortingLayerId = id; }
  void SetSortingLayerName(std::string_view name);
  int SortingOrder() const { return _sortingOrder; }
  void SetSortingOrder(int order) { _sortingOrder = order; }
  SortingPlace OwnPlace() const { return {_sortingLayerId, _sortingOrder}; }

 protected:
  Sorted() = default;
  ~Sorted() = default;

  int _sortingLayerId = 0;
  int _sortingOrder = 0;
};

// Draws all renderers of its object and descendants together, at the group's own place in the
// drawing order.
class SortingGroup : public Component, public Sorted {
 public:
  void Describe(Fields& fields) override;
};

}  // namespace Platform
