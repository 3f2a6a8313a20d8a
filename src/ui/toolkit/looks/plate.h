#pragma once

#include "platform/theme/theme.h"
#include "platform/ui/graphic.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Platform {
class Image;
}

namespace Brannick::Ui {

// A surface with round corners, its colours running from the top to the bottom, with the edges that
// the things of this game have. The graphic's own colour tints it. One with a look has the theme's
// colours for it, whatever its shade is.
class Plate : public Platform::Graphic {
 public:
  void SetShade(const Platform::Shade& shade) {
    _look = Platform::ButtonLook::Auto;
    _shade = shade;
  }
  void SetRim(const Platform::HexColor& rim) { _rim = rim; }
  // The filled part of a bar always has room for its round ends, unless the bar is empty.
  void SetFillsBar() { _fillsBar = true; }

  void Draw(Platform::Drawing& drawing) const override;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::ButtonLook _look = Platform::ButtonLook::Auto;
  Platform::Shade _shade{{{0.227F, 0.275F, 0.471F, 1}}, {{0.173F, 0.212F, 0.38F, 1}}};
  Platform::HexColor _rim{{0.106F, 0.086F, 0.188F, 1}};
  float _rimWidth = 3;
  float _radius = 17;
  float _line = 0;    // faint, within the rim
  float _light = 0;   // along the top
  float _lip = 0;     // darker, along the bottom
  float _drop = 0;    // a hard shadow below
  float _shadow = 0;  // a soft one around

  // At run time.
  bool _fillsBar = false;
};

// Rays from a point, as far as the rectangle reaches, or fading on the way to its edge. They turn
// slowly if they have a speed.
class Rays : public Platform::Graphic {
 public:
  void Draw(Platform::Drawing& drawing) const override;
  bool StaysInside() const override { return true; }
  void Describe(Platform::Fields& fields) override;

 private:
  double Turn() const;
  void DrawFading(Platform::Drawing& drawing) const;

  int32_t _count = 12;
  Platform::Vector2 _center{0.5F, 0.5F};  // in parts of the rectangle
  float _degreesPerSecond = 0;
  bool _fades = false;
};

// Shows one of the five elements, by the numbers of `HeroColor`: in the colours of a plate, and as
// a sign. After them comes a grey one, for heroes whom the player doesn't have.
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
