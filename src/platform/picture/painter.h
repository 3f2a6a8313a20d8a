#pragma once

#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "platform/effects/png.h"
#include "platform/picture/changed_area.h"
#include "platform/picture/crew.h"
#include "platform/picture/display_list.h"
#include "platform/picture/layer.h"
#include "platform/picture/picture_cache.h"

namespace Platform {

// Draws display lists. Needs no graphics card, and draws the same on every machine. Letters, boxes
// and scaled pictures are made once and kept as long as they are used. When all that a picture
// needs is there, several threads lay it down, each in another part of it.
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
  using SurfaceKey = CacheKey<22>;

  static PixelArea Round(const Affine& place, const Rect& area);
  void Resize(int width, int height);
  void Cut(int32_t clip);
  void CutAskew();
  void LayDown(std::span<const PixelArea> areas);
  void LayDown(const PixelArea& piece, LayerPainter& painter);
  void Draw(const DrawnBox& box);
  void Draw(const DrawnPicture& picture);
  void Draw(const DrawnShape& shape);
  bool DrawRays(const DrawnShape& shape);
  static KeptSurface Paint(DrawnShape shape, const PixelArea& area);
  void Draw(const DrawnText& text);
  void Draw(const DrawnLetter& letter);
  static SurfaceKey PlainKeyOf(const DrawnPicture& picture, int width, int height);
  static SurfaceKey KeyOf(const DrawnPicture& picture, int width, int height);
  const KeptSurface& Scaled(const DrawnPicture& picture, int width, int height);
  const KeptSurface& Colored(const DrawnPicture& picture, int width, int height);
  bool IsMoving(const DrawnPicture& picture, const SurfaceKey& key);
  void DrawMoving(const DrawnPicture& picture, const PixelArea& place);
  void DrawDot(const DrawnBox& box, const PixelArea& place);
  static DrawnBox InPixels(const DrawnBox& box, const PixelArea& place);
  const KeptSurface& Painted(DrawnBox box, int margin);
  void Put(const KeptSurface& surface, const PixelArea& place, float alpha);
  template <class Fill>
  void DrawOnce(float alpha, const Fill& fill);
  template <class What>
  void Add(What&& what) {
    _layers.push_back({_reach, std::forward<What>(what)});
  }

  const DisplayList* _list = nullptr;  // at work
  Surface _surface;
  std::vector<Layer> _layers;
  std::vector<Surface> _passing;  // that only this picture needs
  int32_t _clip = -1;
  PixelArea _window;  // that the clips leave open
  std::optional<size_t>
      _cutsAskew;    // from that layer on, so that the window is not all that counts
  PixelArea _reach;  // of what is drawn at the moment, within that window
  PictureCache<CacheKey<10>, LetterMask> _letters{size_t{8} << 20};
  PictureCache<SurfaceKey, KeptSurface> _surfaces{size_t{96} << 20};
  PictureCache<CacheKey<6>, KeptSurface> _rays{size_t{4}
                                               << 20};  // on their own, for they never rest
  std::unique_ptr<Crew> _crew;
  // Textures that were shown, and looks that were asked for but not made, in the last picture and
  // in this one.
  RecentKeys<uint32_t> _textures;
  RecentKeys<SurfaceKey> _looks;
};

}  // namespace Platform
