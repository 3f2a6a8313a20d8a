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

namespace Platform {
namespace {

constexpr int kLargestKept = 2048;  // pixels on a side, of what is drawn once and kept
constexpr int kLargestDot = 48;
constexpr int kPhases = 4;           // places of a letter within a pixel that look different
constexpr float kFaintest = 0.002F;  // of the alpha that can still be seen

// What a surface that is kept shows: the first number of its key.
enum Kept : int32_t { kBox, kDot, kPicture, kColoredPicture };

// Most pixels are either full or empty.
uint32_t Premultiplied(const uint8_t* pixel) {
  const uint32_t alpha = pixel[3];
  if (alpha == 0) return 0;
  const auto scaled = [&](uint32_t channel) {
    return alpha == 255 ? channel : (channel * alpha + 127) / 255;
  };
  return alpha << 24 | scaled(pixel[0]) << 16 | scaled(pixel[1]) << 8 | scaled(pixel[2]);
}

// Cairo's good filter makes small pictures larger by squares.
cairo_filter_t FilterFor(const Texture& texture, double scale) {
  if (texture.Filter() == FilterMode::Point) return CAIRO_FILTER_NEAREST;
  return scale < 1 ? CAIRO_FILTER_GOOD : CAIRO_FILTER_BILINEAR;
}

uint32_t* RowOf(const Surface& surface, int y) {
  return reinterpret_cast<uint32_t*>(cairo_image_surface_get_data(surface.get()) +
                                     static_cast<ptrdiff_t>(y) *
                                         cairo_image_surface_get_stride(surface.get()));
}

// A part of a texture, which counts upwards, as a surface.
Surface CopyPart(const Bitmap& image, const Rect& part) {
  const int left = std::clamp(static_cast<int>(part.X), 0, image.Width);
  const int right = std::clamp(static_cast<int>(std::ceil(part.Right())), left, image.Width);
  const int top =
      std::clamp(image.Height - static_cast<int>(std::ceil(part.Top())), 0, image.Height);
  const int bottom = std::clamp(image.Height - static_cast<int>(part.Y), top, image.Height);
  Surface surface = MakeSurface(std::max(right - left, 1), std::max(bottom - top, 1));
  uint8_t* const rows = cairo_image_surface_get_data(surface.get());
  const int stride = cairo_image_surface_get_stride(surface.get());
  for (int y = top; y < bottom; ++y) {
    auto* const row = reinterpret_cast<uint32_t*>(rows + static_cast<ptrdiff_t>(y - top) * stride);
    const uint8_t* pixel =
        image.Pixels.data() +
        (static_cast<size_t>(y) * static_cast<size_t>(image.Width) + static_cast<size_t>(left)) * 4;
    for (int x = 0; x < right - left; ++x, pixel += 4)
      row[x] = Premultiplied(pixel);
  }
  cairo_surface_mark_dirty(surface.get());
  return surface;
}

// Those of its texture.
bool HasOwnColors(const DrawnPicture& picture) {
  const Color& tint = picture.Tint;
  return tint.R == 1 && tint.G == 1 && tint.B == 1 && picture.Change == ColorChange();
}

// Letters that grow or turn pass the same few sizes each time.
Vector2 RoundSize(Vector2 size) {
  constexpr float steps = 4;  // within a pixel
  return {std::round(size.X * steps) / steps, std::round(size.Y * steps) / steps};
}

}  // namespace

const uint8_t* Painter::Pixels() const {
  cairo_surface_flush(_surface.get());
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
    throw std::invalid_argument("There is no picture of " + std::to_string(width) + " x " +
                                std::to_string(height) + " pixels");
  }
  _context.reset(cairo_create(_surface.get()));
}

void Painter::Paint(const DisplayList& list) {
  const PixelArea all{0, 0, list.Width, list.Height};
  Paint(list, {&all, 1});
}

void Painter::Paint(const DisplayList& list, std::span<const PixelArea> areas) {
  Resize(list.Width, list.Height);
  _list = &list;
  std::vector<PixelArea> reaches;
  reaches.reserve(list.Items.size());
  for (const DisplayList::Item& item : list.Items)
    reaches.push_back(ReachOf(list, item));
  for (const PixelArea& area : areas) {
    _area = area;
    _clip = 0;
    Cut(-1);
    SetSource(_context.get(), list.Background);
    cairo_paint(_context.get());
    for (size_t i = 0; i < list.Items.size(); ++i) {
      if (reaches[i].Misses(area)) continue;
      Cut(list.Items[i].Clip);
      if (_window.IsEmpty()) continue;
      std::visit([&](const auto& what) { Draw(what); }, list.Items[i].What);
    }
  }
  _letters.Trim();
  _surfaces.Trim();
  _rays.Trim();
  _textures.Trim();
  _looks.Trim();
  _list = nullptr;
}

void Painter::Cut(int32_t clip) {
  if (clip == _clip) return;
  _clip = clip;
  _window = _area;
  _isCutAskew = false;
  cairo_t* const context = _context.get();
  cairo_identity_matrix(context);
  cairo_reset_clip(context);
  for (; clip >= 0; clip = _list->Clips[static_cast<size_t>(clip)].Outer) {
    const std::array<Vector2, 4>& corners = _list->Clips[static_cast<size_t>(clip)].Corners;
    const bool isUpright = corners[0].X == corners[1].X && corners[1].Y == corners[2].Y;
    if (isUpright) {
      _window.Left = std::max(_window.Left, static_cast<int>(std::lround(corners[0].X)));
      _window.Top = std::max(_window.Top, static_cast<int>(std::lround(corners[1].Y)));
      _window.Right = std::min(_window.Right, static_cast<int>(std::lround(corners[2].X)));
      _window.Bottom = std::min(_window.Bottom, static_cast<int>(std::lround(corners[3].Y)));
      continue;
    }
    _isCutAskew = true;
    cairo_new_path(context);
    for (const Vector2 corner : corners)
      cairo_line_to(context, corner.X, corner.Y);
    cairo_clip(context);
  }
  cairo_new_path(context);
  cairo_rectangle(context, _window.Left, _window.Top, _window.Width(), _window.Height());
  cairo_clip(context);
}

// Thin lines are at least a pixel thick.
Painter::Window Painter::Round(const Affine& place, const Rect& area) {
  const Vector2 low = place({area.X, area.Y});
  const Vector2 high = place({area.Right(), area.Top()});
  const auto round = [](float pixel) {
    return static_cast<int>(std::lround(std::clamp(pixel, -1e6F, 1e6F)));
  };
  Window rounded{round(low.X), round(high.Y), round(high.X), round(low.Y)};
  if (rounded.Right == rounded.Left && high.X > low.X) ++rounded.Right;
  if (rounded.Bottom == rounded.Top && low.Y > high.Y) ++rounded.Bottom;
  return rounded;
}

void Painter::Put(const Surface& surface, int left, int top, float alpha) {
  const int width = cairo_image_surface_get_width(surface.get());
  if (!_isCutAskew) return Put(surface, left, top, alpha, width);
  cairo_t* const context = _context.get();
  cairo_identity_matrix(context);
  cairo_set_source_surface(context, surface.get(), left, top);
  cairo_pattern_set_filter(cairo_get_source(context), CAIRO_FILTER_NEAREST);
  cairo_paint_with_alpha(context, alpha);
}

// Its middle column stands for all that lack.
void Painter::Put(const Surface& surface, int left, int top, float alpha, int width) {
  const int columns = cairo_image_surface_get_width(surface.get());
  const int rows = cairo_image_surface_get_height(surface.get());
  const Window place = Window{left, top, left + width, top + rows}.Within(_window);
  if (place.IsEmpty()) return;
  const int middle = columns / 2;
  const int right = left + width - (columns - middle);  // where the rest begins
  const PixelColoring fading({1, 1, 1, alpha}, {});
  cairo_surface_flush(surface.get());
  cairo_surface_flush(_surface.get());
  for (int y = place.Top; y < place.Bottom; ++y) {
    const uint32_t* const shown = RowOf(surface, y - top);
    uint32_t* const pixels = RowOf(_surface, y);
    const auto put = [&](int from, int to, int first) {
      from = std::max(from, place.Left);
      to = std::min(to, place.Right);
      if (from < to) PutOver(shown + (from - first), to - from, pixels + from, fading);
    };
    put(left, left + middle, left);
    const int from = std::max(left + middle, place.Left);
    const int to = std::min(right, place.Right);
    if (from < to) PutOver(shown[middle], to - from, pixels + from, fading);
    put(std::max(right, left + middle), left + width, left + width - columns);
  }
  cairo_surface_mark_dirty(_surface.get());
}

// As large as its place. Boxes that grow pass the same few looks each time.
DrawnBox Painter::InPixels(const DrawnBox& box, const Window& place) {
  const float scale = box.Place.X.X;
  DrawnBox own = box;
  own.Area = {0, 0, static_cast<float>(place.Width()), static_cast<float>(place.Height())};
  for (float* const size :
       {&own.Radius, &own.RimWidth, &own.Shadow, &own.Drop, &own.Light, &own.Lip, &own.Line}) {
    *size = RoundSize({*size * scale, 0}).X;
  }
  return own;
}

// Sparks and other small things of one colour, which often changes.
void Painter::DrawDot(const DrawnBox& box, const Window& place) {
  const auto width = static_cast<float>(place.Width());
  const auto height = static_cast<float>(place.Height());
  const float radius = std::min(box.Radius, std::min(width, height) / 2);
  const SurfaceKey key(kDot, place.Width(), place.Height(), radius);
  const Surface& shape = _surfaces.Get(key, [&] {
    Surface made = MakeSurface(place.Width(), place.Height());
    const SurfaceContext own(cairo_create(made.get()));
    Outline(own.get(), {0, 0, width, height}, radius);
    SetSource(own.get(), {1, 1, 1, 1});
    cairo_fill(own.get());
    return made;
  });
  const Vector2 corner{static_cast<float>(place.Left), static_cast<float>(place.Top)};
  DrawMoving({.Source = shape.get(),
              .Place = {.Origin = corner},
              .Tint = box.Top * Color{1, 1, 1, box.Alpha},
              .HasSharpEdges = true});
}

void Painter::DrawMoving(const MovingPicture& picture) {
  cairo_surface_flush(picture.Source);
  cairo_surface_flush(_surface.get());
  Platform::Draw(picture, _surface.get(), _window);
  cairo_surface_mark_dirty(_surface.get());
}

void Painter::Draw(const DrawnBox& box) {
  if (!(box.Alpha > kFaintest)) return;
  const Window place = Round(box.Place, box.Area);
  if (!box.Place.IsUpright() || place.Width() > kLargestKept || place.Height() > kLargestKept) {
    return DrawUnkept(box);
  }
  const DrawnBox own = InPixels(box, place);
  const int margin = static_cast<int>(std::ceil(std::max(own.Shadow * 1.5F, own.Drop)));
  const Window whole{place.Left - margin, place.Top - margin, place.Right + margin,
                     place.Bottom + margin};
  if (place.IsEmpty() || whole.Misses(_window)) return;
  if (HasOneColor(own)) {
    if (own.Radius <= 0) return Fill(place, own.Top, own.Alpha);
    const bool isSmall = std::max(place.Width(), place.Height()) <= kLargestDot;
    if (isSmall && !_isCutAskew) return DrawDot(own, place);
  }
  if (_isCutAskew) return DrawUnkept(box);
  Put(Painted(own, margin), whole.Left, whole.Top, own.Alpha, whole.Width());
}

// Its parts lie over each other, so that they fade together only as a whole.
void Painter::DrawUnkept(const DrawnBox& box) {
  cairo_t* const context = _context.get();
  const bool isFaded = box.Alpha < 1;
  if (isFaded) cairo_push_group(context);
  SetPlace(context, box.Place);
  PaintBox(context, box);
  if (isFaded) cairo_pop_group_to_source(context);
  cairo_identity_matrix(context);
  if (isFaded) cairo_paint_with_alpha(context, box.Alpha);
}

void Painter::Fill(const Window& place, const Color& color, float alpha) {
  cairo_t* const context = _context.get();
  cairo_identity_matrix(context);
  cairo_rectangle(context, place.Left, place.Top, place.Width(), place.Height());
  SetSource(context, color, alpha);
  cairo_fill(context);
}

// With so many pixels around it for its shadows. All columns in the middle are alike, so one of
// them is enough.
const Surface& Painter::Painted(DrawnBox box, int margin) {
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
    return made;
  });
}

Painter::SurfaceKey Painter::PlainKeyOf(const DrawnPicture& picture, int width, int height) {
  return SurfaceKey(kPicture, picture.Texture->InstanceId(), width, height, picture.Part.X,
                    picture.Part.Y, picture.Part.Width, picture.Part.Height);
}

// Of a picture in that size, with its colours.
Painter::SurfaceKey Painter::KeyOf(const DrawnPicture& picture, int width, int height) {
  if (HasOwnColors(picture)) return PlainKeyOf(picture, width, height);
  const Color& tint = picture.Tint;
  const ColorChange& change = picture.Change;
  return SurfaceKey(kColoredPicture, picture.Texture->InstanceId(), width, height, picture.Part.X,
                    picture.Part.Y, picture.Part.Width, picture.Part.Height, tint.R, tint.G, tint.B,
                    change.Grey, change.Black.R, change.Black.G, change.Black.B);
}

const Surface& Painter::Scaled(const DrawnPicture& picture, int width, int height) {
  return _surfaces.Get(PlainKeyOf(picture, width, height), [&] {
    const Surface part = CopyPart(picture.Texture->Draw(), picture.Part);
    Surface made = MakeSurface(width, height);
    const SurfaceContext own(cairo_create(made.get()));
    const double scaleX = static_cast<double>(width) / cairo_image_surface_get_width(part.get());
    const double scaleY = static_cast<double>(height) / cairo_image_surface_get_height(part.get());
    cairo_scale(own.get(), scaleX, scaleY);
    cairo_set_source_surface(own.get(), part.get(), 0, 0);
    cairo_pattern_t* const source = cairo_get_source(own.get());
    cairo_pattern_set_extend(source, CAIRO_EXTEND_PAD);
    cairo_pattern_set_filter(source, FilterFor(*picture.Texture, std::min(scaleX, scaleY)));
    cairo_paint(own.get());
    return made;
  });
}

const Surface& Painter::Colored(const DrawnPicture& picture, int width, int height) {
  if (HasOwnColors(picture)) return Scaled(picture, width, height);
  return _surfaces.Get(KeyOf(picture, width, height), [&] {
    const Surface& original = Scaled(picture, width, height);
    const PixelColoring coloring({picture.Tint.R, picture.Tint.G, picture.Tint.B, 1},
                                 picture.Change);
    Surface made = MakeSurface(width, height);
    cairo_surface_flush(original.get());
    for (int y = 0; y < height; ++y)
      coloring(RowOf(original, y), width, RowOf(made, y));
    cairo_surface_mark_dirty(made.get());
    return made;
  });
}

// A picture that was shown before, but not like this, may look different again in the next frame.
// Only what is asked for twice is worth being made.
bool Painter::IsMoving(const DrawnPicture& picture, const SurfaceKey& key) {
  const uint32_t texture = picture.Texture->InstanceId();
  _textures.Add(texture);
  if (_surfaces.Has(key) || !_textures.HadLast(texture)) return false;
  return _looks.Add(key) && !_looks.HadLast(key);
}

// Its source is the texture, halved as often as that leaves it as large as it is shown.
void Painter::DrawMoving(const DrawnPicture& picture, const Window& place) {
  const bool isUpright = picture.Place.IsUpright();
  const float wantedWidth = picture.Place.X.Length() * picture.Area.Width;
  const float wantedHeight = picture.Place.Y.Length() * picture.Area.Height;
  int width = std::max(static_cast<int>(std::ceil(picture.Part.Width)), 1);
  int height = std::max(static_cast<int>(std::ceil(picture.Part.Height)), 1);
  while (width / 2 >= wantedWidth && width > 1)
    width = (width + 1) / 2;
  while (height / 2 >= wantedHeight && height > 1)
    height = (height + 1) / 2;
  const Surface& source = Scaled(picture, width, height);
  const Vector2 size{static_cast<float>(width), static_cast<float>(height)};
  MovingPicture moving{.Source = source.get(),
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
  DrawMoving(moving);
}

void Painter::Draw(const DrawnPicture& picture) {
  if (!(picture.Tint.A > kFaintest) || picture.Texture->Width() == 0) return;
  const Window place = Round(picture.Place, picture.Area);
  const bool canMove = !_isCutAskew && picture.Texture->Filter() != FilterMode::Point &&
                       std::max(picture.Part.Width, picture.Part.Height) <= kLargestKept;
  if (canMove && !picture.Place.IsUpright()) return DrawMoving(picture, place);
  if (picture.Place.IsUpright()) {
    if (place.Width() <= 0 || place.Height() <= 0 || place.Misses(_window)) return;
    const SurfaceKey key = KeyOf(picture, place.Width(), place.Height());
    if (canMove && IsMoving(picture, key)) return DrawMoving(picture, place);
    if (place.Width() <= kLargestKept && place.Height() <= kLargestKept) {
      return Put(Colored(picture, place.Width(), place.Height()), place.Left, place.Top,
                 picture.Tint.A);
    }
  }
  const auto pixels = [](float size) {
    return static_cast<int>(std::clamp(std::ceil(size), 1.0F, static_cast<float>(kLargestKept)));
  };
  const int width = pixels(picture.Place.X.Length() * picture.Area.Width);
  const int height = pixels(picture.Place.Y.Length() * picture.Area.Height);
  const Surface& surface = Colored(picture, width, height);
  cairo_t* const context = _context.get();
  SetPlace(context, picture.Place);
  cairo_translate(context, picture.Area.X, picture.Area.Top());
  cairo_scale(context, picture.Area.Width / static_cast<float>(width),
              -picture.Area.Height / static_cast<float>(height));
  cairo_set_source_surface(context, surface.get(), 0, 0);
  cairo_pattern_set_filter(cairo_get_source(context), CAIRO_FILTER_BILINEAR);
  cairo_paint_with_alpha(context, picture.Tint.A);
}

void Painter::Draw(const DrawnShape& shape) {
  // Columns and rows are reckoned from its corners: a place that is none would lie in no picture.
  const auto isPlace = [](Vector2 corner) {
    return std::abs(corner.X) < 1e6F && std::abs(corner.Y) < 1e6F;
  };
  if (!std::ranges::all_of(shape.Corners, isPlace) || !(shape.RimWidth < 1e6F)) return;
  if (shape.Fades && DrawRays(shape)) return;
  if (_isCutAskew) return Put(Paint(shape, _window), _window.Left, _window.Top, 1);
  cairo_surface_flush(_surface.get());
  _shapes.Draw(shape, _surface.get(), _window);
  cairo_surface_mark_dirty(_surface.get());
}

Surface Painter::Paint(DrawnShape shape, const Window& area) {
  const Vector2 corner{static_cast<float>(area.Left), static_cast<float>(area.Top)};
  for (Vector2& each : shape.Corners)
    each = each - corner;
  if (shape.Fades) shape.Fades->Origin = shape.Fades->Origin - corner;
  Surface made = MakeSurface(area.Width(), area.Height());
  _shapes.Draw(shape, made.get(), {0, 0, area.Width(), area.Height()});
  cairo_surface_mark_dirty(made.get());
  return made;
}

// They turn slowly and stand behind several heroes at once: most small ones are there already.
bool Painter::DrawRays(const DrawnShape& shape) {
  constexpr int kLargest = 512;
  constexpr float kSteps = 4;  // within a pixel
  DrawnShape own = shape;
  own.Fades->Origin = {};
  Vector2 low;
  Vector2 high;
  std::vector<int32_t> look;
  for (Vector2& corner : own.Corners) {
    corner = corner - shape.Fades->Origin;
    low = {std::min(low.X, corner.X), std::min(low.Y, corner.Y)};
    high = {std::max(high.X, corner.X), std::max(high.Y, corner.Y)};
    look.push_back(static_cast<int32_t>(std::lround(corner.X * kSteps)));
    look.push_back(static_cast<int32_t>(std::lround(corner.Y * kSteps)));
  }
  const Window area{static_cast<int>(std::floor(low.X)), static_cast<int>(std::floor(low.Y)),
                    static_cast<int>(std::ceil(high.X)), static_cast<int>(std::ceil(high.Y))};
  if (area.IsEmpty() || std::max(area.Width(), area.Height()) > kLargest) return false;
  const uint64_t hash = std::hash<std::string_view>()(
      {reinterpret_cast<const char*>(look.data()), look.size() * sizeof(int32_t)});
  const CacheKey<6> key(static_cast<uint32_t>(hash), static_cast<uint32_t>(hash >> 32),
                        shape.Fill.R, shape.Fill.G, shape.Fill.B, shape.Fill.A);
  const Surface& rays = _rays.Get(key, [&] { return Paint(std::move(own), area); });
  Put(rays, static_cast<int>(std::lround(shape.Fades->Origin.X)) + area.Left,
      static_cast<int>(std::lround(shape.Fades->Origin.Y)) + area.Top, 1);
  return true;
}

void Painter::Draw(const DrawnText& text) {
  cairo_surface_flush(_surface.get());
  for (uint32_t i = 0; i < text.Count; ++i)
    Draw(_list->Letters[text.First + i]);
  cairo_surface_mark_dirty(_surface.get());
}

// Letters stand on whole rows of pixels, unless their line is turned.
void Painter::Draw(const DrawnLetter& letter) {
  const Affine place{RoundSize(letter.Place.X), RoundSize(letter.Place.Y), letter.Place.Origin};
  if (!(letter.Color.A > kFaintest) || !(std::abs(place.Origin.X) < 1e6F) ||
      !(std::abs(place.Origin.Y) < 1e6F)) {
    return;
  }
  const bool isLevel = place.X.Y == 0;
  const auto x = static_cast<int>(std::floor(place.Origin.X * kPhases + 0.5F));
  const auto y = isLevel ? static_cast<int>(std::lround(place.Origin.Y)) * kPhases
                         : static_cast<int>(std::floor(place.Origin.Y * kPhases + 0.5F));
  const int column = x >> 2;
  const int row = y >> 2;
  static_assert(kPhases == 4);
  const int phaseX = x & 3;
  const int phaseY = y & 3;
  const CacheKey<10> key(letter.Face->Number(), letter.Glyph, letter.Stroke, letter.Outline,
                         place.X.X, place.X.Y, place.Y.X, place.Y.Y, phaseX, phaseY);
  const LetterMask& mask = _letters.Get(key, [&] {
    const Vector2 phase{static_cast<float>(phaseX) / kPhases, static_cast<float>(phaseY) / kPhases};
    return letter.Face->Draw(letter.Glyph, letter.Stroke, letter.Outline,
                             {place.X, place.Y, phase});
  });
  if (mask.Coverage.empty()) return;
  const int left = column + mask.Left;
  const int top = row + mask.Top;
  const Window area{left, top, left + mask.Width, top + mask.Height};
  if (area.Misses(_window)) return;
  if (_isCutAskew) {
    BlendAskew(mask, area, letter.Color);
  } else {
    Blend(mask, area, letter.Color);
  }
}

void Painter::Blend(const LetterMask& mask, Window place, const Color& color) {
  const auto channel = [](float part) {
    return static_cast<int>(std::clamp(part, 0.0F, 1.0F) * 255 + 0.5F);
  };
  const int colors[] = {channel(color.B), channel(color.G), channel(color.R)};
  const int alpha = channel(color.A) + 1;  // so that 256 is the whole
  const int left = std::max(place.Left, _window.Left);
  const int right = std::min(place.Right, _window.Right);
  uint8_t* const pixels = cairo_image_surface_get_data(_surface.get());
  for (int y = std::max(place.Top, _window.Top); y < std::min(place.Bottom, _window.Bottom); ++y) {
    const uint8_t* covered =
        &mask.Coverage[static_cast<size_t>(y - place.Top) * static_cast<size_t>(mask.Width) +
                       static_cast<size_t>(left - place.Left)];
    uint8_t* pixel = pixels + static_cast<ptrdiff_t>(y) * BytesInRow() + ptrdiff_t{4} * left;
    for (int x = left; x < right; ++x, ++covered, pixel += 4) {
      if (*covered == 0) continue;
      const int part = (*covered + (*covered >> 7)) * alpha;
      for (int i = 0; i < 3; ++i)
        pixel[i] = static_cast<uint8_t>(pixel[i] + (((colors[i] - pixel[i]) * part + 32768) >> 16));
    }
  }
}

void Painter::BlendAskew(const LetterMask& mask, Window place, const Color& color) {
  const Surface surface(cairo_image_surface_create(CAIRO_FORMAT_A8, mask.Width, mask.Height));
  uint8_t* const rows = cairo_image_surface_get_data(surface.get());
  const int stride = cairo_image_surface_get_stride(surface.get());
  for (int y = 0; y < mask.Height; ++y) {
    std::copy_n(&mask.Coverage[static_cast<size_t>(y) * static_cast<size_t>(mask.Width)],
                mask.Width, rows + static_cast<ptrdiff_t>(y) * stride);
  }
  cairo_surface_mark_dirty(surface.get());
  cairo_surface_mark_dirty(_surface.get());
  cairo_identity_matrix(_context.get());
  SetSource(_context.get(), color);
  cairo_mask_surface(_context.get(), surface.get(), place.Left, place.Top);
  cairo_surface_flush(_surface.get());
}

}  // namespace Platform
