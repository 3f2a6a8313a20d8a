#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "base/ordered_map.h"
#include "platform/effects/asset.h"
#include "platform/math/vector.h"

namespace Platform {

class Texture;

// Named numbers and colours for a shader. What was never set is 0, or white.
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

// What the properties "_GrayscaleEffectAmount" and "_Black" do to a picture's colours. Others
// change nothing.
struct ColorChange {
  float Grey = 0;           // from 0 to 1
  Color Black{0, 0, 0, 1};  // what black becomes

  // As far as they are set.
  ColorChange With(const ShaderProperties* properties) const;
  Color Of(const Color& color) const;
  bool operator==(const ColorChange&) const = default;
};

// Shared by all who show something with it, until one takes a copy of its own. It is named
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
