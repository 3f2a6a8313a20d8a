#include "platform/effects/renderer.h"

#include "platform/fields/fields.h"

namespace Platform {

Platform::Material& Renderer::Material() {
  if (!_ownMaterial) {
    _ownMaterial =
        _sharedMaterial ? _sharedMaterial->Copy() : std::make_shared<Platform::Material>();
    _sharedMaterial = _ownMaterial;
  }
  return *_ownMaterial;
}

ColorChange Renderer::Change() const {
  return ColorChange().With(_sharedMaterial.get()).With(&_properties);
}

void Renderer::Describe(Fields& fields) {
  Component::Describe(fields);
  fields(FIELDS(_sharedMaterial, _sortingLayerId, _sortingOrder));
}

}  // namespace Platform
