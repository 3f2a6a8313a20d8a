#pragma once

#include "platform/theme/theme.h"
#include "platform/ui/graphic.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Platform {
class Image;
}

namespace Brannick::Ui {

// A surface with round corners, a gradient from top to bottom, and the edges that are typical of
// this game. The graphic's own colour tints it. If `_look` is set, the theme's colours for that
// look replace `_shade`.
class Plate : public Platform::Graphic {
 public:
  void SetShade(const Platform::Shade& shade) {
    _look = Platform::ButtonLook::Auto;
    _shade = shade;
  }
  void SetRim(const Platform::HexColor& rim) { _rim = rim; }
  // Makes this plate the filled part of a bar. Unless the bar is empty, the plate is then always
  // wide enough for its round ends.
  void SetFillsBar() { _fillsBar = true; }

  void Draw(Platform::Drawing& drawing) const override;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::ButtonLook _look = Platform::ButtonLook::Auto;
  Platform::Shade _shade{{{0.227F, 0.275F, 0.471F, 1}}, {{0.173F, 0.212F, 0.38F, 1}}};
  Platform::HexColor _rim{{0.106F, 0.086F, 0.188F, 1}};
  float _rimWidth = 3;
  float _radius = 17;
  float _line = 0;    // a faint line within the rim
  float _light = 0;   // a light edge along the top
  float _lip = 0;     // a darker edge along the bottom
  float _drop = 0;    // a hard shadow below
  float _shadow = 0;  // a soft shadow around the plate

  // Set at run time, not by layouts.
  bool _fillsBar = false;
};

// Rays from a point to the edge of the rectangle, which can fade on the way. They turn slowly if
// they have a speed.
class Rays : public Platform::Graphic {
 public:
  void Draw(Platform::Drawing& drawing) const override;
  bool StaysInside() const override { return true; }
  void Describe(Platform::Fields& fields) override;

 private:
  double Turn() const;
  void DrawFading(Platform::Drawing& drawing) const;

  int32_t _count = 12;
  Platform::Vector2 _center{0.5F, 0.5F};  // as fractions of the rectangle's size
  float _degreesPerSecond = 0;
  bool _fades = false;
};

// Shows one of the five elements by the colours of a plate and by a sign. The states are numbered
// as in `HeroColor`. One more state is grey, for heroes whom the player doesn't have.
class ElementLook : public BasicMultiSwitch {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void SetStateInternal(int oldValue, int newValue, Mode) override;

 private:
  Platform::Handle<Plate> _plate;
  Platform::Handle<Platform::Image> _sign;
};

}  // namespace Brannick::Ui
