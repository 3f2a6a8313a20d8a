#pragma once

#include "platform/effects/png.h"
#include "platform/picture/display_list.h"
#include "platform/picture/picture_cache.h"

namespace Platform {

// Draws display lists. Needs no graphics card, and draws the same on every machine. Letters, boxes
// and scaled pictures are made once and kept as long as they are used.
class Painter {
 public:
  void Paint(const DisplayList& list);

  // What was painted last: rows of BytesInRow, four bytes a pixel, which are blue, green, red and
  // one without meaning.
  const uint8_t* Pixels() const;
  int Width() const { return _surface ? cairo_image_surface_get_width(_surface.get()) : 0; }
  int Height() const { return _surface ? cairo_image_surface_get_height(_surface.get()) : 0; }
  int BytesInRow() const { return _surface ? cairo_image_surface_get_stride(_surface.get()) : 0; }
  Bitmap Image() const;

 private:
  // In pixels.
  struct Window {
    int Left = 0;
    int Top = 0;
    int Right = 0;
    int Bottom = 0;

    int Width() const { return Right - Left; }
    int Height() const { return Bottom - Top; }
    bool Misses(const Window& other) const {
      return Left >= other.Right || other.Left >= Right || Top >= other.Bottom ||
             other.Top >= Bottom;
    }
  };
  using SurfaceKey = CacheKey<20>;

  static Window Round(const Affine& place, const Rect& area);
  void Resize(int width, int height);
  void Cut(int32_t clip);
  void Draw(const DrawnBox& box);
  void Draw(const DrawnPicture& picture);
  void Draw(const DrawnShape& shape);
  void Draw(const DrawnText& text);
  void Draw(const DrawnLetter& letter);
  const Surface& Scaled(const DrawnPicture& picture, int width, int height);
  const Surface& Colored(const DrawnPicture& picture, int width, int height);
  void Put(const Surface& surface, int left, int top, float alpha);
  void Blend(const LetterMask& mask, Window place, const Color& color);
  void BlendAskew(const LetterMask& mask, Window place, const Color& color);

  const DisplayList* _list = nullptr;  // at work
  Surface _surface;
  SurfaceContext _context;
  int32_t _clip = -1;
  Window _window;            // that the clips leave open
  bool _isCutAskew = false;  // so that the window is not all that counts
  PictureCache<CacheKey<9>, LetterMask> _letters{size_t{8} << 20};
  PictureCache<SurfaceKey, Surface> _surfaces{size_t{64} << 20};
};

}  // namespace Platform
