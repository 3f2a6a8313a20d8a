#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <variant>
#include <vector>

#include "platform/effects/material.h"
#include "platform/math/affine.h"

namespace Platform {

class Texture;
class Typeface;

// A rectangle with rounded corners and a colour gradient from top to bottom.
struct DrawnBox {
  Affine Place;  // maps the box's own space to pixels
  Rect Area;     // in the box's own space, like the other measures
  float Radius = 0;
  Color Top;
  Color Bottom;
  float RimWidth = 0;  // the rim lies inside the area
  Color Rim;
  float Shadow = 0;  // how far the soft shadow reaches
  float Drop = 0;    // how far the hard shadow lies below the box
  // The next three fields are the widths of lines inside the rim: a bright one at the top, a dark
  // one at the bottom, and a faint one all around.
  float Light = 0;
  float Lip = 0;
  float Line = 0;
  float Alpha = 1;  // of the whole box

  bool operator==(const DrawnBox&) const = default;
};

// A part of a texture, stretched to an area.
struct DrawnPicture {
  Affine Place;
  Rect Area;
  std::shared_ptr<const Platform::Texture> Texture;
  Rect Part;  // in pixels of the texture
  Color Tint;
  ColorChange Change;

  bool operator==(const DrawnPicture&) const = default;
};

// A filled polygon, with a rim if RimWidth is greater than 0.
struct DrawnShape {
  std::vector<Vector2> Corners;  // in pixels
  Color Fill;
  float RimWidth = 0;
  Color Rim;
  // If set, the fill fades out from the centre of an ellipse to its edge. This matrix maps the unit
  // circle to the ellipse, in pixels.
  std::optional<Affine> Fades;

  bool operator==(const DrawnShape&) const = default;
};

// A range of the display list's letters.
struct DrawnText {
  uint32_t First = 0;
  uint32_t Count = 0;

  bool operator==(const DrawnText&) const = default;
};

struct DrawnLetter {
  const Typeface* Face = nullptr;
  uint32_t Glyph = 0;
  float Stroke = 0;   // added to the thickness of the letter's lines, relative to its size
  float Outline = 0;  // how far the outline reaches beyond the letter, relative to its size
  Affine Place;       // maps the letter's own space, in which its size is 1, to pixels
  Platform::Color Color;

  bool operator==(const DrawnLetter&) const = default;
};

// A rectangle, possibly rotated. Everything outside it is cut off.
struct DrawnClip {
  int32_t Outer = -1;  // index of another clip that applies as well, or -1
  std::array<Vector2, 4> Corners;

  bool IsUpright() const { return Corners[0].X == Corners[1].X && Corners[1].Y == Corners[2].Y; }
  bool operator==(const DrawnClip&) const = default;
};

// Everything that a frame shows, in drawing order. Pixels are counted from the upper left corner,
// to the right and downwards. A graphics card could also draw this list.
struct DisplayList {
  struct Item {
    int32_t Clip = -1;
    std::variant<DrawnBox, DrawnPicture, DrawnShape, DrawnText> What;

    bool operator==(const Item&) const = default;
  };

  int Width = 0;
  int Height = 0;
  Color Background{0, 0, 0, 1};
  std::vector<Item> Items;
  std::vector<DrawnLetter> Letters;
  std::vector<DrawnClip> Clips;

  bool operator==(const DisplayList&) const = default;
};

}  // namespace Platform
