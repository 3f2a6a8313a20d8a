#pragma once

#include <span>

#include "platform/effects/png.h"
#include "platform/picture/changed_area.h"
#include "platform/picture/display_list.h"
#include "platform/picture/moving_picture.h"
#include "platform/picture/picture_cache.h"
#include "platform/picture/shape_painter.h"

namespace Platform {

// Draws display lists. Needs no graphics card, and draws the same on every machine. Letters, boxes
// and scaled pictures are made once and kept as long as they are used.
class Painter {
 public:
  void Paint(const DisplayList& list);
  // Where else it looks as it did, for those who know that.
  void Paint(const DisplayList& list, std::span<const PixelArea> areas);

  // What was painted last: rows of BytesInRow, four bytes a pixel, which are blue, green, red and
  // one without meaning.
  const uint8_t* Pixels() const;
  int Width() const { return _surface ? cairo_image_surface_get_width(_surface.get()) : 0; }
  int Height() const { return _surface ? cairo_image_surface_get_height(_surface.get()) : 0; }
  int BytesInRow() const { return _surface ? cairo_image_surface_get_stride(_surface.get()) : 0; }
  Bitmap Image() const;

 private:
  using Window = PixelArea;
  using SurfaceKey = CacheKey<22>;

  static Window Round(const Affine& place, const Rect& area);
  void Resize(int width, int height);
  void Cut(int32_t clip);
  void Draw(const DrawnBox& box);
  void Draw(const DrawnPicture& picture);
  void Draw(const DrawnShape& shape);
  bool DrawRays(const DrawnShape& shape);
  Surface Paint(DrawnShape shape, const Window& area);
  void Draw(const DrawnText& text);
  void Draw(const DrawnLetter& letter);
  static SurfaceKey PlainKeyOf(const DrawnPicture& picture, int width, int height);
  static SurfaceKey KeyOf(const DrawnPicture& picture, int width, int height);
  const Surface& Scaled(const DrawnPicture& picture, int width, int height);
  const Surface& Colored(const DrawnPicture& picture, int width, int height);
  bool IsMoving(const DrawnPicture& picture, const SurfaceKey& key);
  void DrawMoving(const DrawnPicture& picture, const Window& place);
  void DrawMoving(const MovingPicture& picture);
  void DrawDot(const DrawnBox& box, const Window& place);
  void DrawUnkept(const DrawnBox& box);
  static DrawnBox InPixels(const DrawnBox& box, const Window& place);
  const Surface& Painted(DrawnBox box, int margin);
  void Fill(const Window& place, const Color& color, float alpha);
  void Put(const Surface& surface, int left, int top, float alpha);
  void Put(const Surface& surface, int left, int top, float alpha, int width);
  void Blend(const LetterMask& mask, Window place, const Color& color);
  void BlendAskew(const LetterMask& mask, Window place, const Color& color);

  const DisplayList* _list = nullptr;  // at work
  PixelArea _area;                     // that is painted at the moment
  Surface _surface;
  SurfaceContext _context;
  int32_t _clip = -1;
  Window _window;            // that the clips leave open
  bool _isCutAskew = false;  // so that the window is not all that counts
  PictureCache<CacheKey<10>, LetterMask> _letters{size_t{8} << 20};
  PictureCache<SurfaceKey, Surface> _surfaces{size_t{64} << 20};
  PictureCache<CacheKey<6>, Surface> _rays{size_t{4} << 20};  // on their own, for they never rest
  ShapePainter _shapes;
  // Textures that were shown, and looks that were asked for but not made, in the last picture and
  // in this one.
  RecentKeys<uint32_t> _textures;
  RecentKeys<SurfaceKey> _looks;
};

}  // namespace Platform
