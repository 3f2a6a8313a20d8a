#include "ui/toolkit/looks/shared_material_setter.h"

#include "platform/effects/renderer.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"

namespace Brannick::Ui {

namespace {

const Platform::Registered<SharedMaterialSetterColor, Platform::Renderer> registered;

}  // namespace

void SharedMaterialSetterColor::CustomAwake() {
  ExtendedBehaviour::CustomAwake();
  if (_setOnAwakeDefaultValue) SetPropertyValue(_propertyDefaultValue);
}

void SharedMaterialSetterColor::SetPropertyValue(const Platform::Color& value) const {
  for (const auto& renderer : _renderers) {
    if (!renderer) continue;
    auto properties = renderer->Properties();
    properties.SetColor(_propertyName, value);
    renderer->SetProperties(std::move(properties));
  }
}

void SharedMaterialSetterColor::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields.Optional(FIELDS(_renderers));
  fields(FIELDS(_propertyName, _setOnAwakeDefaultValue, _propertyDefaultValue));
}

}  // namespace Brannick::Ui
