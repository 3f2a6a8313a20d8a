#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "base/ordered_map.h"
#include "platform/effects/asset.h"
#include "platform/math/vector.h"

namespace Platform {

class Texture;

// Named numbers and colours for a shader. Values that were never set are 0 or white.
class ShaderProperties {
 public:
  bool HasFloat(std::string_view name) const;
  float GetFloat(std::string_view name) const;
  void SetFloat(std::string_view name, float value);
  bool HasColor(std::string_view name) const;
  Color GetColor(std::string_view name) const;
  void SetColor(std::string_view name, const Color& color);

 private:
  Base::OrderedMap<std::string, float> _floats;
  Base::OrderedMap<std::string, Color> _colors;
};

// How the properties "_GrayscaleEffectAmount" and "_Black" change a picture's colours. Other
// properties have no effect.
struct ColorChange {
  float Grey = 0;           // from 0 to 1
  Color Black{0, 0, 0, 1};  // the colour that replaces black

  // Returns a copy in which the given properties, if they are set, replace the old values.
  ColorChange With(const ShaderProperties* properties) const;
  Color Apply(const Color& color) const;
  bool operator==(const ColorChange&) const = default;
};

// A shader with its properties. All its users share it, until one of them takes a copy. It is named
// after its shader, so that a layout can say `_material: "UI/Greyscale"`.
class Material : public Asset, public ShaderProperties {
 public:
  Material() = default;
  explicit Material(std::string shader) : Asset(std::move(shader)) {}
  std::shared_ptr<Material> Copy() const;

  const std::shared_ptr<Texture>& MainTexture() const { return _mainTexture; }
  void SetMainTexture(std::shared_ptr<Texture> texture) { _mainTexture = std::move(texture); }

 private:
  std::shared_ptr<Texture> _mainTexture;
};

}  // namespace Platform
