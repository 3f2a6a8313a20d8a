#include "platform/effects/renderer.h"

#include "platform/fields/fields.h"

namespace Platform {

ColorChange Renderer::Change() const {
  return ColorChange().With(_sharedMaterial.get()).With(&_properties);
}

void Renderer::Describe(Fields& fields) {
  Component::Describe(fields);
  fields(FIELDS(_sharedMaterial, _sortingLayerId, _sortingOrder));
}

}  // namespace Platform
