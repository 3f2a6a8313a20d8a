#pragma once

#include <array>
#include <memory>
#include <span>

#include "platform/picture/display_list.h"

namespace Platform {

class Sprite;

// Adds what a component draws to a display list. All positions and measures are in the component's
// own space.
class Drawing {
 public:
  explicit Drawing(DisplayList& list) : _list(list) {}

  // Maps the current space to pixels.
  const Affine& Place() const { return _place; }
  // Everything that is added later is in world space.
  void EnterWorld() { _place = _world; }
  // Everything that is added later is in a space inside the current one. `inner` maps it to the
  // current space.
  void Enter(const Affine& inner) { _place = _place * inner; }

  // The combined alpha of all canvas groups that affect the component. The Add functions apply it.
  float Alpha() const { return _alpha; }

  struct Box {
    Rect Area;
    Color Top;
    Color Bottom;
    float Radius = 0;
    float RimWidth = 0;
    Color Rim = {};
    float Shadow = 0;
    float Drop = 0;
    float Light = 0;
    float Lip = 0;
    float Line = 0;
    float Alpha = 1;
  };
  void Add(const Box& box);
  void Add(const Rect& area, const Color& color) {
    Add(Box{.Area = area,
            .Top = {color.R, color.G, color.B, 1},
            .Bottom = {color.R, color.G, color.B, 1},
            .Alpha = color.A});
  }

  struct Picture {
    Rect Area;
    std::shared_ptr<const Platform::Texture> Texture;
    Rect Part;
    Color Tint = {};
    ColorChange Change = {};
  };
  void Add(const Picture& picture);
  void Add(const Sprite& sprite, const Rect& area, const Color& tint, const ColorChange& change);

  // A filled polygon, with a rim if RimWidth is greater than 0.
  struct Shape {
    std::span<const Vector2> Corners;
    Color Fill;
    float RimWidth = 0;
    Color Rim = {};
    // The radii of an ellipse around the first corner, in which the fill fades out. Zero if it
    // doesn't fade.
    Vector2 FadesWithin = {};
  };
  void Add(const Shape& shape);

  // The stroke and the outline are relative to the letter's size.
  struct Letter {
    const Typeface* Face = nullptr;
    uint32_t Glyph = 0;
    float Stroke = 0;
    float Outline = 0;
    Affine Place;  // maps the letter's own space, in which its size is 1, to the current space
    Platform::Color Color;
  };
  void Add(const Letter& letter);

  // The surface on which a component is drawn, such as a card. Depth is the number of surfaces
  // below this one.
  struct Surface {
    Platform::Color Color;
    int Depth = 0;
  };
  const Surface& Ground() const { return _ground; }
  void SetGround(const Surface& ground) { _ground = ground; }
  // Whether texts that hardly differ from their background get a light or dark colour instead of
  // their own.
  bool KeepsTextReadable() const { return _keepsTextReadable; }
  void KeepTextReadable(bool keeps) { _keepsTextReadable = keeps; }

  // Letters that are added later belong to a new text.
  void EndText() { _isTextOpen = false; }

 private:
  friend class ScreenLister;

  template <class What>
  void AddItem(What&& what) {
    _list.Items.push_back({_clip, std::forward<What>(what)});
    _isTextOpen = false;
  }

  DisplayList& _list;
  Affine _place;
  float _alpha = 1;
  int32_t _clip = -1;
  bool _isTextOpen = false;
  Affine _world;
  Surface _ground;
  bool _keepsTextReadable = false;
};

}  // namespace Platform
