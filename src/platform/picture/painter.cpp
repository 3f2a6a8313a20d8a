#include "platform/picture/painter.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <stdexcept>
#include <string_view>
#include <vector>

#include "platform/effects/texture.h"
#include "platform/picture/painted_box.h"
#include "platform/picture/pixel.h"
#include "platform/picture/shrinking.h"

namespace Platform {
namespace {

constexpr int kLargestKept = 4096;  // largest width and height of cached surfaces, in pixels
constexpr int kLargestDot = 48;
constexpr int kPhaseCount = 4;       // subpixel positions of letters, on each axis
constexpr float kFaintest = 0.002F;  // alpha that is still invisible

// The kinds of cached surfaces. The kind is the first number of a surface's key.
enum Kept : int32_t { kBox, kDot, kPicture, kColoredPicture };

// Most pixels are either opaque or fully transparent, so these are handled first.
uint32_t Premultiplied(const uint8_t* pixel) {
  const uint32_t alpha = pixel[3];
  if (alpha == 0) return 0;
  const auto scaled = [&](uint32_t channel) {
    return alpha == 255 ? channel : (channel * alpha + 127) / 255;
  };
  return alpha << 24 | scaled(pixel[0]) << 16 | scaled(pixel[1]) << 8 | scaled(pixel[2]);
}

PixelArea VisibleIn(cairo_surface_t* surface) {
  const int width = cairo_image_surface_get_width(surface);
  const int height = cairo_image_surface_get_height(surface);
  PixelArea visible;
  for (int y = 0; y < height; ++y) {
    const uint32_t* const row = RowOf(surface, y);
    int left = 0;
    int right = width;
    while (left < right && row[left] == 0)
      ++left;
    while (left < right && row[right - 1] == 0)
      --right;
    visible = visible.With({left, y, right, y + 1});
  }
  return visible;
}

KeptSurface Keep(Surface surface) {
  cairo_surface_flush(surface.get());
  const int width = cairo_image_surface_get_width(surface.get());
  const int height = cairo_image_surface_get_height(surface.get());
  const auto isSolid = [](uint32_t pixel) { return pixel >> 24 == 0xFF; };
  const uint32_t* const middle = RowOf(surface.get(), height / 2);
  const PixelArea visible = VisibleIn(surface.get());
  if (!isSolid(middle[width / 2])) return {std::move(surface), {}, visible};
  PixelArea solid{width / 2, height / 2, width / 2, height / 2};
  while (solid.Left > 0 && isSolid(middle[solid.Left - 1]))
    --solid.Left;
  while (solid.Right < width && isSolid(middle[solid.Right]))
    ++solid.Right;
  const auto isSolidRow = [&](int y) {
    const uint32_t* const row = RowOf(surface.get(), y);
    return std::all_of(row + solid.Left, row + solid.Right, isSolid);
  };
  while (solid.Top > 0 && isSolidRow(solid.Top - 1))
    --solid.Top;
  while (solid.Bottom < height && isSolidRow(solid.Bottom))
    ++solid.Bottom;
  return {std::move(surface), solid, visible};
}

// Copies a part of a texture to a surface. The part's position is counted from the bottom.
Surface CopyPart(const Bitmap& image, const Rect& part) {
  const int left = std::clamp(static_cast<int>(part.X), 0, image.Width);
  const int right = std::clamp(static_cast<int>(std::ceil(part.Right())), left, image.Width);
  const int top =
      std::clamp(image.Height - static_cast<int>(std::ceil(part.Top())), 0, image.Height);
  const int bottom = std::clamp(image.Height - static_cast<int>(part.Y), top, image.Height);
  Surface surface = MakeSurface(std::max(right - left, 1), std::max(bottom - top, 1));
  for (int y = top; y < bottom; ++y) {
    uint32_t* const row = RowOf(surface.get(), y - top);
    const uint8_t* pixel =
        image.Pixels.data() +
        (static_cast<size_t>(y) * static_cast<size_t>(image.Width) + static_cast<size_t>(left)) * 4;
    for (int x = 0; x < right - left; ++x, pixel += 4)
      row[x] = Premultiplied(pixel);
  }
  cairo_surface_mark_dirty(surface.get());
  return surface;
}

// Whether the picture has the unchanged colours of its texture.
bool HasOwnColors(const DrawnPicture& picture) {
  const Color& tint = picture.Tint;
  return tint.R == 1 && tint.G == 1 && tint.B == 1 && picture.Change == ColorChange();
}

// Rounds sizes, so that growing or rotating letters reuse the same few cached versions.
Vector2 RoundSize(Vector2 size) {
  constexpr float steps = 4;  // sizes are rounded to quarters of a pixel
  return {std::round(size.X * steps) / steps, std::round(size.Y * steps) / steps};
}

// Returns the vertical scale of an upright item, relative to its horizontal scale.
float SqueezeOf(const Affine& place) {
  constexpr float steps = 1000;
  return std::max(std::round(std::abs(place.Y.Y / place.X.X) * steps), 1.0F) / steps;
}

}  // namespace

const uint8_t* Painter::Pixels() const {
  return cairo_image_surface_get_data(_surface.get());
}

Bitmap Painter::Image() const {
  Bitmap image{Width(), Height(), {}};
  image.Pixels.reserve(size_t{4} * static_cast<size_t>(Width()) * static_cast<size_t>(Height()));
  for (int y = 0; y < Height(); ++y) {
    const uint8_t* pixel = Pixels() + static_cast<ptrdiff_t>(y) * BytesInRow();
    for (int x = 0; x < Width(); ++x, pixel += 4)
      image.Pixels.insert(image.Pixels.end(), {pixel[2], pixel[1], pixel[0], 255});
  }
  return image;
}

void Painter::Resize(int width, int height) {
  if (_surface && Width() == width && Height() == height) return;
  _surface.reset(cairo_image_surface_create(CAIRO_FORMAT_RGB24, width, height));
  if (cairo_surface_status(_surface.get()) != CAIRO_STATUS_SUCCESS) {
    _surface = nullptr;
    throw std::invalid_argument("Can't create a picture of " + std::to_string(width) + " x " +
                                std::to_string(height) + " pixels");
  }
}

void Painter::Paint(const DisplayList& list) {
  const PixelArea all{0, 0, list.Width, list.Height};
  Paint(list, {&all, 1});
}

void Painter::Paint(const DisplayList& list, std::span<const PixelArea> areas) {
  Resize(list.Width, list.Height);
  _list = &list;
  _clip = -1;
  _window = _reach = {0, 0, list.Width, list.Height};
  Add(PlainArea{_window, {list.Background.R, list.Background.G, list.Background.B, 1}});
  for (const DisplayList::Item& item : list.Items) {
    // If the clip changes, this also completes the layers of the previous clip. So it is needed
    // even for items that are skipped below.
    Cut(item.Clip);
    _reach = ReachOf(list, item).Within(_window);
    const auto misses = [this](const PixelArea& area) { return area.Within(_reach).IsEmpty(); };
    if (std::ranges::all_of(areas, misses)) continue;
    std::visit([&](const auto& what) { Draw(what); }, item.What);
  }
  Cut(-1);
  DrawLayers(areas);
  _layers.clear();
  _passing.clear();
  _letters.Trim();
  _surfaces.Trim();
  _rays.Trim();
  _textures.Trim();
  _looks.Trim();
  _list = nullptr;
}

void Painter::DrawLayers(std::span<const PixelArea> areas) {
  constexpr int kPieceHeight = 48;
  constexpr int kManyPixels = 1 << 16;  // fewer pixels aren't worth waking other threads
  int pixels = 0;
  std::vector<PixelArea> pieces;
  for (const PixelArea& area : areas) {
    pixels += area.Width() * area.Height();
    for (int top = area.Top; top < area.Bottom; top += kPieceHeight)
      pieces.push_back({area.Left, top, area.Right, std::min(top + kPieceHeight, area.Bottom)});
  }
  const auto drawPiece = [&](int i) {
    LayerPainter painter;
    DrawLayers(pieces[static_cast<size_t>(i)], painter);
  };
  const int count = static_cast<int>(pieces.size());
  if (pixels < kManyPixels) {
    for (int i = 0; i < count; ++i)
      drawPiece(i);
    return;
  }
  if (!_workers) {
    _workers = std::make_unique<WorkerThreads>(
        std::clamp(static_cast<int>(std::thread::hardware_concurrency()) - 1, 0, 3));
  }
  _workers->Do(count, drawPiece);
}

// Skips the layers behind a wide opaque one, and draws the areas on both sides of it separately.
void Painter::DrawLayers(const PixelArea& piece, LayerPainter& painter) {
  if (piece.IsEmpty()) return;
  auto first = _layers.end() - 1;
  PixelArea solid = piece;
  for (; first != _layers.begin(); --first) {
    solid = first->Solid().Within(piece);
    if (solid.Height() == piece.Height() && 2 * solid.Width() >= piece.Width()) break;
  }
  if (first == _layers.begin()) solid = piece;
  for (; first != _layers.end(); ++first)
    painter.Draw(*first, _surface.get(), solid);
  DrawLayers({piece.Left, piece.Top, solid.Left, piece.Bottom}, painter);
  DrawLayers({solid.Right, piece.Top, piece.Right, piece.Bottom}, painter);
}

void Painter::Cut(int32_t clip) {
  if (clip == _clip) return;
  if (_cutsAskew) CutAskew();
  _clip = clip;
  _window = {0, 0, _list->Width, _list->Height};
  for (; clip >= 0; clip = _list->Clips[static_cast<size_t>(clip)].Outer) {
    const DrawnClip& cut = _list->Clips[static_cast<size_t>(clip)];
    if (!cut.IsUpright()) {
      _cutsAskew = _layers.size();
      continue;
    }
    _window = _window.Within({static_cast<int>(std::lround(cut.Corners[0].X)),
                              static_cast<int>(std::lround(cut.Corners[1].Y)),
                              static_cast<int>(std::lround(cut.Corners[2].X)),
                              static_cast<int>(std::lround(cut.Corners[0].Y))});
  }
}

// Draws the layers from `_cutsAskew` on into one picture, cuts it with the rotated clips, and
// replaces the layers with it.
void Painter::CutAskew() {
  const size_t first = *std::exchange(_cutsAskew, {});
  if (first == _layers.size()) return;
  Surface whole = MakeSurface(Width(), Height());
  LayerPainter painter;
  for (size_t i = first; i < _layers.size(); ++i)
    painter.Draw(_layers[i], whole.get(), _window);
  _layers.resize(first);
  cairo_surface_mark_dirty(whole.get());
  const SurfaceContext context(cairo_create(whole.get()));
  cairo_set_operator(context.get(), CAIRO_OPERATOR_DEST_IN);
  for (int32_t clip = _clip; clip >= 0; clip = _list->Clips[static_cast<size_t>(clip)].Outer) {
    const DrawnClip& cut = _list->Clips[static_cast<size_t>(clip)];
    if (cut.IsUpright()) continue;
    for (const Vector2 corner : cut.Corners)
      cairo_line_to(context.get(), corner.X, corner.Y);
    cairo_fill(context.get());
  }
  cairo_surface_flush(whole.get());
  _layers.push_back({_window, RestingPicture{whole.get(), {0, 0, Width(), Height()}}});
  _passing.push_back(std::move(whole));
}

// Rounds an area to whole pixels. Thin lines stay at least one pixel thick.
PixelArea Painter::Round(const Affine& place, const Rect& area) {
  const Vector2 low = place({area.X, area.Y});
  const Vector2 high = place({area.Right(), area.Top()});
  const auto round = [](float pixel) {
    return static_cast<int>(std::lround(std::clamp(pixel, -1e6F, 1e6F)));
  };
  PixelArea rounded{round(low.X), round(high.Y), round(high.X), round(low.Y)};
  if (rounded.Right == rounded.Left && high.X > low.X) ++rounded.Right;
  if (rounded.Bottom == rounded.Top && low.Y > high.Y) ++rounded.Bottom;
  return rounded;
}

void Painter::Put(const KeptSurface& surface, const PixelArea& place, float alpha) {
  const PixelArea& solid = surface.Solid;
  const int columns = cairo_image_surface_get_width(surface.Self.get());
  Add(RestingPicture{surface.Self.get(),
                     place,
                     alpha,
                     {place.Left + solid.Left, place.Top + solid.Top,
                      place.Right - (columns - solid.Right), place.Top + solid.Bottom}});
}

// Draws something that isn't cached, since it changes in each frame or is too large.
template <class Fill>
void Painter::DrawOnce(float alpha, const Fill& fill) {
  Surface made = MakeSurface(_reach.Width(), _reach.Height());
  cairo_surface_set_device_offset(made.get(), -_reach.Left, -_reach.Top);
  fill(SurfaceContext(cairo_create(made.get())).get());
  cairo_surface_flush(made.get());
  Add(RestingPicture{made.get(), _reach, alpha});
  _passing.push_back(std::move(made));
}

// Converts the box to pixels, and gives it the size of `place`. Its other measures are rounded, so
// that growing boxes reuse the same few cached versions.
DrawnBox Painter::InPixels(const DrawnBox& box, const PixelArea& place) {
  const float scale = box.Place.X.X;
  DrawnBox own = box;
  own.Area = {0, 0, static_cast<float>(place.Width()), static_cast<float>(place.Height())};
  for (float* const size :
       {&own.Radius, &own.RimWidth, &own.Shadow, &own.Drop, &own.Light, &own.Lip, &own.Line}) {
    *size = RoundSize({*size * scale, 0}).X;
  }
  return own;
}

// Draws boxes of one colour that are small, such as sparks, or squeezed, such as shadows on the
// ground. Only their shape is cached, since the colour often changes. Squeezed boxes have oval
// corners.
void Painter::DrawDot(const DrawnBox& box, const PixelArea& place) {
  const float squeeze = SqueezeOf(box.Place);
  const auto width = static_cast<float>(place.Width());
  const float height = static_cast<float>(place.Height()) / squeeze;
  const float radius = std::min(box.Radius, std::min(width, height) / 2);
  const SurfaceKey key(kDot, place.Width(), place.Height(), radius, squeeze);
  const KeptSurface& shape = _surfaces.Get(key, [&] {
    Surface made = MakeSurface(place.Width(), place.Height());
    const SurfaceContext own(cairo_create(made.get()));
    cairo_scale(own.get(), 1, squeeze);
    Outline(own.get(), {0, 0, width, height}, radius);
    SetSource(own.get(), {1, 1, 1, 1});
    cairo_fill(own.get());
    return Keep(std::move(made));
  });
  const Vector2 corner{static_cast<float>(place.Left), static_cast<float>(place.Top)};
  Add(MovingPicture{.Source = shape.Self.get(),
                    .Visible = shape.Visible,
                    .Place = {.Origin = corner},
                    .Tint = box.Top * Color{1, 1, 1, box.Alpha},
                    .HasSharpEdges = true});
}

void Painter::Draw(const DrawnBox& box) {
  if (!(box.Alpha > kFaintest)) return;
  const PixelArea place = Round(box.Place, box.Area);
  const bool isUpright = box.Place.IsUpright();
  const DrawnBox own = InPixels(box, place);
  if (isUpright && own.Radius <= 0 && HasOneColor(own)) {
    return Add(PlainArea{place, own.Top * Color{1, 1, 1, own.Alpha}});
  }
  if (!isUpright || place.Width() > kLargestKept || place.Height() > kLargestKept) {
    return DrawOnce(box.Alpha, [&](cairo_t* context) {
      SetPlace(context, box.Place);
      PaintBox(context, box);
    });
  }
  const int margin = static_cast<int>(std::ceil(std::max(own.Shadow * 1.5F, own.Drop)));
  const PixelArea whole{place.Left - margin, place.Top - margin, place.Right + margin,
                        place.Bottom + margin};
  if (place.IsEmpty() || whole.Misses(_reach)) return;
  const bool isSmall = std::max(place.Width(), place.Height()) <= kLargestDot;
  if (HasOneColor(own) && (isSmall || SqueezeOf(box.Place) != 1)) return DrawDot(own, place);
  Put(Painted(own, margin), whole, own.Alpha);
}

// Returns the painted box, surrounded by a margin for its shadows. All columns in the middle of the
// box are the same, so only one of them is painted.
const KeptSurface& Painter::Painted(DrawnBox box, int margin) {
  const float corner = std::min({box.Radius, box.Area.Width / 2, box.Area.Height / 2});
  const float sides = 2 * std::ceil(corner + box.RimWidth + box.Line + box.Shadow + 2) + 1;
  box.Area.Width = std::min(box.Area.Width, sides);
  const SurfaceKey key(kBox, box.Area.Width, box.Area.Height, box.Radius, box.RimWidth, box.Shadow,
                       box.Top.R, box.Top.G, box.Top.B, box.Top.A, box.Bottom.R, box.Bottom.G,
                       box.Bottom.B, box.Bottom.A, box.Rim.R, box.Rim.G, box.Rim.B, box.Rim.A,
                       box.Drop, box.Light, box.Lip, box.Line);
  return _surfaces.Get(key, [&] {
    const auto edge = static_cast<float>(margin);
    Surface made = MakeSurface(static_cast<int>(box.Area.Width) + 2 * margin,
                               static_cast<int>(box.Area.Height) + 2 * margin);
    const SurfaceContext own(cairo_create(made.get()));
    SetPlace(own.get(), {{1, 0}, {0, -1}, {edge, edge + box.Area.Height}});
    PaintBox(own.get(), box);
    return Keep(std::move(made));
  });
}

Painter::SurfaceKey Painter::PlainKeyOf(const DrawnPicture& picture, int width, int height) {
  return SurfaceKey(kPicture, picture.Texture->InstanceId(), width, height, picture.Part.X,
                    picture.Part.Y, picture.Part.Width, picture.Part.Height);
}

// Returns the cache key of a picture in this size, with its tint and colour change.
Painter::SurfaceKey Painter::KeyOf(const DrawnPicture& picture, int width, int height) {
  if (HasOwnColors(picture)) return PlainKeyOf(picture, width, height);
  const Color& tint = picture.Tint;
  const ColorChange& change = picture.Change;
  return SurfaceKey(kColoredPicture, picture.Texture->InstanceId(), width, height, picture.Part.X,
                    picture.Part.Y, picture.Part.Width, picture.Part.Height, tint.R, tint.G, tint.B,
                    change.Grey, change.Black.R, change.Black.G, change.Black.B);
}

const KeptSurface& Painter::Scaled(const DrawnPicture& picture, int width, int height) {
  return _surfaces.Get(PlainKeyOf(picture, width, height), [&] {
    Surface part = CopyPart(picture.Texture->PixelsToDraw(), picture.Part);
    const bool isSmooth = picture.Texture->Filter() != FilterMode::Point;
    if (isSmooth) part = Shrink(std::move(part), width, height);
    const int columns = cairo_image_surface_get_width(part.get());
    const int rows = cairo_image_surface_get_height(part.get());
    if (width == columns && height == rows) return Keep(std::move(part));
    Surface made = MakeSurface(width, height);
    const SurfaceContext own(cairo_create(made.get()));
    cairo_scale(own.get(), static_cast<double>(width) / columns,
                static_cast<double>(height) / rows);
    cairo_set_source_surface(own.get(), part.get(), 0, 0);
    cairo_pattern_t* const source = cairo_get_source(own.get());
    cairo_pattern_set_extend(source, CAIRO_EXTEND_PAD);
    cairo_pattern_set_filter(source, isSmooth ? CAIRO_FILTER_BILINEAR : CAIRO_FILTER_NEAREST);
    cairo_paint(own.get());
    return Keep(std::move(made));
  });
}

const KeptSurface& Painter::Colored(const DrawnPicture& picture, int width, int height) {
  if (HasOwnColors(picture)) return Scaled(picture, width, height);
  return _surfaces.Get(KeyOf(picture, width, height), [&] {
    const KeptSurface& original = Scaled(picture, width, height);
    const PixelColoring coloring({picture.Tint.R, picture.Tint.G, picture.Tint.B, 1},
                                 picture.Change);
    Surface made = MakeSurface(width, height);
    for (int y = 0; y < height; ++y)
      coloring(RowOf(original.Self.get(), y), width, RowOf(made.get(), y));
    cairo_surface_mark_dirty(made.get());
    return KeptSurface{std::move(made), original.Solid, original.Visible};
  });
}

// Whether a picture is likely to look different again in the next frame. This is assumed if its
// texture was drawn in the last frame, but its present look (size and colours) is requested for the
// first time. Only looks that are requested twice are worth caching.
bool Painter::IsMoving(const DrawnPicture& picture, const SurfaceKey& key) {
  const uint32_t texture = picture.Texture->InstanceId();
  _textures.Add(texture);
  if (_surfaces.Has(key) || !_textures.HadLast(texture)) return false;
  return _looks.Add(key) && !_looks.HadLast(key);
}

// Draws from a cached copy of the texture, whose size is halved as often as possible without
// getting smaller than the picture on the screen.
void Painter::DrawMoving(const DrawnPicture& picture, const PixelArea& place) {
  const bool isUpright = picture.Place.IsUpright();
  const float wantedWidth = picture.Place.X.Length() * picture.Area.Width;
  const float wantedHeight = picture.Place.Y.Length() * picture.Area.Height;
  int width = std::max(static_cast<int>(std::ceil(picture.Part.Width)), 1);
  int height = std::max(static_cast<int>(std::ceil(picture.Part.Height)), 1);
  while (width / 2 >= wantedWidth && width > 1)
    width = (width + 1) / 2;
  while (height / 2 >= wantedHeight && height > 1)
    height = (height + 1) / 2;
  const KeptSurface& source = Scaled(picture, width, height);
  const Vector2 size{static_cast<float>(width), static_cast<float>(height)};
  MovingPicture moving{.Source = source.Self.get(),
                       .Visible = source.Visible,
                       .Tint = picture.Tint,
                       .Change = picture.Change,
                       .HasSharpEdges = isUpright};
  if (isUpright) {
    moving.Place = {{static_cast<float>(place.Width()) / size.X, 0},
                    {0, static_cast<float>(place.Height()) / size.Y},
                    {static_cast<float>(place.Left), static_cast<float>(place.Top)}};
  } else {
    moving.Place = picture.Place * Affine{{picture.Area.Width / size.X, 0},
                                          {0, -picture.Area.Height / size.Y},
                                          {picture.Area.X, picture.Area.Top()}};
  }
  Add(moving);
}

void Painter::Draw(const DrawnPicture& picture) {
  if (!(picture.Tint.A > kFaintest) || picture.Texture->Width() == 0) return;
  const PixelArea place = Round(picture.Place, picture.Area);
  const bool canMove = picture.Texture->Filter() != FilterMode::Point &&
                       std::max(picture.Part.Width, picture.Part.Height) <= kLargestKept;
  if (canMove && !picture.Place.IsUpright()) return DrawMoving(picture, place);
  if (picture.Place.IsUpright()) {
    if (place.Width() <= 0 || place.Height() <= 0 || place.Misses(_reach)) return;
    const SurfaceKey key = KeyOf(picture, place.Width(), place.Height());
    if (canMove && IsMoving(picture, key)) return DrawMoving(picture, place);
    if (place.Width() <= kLargestKept && place.Height() <= kLargestKept) {
      return Put(Colored(picture, place.Width(), place.Height()), place, picture.Tint.A);
    }
  }
  const auto pixels = [](float size) {
    return static_cast<int>(std::clamp(std::ceil(size), 1.0F, static_cast<float>(kLargestKept)));
  };
  const int width = pixels(picture.Place.X.Length() * picture.Area.Width);
  const int height = pixels(picture.Place.Y.Length() * picture.Area.Height);
  const KeptSurface& surface = Colored(picture, width, height);
  DrawOnce(picture.Tint.A, [&](cairo_t* context) {
    SetPlace(context, picture.Place);
    cairo_translate(context, picture.Area.X, picture.Area.Top());
    cairo_scale(context, picture.Area.Width / static_cast<float>(width),
                -picture.Area.Height / static_cast<float>(height));
    cairo_set_source_surface(context, surface.Self.get(), 0, 0);
    cairo_pattern_set_filter(cairo_get_source(context), CAIRO_FILTER_BILINEAR);
    cairo_paint(context);
  });
}

void Painter::Draw(const DrawnShape& shape) {
  // Skips shapes with infinite or very distant corners, since pixel coordinates are integers.
  const auto isPlace = [](Vector2 corner) {
    return std::abs(corner.X) < 1e6F && std::abs(corner.Y) < 1e6F;
  };
  if (!std::ranges::all_of(shape.Corners, isPlace) || !(shape.RimWidth < 1e6F)) return;
  if (!shape.Fades || !DrawRays(shape)) Add(&shape);
}

KeptSurface Painter::Paint(DrawnShape shape, const PixelArea& area) {
  const Vector2 corner{static_cast<float>(area.Left), static_cast<float>(area.Top)};
  for (Vector2& each : shape.Corners)
    each = each - corner;
  if (shape.Fades) shape.Fades->Origin = shape.Fades->Origin - corner;
  Surface made = MakeSurface(area.Width(), area.Height());
  ShapePainter().Draw(shape, made.get(), {0, 0, area.Width(), area.Height()});
  return {std::move(made)};
}

// Draws rays of light, and caches them. Caching pays off, since rays turn slowly and several heroes
// show the same ones. Returns false if the shape is too large to be cached.
bool Painter::DrawRays(const DrawnShape& shape) {
  constexpr int kLargest = 512;
  constexpr float kSteps = 4;  // corners are rounded to quarters of a pixel
  constexpr float kMargin = 0.5F / kSteps;
  DrawnShape own = shape;
  own.Fades->Origin = {};
  Vector2 low;
  Vector2 high;
  std::vector<int32_t> look;
  for (Vector2& corner : own.Corners) {
    corner = corner - shape.Fades->Origin;
    const auto x = static_cast<int32_t>(std::lround(corner.X * kSteps));
    const auto y = static_cast<int32_t>(std::lround(corner.Y * kSteps));
    look.insert(look.end(), {x, y});
    // The area is computed from the rounded corners, so that it is the same for all shapes with
    // this key.
    const Vector2 place = Vector2{static_cast<float>(x), static_cast<float>(y)} / kSteps;
    low = {std::min(low.X, place.X - kMargin), std::min(low.Y, place.Y - kMargin)};
    high = {std::max(high.X, place.X + kMargin), std::max(high.Y, place.Y + kMargin)};
  }
  const PixelArea area{static_cast<int>(std::floor(low.X)), static_cast<int>(std::floor(low.Y)),
                       static_cast<int>(std::ceil(high.X)), static_cast<int>(std::ceil(high.Y))};
  if (area.IsEmpty() || std::max(area.Width(), area.Height()) > kLargest) return false;
  const uint64_t hash = std::hash<std::string_view>()(
      {reinterpret_cast<const char*>(look.data()), look.size() * sizeof(int32_t)});
  const CacheKey<6> key(static_cast<uint32_t>(hash), static_cast<uint32_t>(hash >> 32),
                        shape.Fill.R, shape.Fill.G, shape.Fill.B, shape.Fill.A);
  const KeptSurface& rays = _rays.Get(key, [&] { return Paint(std::move(own), area); });
  const auto x = static_cast<int>(std::lround(shape.Fades->Origin.X));
  const auto y = static_cast<int>(std::lround(shape.Fades->Origin.Y));
  Put(rays, {area.Left + x, area.Top + y, area.Right + x, area.Bottom + y}, 1);
  return true;
}

void Painter::Draw(const DrawnText& text) {
  for (uint32_t i = 0; i < text.Count; ++i)
    Draw(_list->Letters[text.First + i]);
}

// Places letters on whole rows of pixels, unless they are rotated.
void Painter::Draw(const DrawnLetter& letter) {
  const Affine place{RoundSize(letter.Place.X), RoundSize(letter.Place.Y), letter.Place.Origin};
  if (!(letter.Color.A > kFaintest) || !(std::abs(place.Origin.X) < 1e6F) ||
      !(std::abs(place.Origin.Y) < 1e6F)) {
    return;
  }
  const bool isLevel = place.X.Y == 0;
  const auto x = static_cast<int>(std::floor(place.Origin.X * kPhaseCount + 0.5F));
  const auto y = isLevel ? static_cast<int>(std::lround(place.Origin.Y)) * kPhaseCount
                         : static_cast<int>(std::floor(place.Origin.Y * kPhaseCount + 0.5F));
  const int column = x >> 2;
  const int row = y >> 2;
  static_assert(kPhaseCount == 4);
  const int phaseX = x & 3;
  const int phaseY = y & 3;
  const CacheKey<10> key(letter.Face->Number(), letter.Glyph, letter.Stroke, letter.Outline,
                         place.X.X, place.X.Y, place.Y.X, place.Y.Y, phaseX, phaseY);
  const LetterMask& mask = _letters.Get(key, [&] {
    const Vector2 phase{static_cast<float>(phaseX) / kPhaseCount,
                        static_cast<float>(phaseY) / kPhaseCount};
    return letter.Face->Draw(letter.Glyph, letter.Stroke, letter.Outline,
                             {place.X, place.Y, phase});
  });
  if (mask.Coverage.empty()) return;
  const int left = column + mask.Left;
  const int top = row + mask.Top;
  if (_reach.Misses({left, top, left + mask.Width, top + mask.Height})) return;
  Add(PlacedLetter{&mask, left, top, letter.Color});
}

}  // namespace Platform
