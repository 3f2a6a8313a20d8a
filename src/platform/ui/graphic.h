#pragma once

#include <memory>

#include "platform/ui/ui_component.h"

namespace Platform {

class Drawing;
class Material;
class Tween;

// The base class of everything that is visible on a canvas, or can be touched there. By itself, it
// is a rectangle of one colour. The pointer can hit it if its canvas has a ray caster.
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
  // Whether the pointer hits the graphic at this point of its rectangle.
  virtual bool IsHitAt(Vector2 /*point*/) const { return true; }

  // The graphic's own colour is multiplied by this colour. Controls use it to show their state.
  const Platform::Color& Tint() const { return _tint; }
  void CrossFadeColor(const Platform::Color& tint, float seconds, bool ignoresTimeScale,
                      bool usesAlpha);
  void CrossFadeAlpha(float alpha, float seconds, bool ignoresTimeScale);

  // The graphic's own colour, multiplied by its tint.
  Platform::Color DrawnColor() const { return _color * _tint; }
  // The colour that is really visible, which includes the alpha of the canvas groups.
  Platform::Color ShownColor() const;
  virtual bool IsVisible() const { return true; }
  // Whether nothing is drawn outside the rectangle. Such graphics are skipped while the rectangle
  // is out of view.
  virtual bool StaysInside() const { return false; }
  // Adds the graphic to the drawing, which applies the alpha of the canvas groups.
  virtual void Draw(Drawing& drawing) const;

  // Gives the rectangle the original size of its picture.
  virtual void SetNativeSize() {}

  // Overrides of this function and the next two must also call the base version.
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
  int32_t _place = -1;  // index in RayCasts, or -1
};

// Takes touches and shows nothing.
class InvisibleGraphic : public Graphic {
 public:
  bool IsVisible() const override { return false; }
};

}  // namespace Platform
