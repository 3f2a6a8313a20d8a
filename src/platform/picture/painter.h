#pragma once

#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "platform/effects/png.h"
#include "platform/picture/changed_area.h"
#include "platform/picture/display_list.h"
#include "platform/picture/layer.h"
#include "platform/picture/picture_cache.h"
#include "platform/picture/worker_threads.h"

namespace Platform {

// Draws display lists without a graphics card, and with the same result on every machine. Letters,
// boxes and scaled pictures are cached. When everything that a frame needs is prepared, several
// threads draw it, each in another part of the frame.
class Painter {
 public:
  void Paint(const DisplayList& list);
  // Draws only these areas. Outside them, the list must look the same as the list that was painted
  // before.
  void Paint(const DisplayList& list, std::span<const PixelArea> areas);

  // The picture that was painted last, in rows of BytesInRow() bytes. Each pixel has four bytes:
  // blue, green, red and an unused one.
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
  void DrawLayers(std::span<const PixelArea> areas);
  void DrawLayers(const PixelArea& piece, LayerPainter& painter);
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

  const DisplayList* _list = nullptr;  // set while Paint runs
  Surface _surface;
  std::vector<Layer> _layers;
  std::vector<Surface> _passing;  // surfaces that only the current frame needs
  int32_t _clip = -1;
  PixelArea _window;                 // the area that the upright clips leave visible
  std::optional<size_t> _cutsAskew;  // the first layer that a rotated clip cuts
  PixelArea _reach;                  // the part of the window that the current item may cover
  PictureCache<CacheKey<10>, LetterMask> _letters{size_t{8} << 20};
  PictureCache<SurfaceKey, KeptSurface> _surfaces{size_t{96} << 20};
  // Rays change all the time, so they have their own cache.
  PictureCache<CacheKey<6>, KeptSurface> _rays{size_t{4} << 20};
  std::unique_ptr<WorkerThreads> _workers;
  // The textures that were drawn in this frame and in the last one.
  RecentKeys<uint32_t> _textures;
  // The pictures that were requested in this frame and in the last one, but weren't in the cache.
  RecentKeys<SurfaceKey> _looks;
};

}  // namespace Platform
