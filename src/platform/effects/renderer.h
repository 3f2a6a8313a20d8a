#pragma once

#include <memory>

#include "platform/effects/material.h"
#include "platform/scene/component.h"
#include "platform/ui/sorting.h"

namespace Platform {

class Drawing;

// The base class of components that are drawn in the world, not on a canvas.
class Renderer : public Component, public Sorted {
 public:
  const std::shared_ptr<Platform::Material>& SharedMaterial() const { return _sharedMaterial; }

  // Properties that override those of the material for this renderer only.
  const ShaderProperties& Properties() const { return _properties; }
  void SetProperties(ShaderProperties properties) { _properties = std::move(properties); }

  // Adds the renderer's look to the drawing.
  virtual void Draw(Drawing& /*drawing*/) const {}

  void Describe(Fields& fields) override;

 protected:
  // Returns the colour change that results from the properties of the material and of the renderer.
  // The renderer's own properties take precedence.
  ColorChange Change() const;

 private:
  std::shared_ptr<Platform::Material> _sharedMaterial;
  ShaderProperties _properties;
};

}  // namespace Platform
