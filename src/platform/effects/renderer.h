#pragma once

#include <memory>

#include "platform/effects/material.h"
#include "platform/scene/component.h"
#include "platform/ui/sorting.h"

namespace Platform {

class Drawing;

// The base of what is drawn in the world, as opposed to a canvas.
class Renderer : public Component, public Sorted {
 public:
  const std::shared_ptr<Platform::Material>& SharedMaterial() const { return _sharedMaterial; }
  // A copy of its own from the first time on that it is asked for.
  Platform::Material& Material();

  // What this renderer alone shows differently from its shared material.
  const ShaderProperties& Properties() const { return _properties; }
  void SetProperties(ShaderProperties properties) { _properties = std::move(properties); }

  // Puts its look on the drawing.
  virtual void Draw(Drawing& /*drawing*/) const {}

  void Describe(Fields& fields) override;

 protected:
  // Its own properties count before those of the material.
  ColorChange Change() const;

 private:
  std::shared_ptr<Platform::Material> _sharedMaterial;
  std::shared_ptr<Platform::Material> _ownMaterial;
  ShaderProperties _properties;
};

}  // namespace Platform
