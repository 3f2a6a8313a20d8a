#include "platform/ui/sorting.h"

#include <algorithm>

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"

namespace Platform {
namespace {

const Registered<SortingGroup> registered;

constexpr int kScreenLayerCount = 20;

}  // namespace

SortingLayers::SortingLayers() : _names{"Default"} {
  for (int i = 1; i <= kScreenLayerCount; ++i)
    _names.push_back("UI-" + std::to_string(i));
  _names.insert(_names.end(), {"Tutorial", "LoadingScreen"});
}

int SortingLayers::IdOf(std::string_view name) const {
  const auto found = std::ranges::find(_names, name);
  return found == _names.end() ? 0 : static_cast<int>(found - _names.begin());
}

void Sorted::SetSortingLayerName(std::string_view name) {
  _sortingLayerId = SortingLayers::Current().IdOf(name);
}

void SortingGroup::Describe(Fields& fields) {
  Component::Describe(fields);
  fields(FIELDS(_sortingLayerId, _sortingOrder));
}

}  // namespace Platform
