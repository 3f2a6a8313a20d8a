#pragma once

#include <memory>

#include "platform/ui/ui_component.h"

namespace Platform {

class Drawing;
class Material;
class Tween;

// Whatever is seen on a canvas, or only touched; by itself a rectangle of one colour. The pointer
// hits it where its canvas has a ray caster.
class Graphic : public UiComponent {
 public:
  Graphic();
  ~Graphic() override;

  const Platform::Color& Color() const { return _color; }
  void SetColor(const Platform::Color& color) { _color = color; }
  float Alpha() const { return _color.A; }
  void SetAlpha(float alpha) { _color.A = alpha; }

  const std::shared_ptr<Platform::Material>& Material() const { return _material; }
  void SetMaterial(std::shared_ptr<Platform::Material> material) {
    _material = std::move(material);
  }

  bool IsRayCastTarget() const { return _isRayCastTarget; }
  void SetRayCastTarget(bool isTarget) { _isRayCastTarget = isTarget; }
  // Whether it is there for the pointer at a point of its rectangle.
  virtual bool IsHitAt(Vector2 /*point*/) const { return true; }

  // The colour that controls lay over its own one to show their state.
  const Platform::Color& Tint() const { return _tint; }
  void CrossFadeColor(const Platform::Color& tint, float seconds, bool ignoresTimeScale,
                      bool usesAlpha);
  void CrossFadeAlpha(float alpha, float seconds, bool ignoresTimeScale);

  // Its own colour with the tint.
  Platform::Color DrawnColor() const { return _color * _tint; }
  // What is really seen, with the canvas groups too.
  Platform::Color ShownColor() const;
  virtual bool IsVisible() const { return true; }
  // Whether its look ends with its rectangle, so that it needn't be drawn when that is out of view.
  virtual bool StaysInside() const { return false; }
  // Puts its look on the drawing, which counts in the canvas groups by itself.
  virtual void Draw(Drawing& drawing) const;

  // As large as what it shows was drawn.
  virtual void SetNativeSize() {}

  // Whoever overrides these calls them too.
  void OnEnabled() override;
  void OnDisabled() override;
  void Describe(Fields& fields) override;

 private:
  friend class RayCasts;

  void SetTint(const Platform::Color& tint) { _tint = tint; }

  Platform::Color _color;
  std::shared_ptr<Platform::Material> _material;
  bool _isRayCastTarget = true;

  Platform::Color _tint;
  std::unique_ptr<Tween> _fade;
  int32_t _place = -1;  // among those at work
};

// Takes touches and shows nothing.
class InvisibleGraphic : public Graphic {
 public:
  bool IsVisible() const override { return false; }
};

}  // namespace Platform
