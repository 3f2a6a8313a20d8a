#pragma once

#include <array>
#include <memory>
#include <span>

#include "platform/picture/display_list.h"

namespace Platform {

class Sprite;

// What a component puts its look on. All places and measures are in the component's own space.
class Drawing {
 public:
  explicit Drawing(DisplayList& list) : _list(list) {}

  // Leads to pixels.
  const Affine& Place() const { return _place; }
  // From here on places are in the world's space instead, or in another one within its own.
  void EnterWorld() { _place = _world; }
  void Enter(const Affine& inner) { _place = _place * inner; }

  // What canvas groups leave of the alpha. Whatever is drawn here counts it in by itself.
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

  // A filled outline, with a rim if that has a width.
  struct Shape {
    std::span<const Vector2> Corners;
    Color Fill;
    float RimWidth = 0;
    Color Rim = {};
    // Unless it is nothing, the fill fades from the first corner on, and is gone this far away.
    Vector2 FadesWithin = {};
  };
  void Add(const Shape& shape);

  struct Letter {
    const Typeface* Face = nullptr;
    uint32_t Glyph = 0;
    float Stroke = 0;
    float Outline = 0;
    Affine Place;  // from the letter's space, in which its size is 1
    Platform::Color Color;
  };
  void Add(const Letter& letter);

  // The surface that things stand on, and on how many others it lies.
  struct Surface {
    Platform::Color Color;
    int Depth = 0;
  };
  const Surface& Ground() const { return _ground; }
  void SetGround(const Surface& ground) { _ground = ground; }
  // Texts that can hardly be told from the ground turn light or dark.
  bool KeepsTextReadable() const { return _keepsTextReadable; }
  void KeepTextReadable(bool keeps) { _keepsTextReadable = keeps; }

  // What comes next is drawn on its own.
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
