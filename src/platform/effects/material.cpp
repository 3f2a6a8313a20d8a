/*
 * Stores a shader's named values and works out how two of them change a colour. Reading a value
 * that isn't set gives a default and adds no entry. ColorChange::With lays the properties that are
 * set over an existing change, and Apply then uses the result on a single colour.
 */
#include "platform/effects/material.h"

namespace Platform {
namespace {

template <class Value>
Value Find(const Base::OrderedMap<std::string, Value>& values, std::string_view name) {
  const Value* const found = values.Find(name);
  return found ? *found : Value();
}

}  // namespace

bool ShaderProperties::HasFloat(std::string_view name) const {
  return _floats.Contains(name);
}

float ShaderProperties::GetFloat(std::string_view name) const {
  return Find(_floats, name);
}

void ShaderProperties::SetFloat(std::string_view name, float value) {
  _floats[name] = value;
}

bool ShaderProperties::HasColor(std::string_view name) const {
  return _colors.Contains(name);
}

Color ShaderProperties::GetColor(std::string_view name) const {
  return Find(_colors, name);
}

void ShaderProperties::SetColor(std::string_view name, const Color& color) {
  _colors[name] = color;
}

ColorChange ColorChange::With(const ShaderProperties* properties) const {
  ColorChange change = *this;
  if (!properties) return change;
  if (properties->HasFloat("_GrayscaleEffectAmount")) {
    change.Grey = std::clamp(properties->GetFloat("_GrayscaleEffectAmount"), 0.0F, 1.0F);
  }
  if (properties->HasColor("_Black")) change.Black = properties->GetColor("_Black");
  return change;
}

Color ColorChange::Apply(const Color& color) const {
  const float grey = 0.299F * color.R + 0.587F * color.G + 0.114F * color.B;
  const auto change = [&](float channel, float black) {
    const float shown = Lerp(channel, grey, Grey);
    // Moves 0 to the new black and leaves 1 as it is: with a black of 0.2, a channel of 0.5
    // becomes 0.5 + 0.5 * 0.2 = 0.6.
    return shown + (1 - shown) * black;
  };
  return {change(color.R, Black.R), change(color.G, Black.G), change(color.B, Black.B), color.A};
}

std::shared_ptr<Material> Material::Copy() const {
  auto copy = std::make_shared<Material>(Name());
  copy->_mainTexture = _mainTexture;
  // The cast limits the assignment to the properties. The texture is shared with the copy.
  static_cast<ShaderProperties&>(*copy) = *this;
  return copy;
}

}  // namespace Platform
