#include "platform/picture/changed_area.h"

#include <algorithm>
#include <cmath>
#include <span>

namespace Platform {
namespace {

constexpr int kBandHeight = 64;    // in pixels; see the class Bands
constexpr float kLetterReach = 2;  // how far a letter may reach from its origin, in letter sizes

class Reach {
 public:
  void Add(Vector2 point, float margin) {
    _isNumber &= std::isfinite(point.X) && std::isfinite(point.Y) && std::isfinite(margin);
    _left = std::min(_left, point.X - margin);
    _top = std::min(_top, point.Y - margin);
    _right = std::max(_right, point.X + margin);
    _bottom = std::max(_bottom, point.Y + margin);
  }
  void Add(const Affine& place, const Rect& area, float margin) {
    for (const Vector2 corner : {Vector2{area.X, area.Y}, Vector2{area.Right(), area.Y},
                                 Vector2{area.X, area.Top()}, Vector2{area.Right(), area.Top()}})
      Add(place(corner), margin);
  }

  // Returns the whole screen if a coordinate isn't finite, since the item could then be anywhere.
  PixelArea Pixels(const PixelArea& screen) const {
    if (!_isNumber) return screen;
    const auto pixel = [](float value) { return static_cast<int>(std::clamp(value, -1e6F, 1e6F)); };
    return PixelArea{pixel(std::floor(_left)) - 1, pixel(std::floor(_top)) - 1,
                     pixel(std::ceil(_right)) + 1, pixel(std::ceil(_bottom)) + 1}
        .Within(screen);
  }

 private:
  bool _isNumber = true;
  float _left = 1e6F;
  float _top = 1e6F;
  float _right = -1e6F;
  float _bottom = -1e6F;
};

float ScaleOf(const Affine& place) {
  return std::max(place.X.Length(), place.Y.Length());
}

void Add(Reach& reach, const DrawnBox& box, const DisplayList&) {
  reach.Add(box.Place, box.Area, std::max(box.Shadow * 1.5F, box.Drop) * ScaleOf(box.Place));
}
// Pictures that aren't upright have soft edges, which reach half a texture pixel further. If the
// texture is enlarged, this can be several pixels on the screen.
void Add(Reach& reach, const DrawnPicture& picture, const DisplayList&) {
  const float edge = picture.Place.IsUpright() ? 0 : 0.5F;
  const float x = edge * picture.Area.Width / std::max(picture.Part.Width, 1.0F);
  const float y = edge * picture.Area.Height / std::max(picture.Part.Height, 1.0F);
  const Rect& area = picture.Area;
  reach.Add(picture.Place, {area.X - x, area.Y - y, area.Width + 2 * x, area.Height + 2 * y}, 0);
}
void Add(Reach& reach, const DrawnShape& shape, const DisplayList&) {
  for (const Vector2 corner : shape.Corners)
    reach.Add(corner, shape.RimWidth);
}

std::span<const DrawnLetter> LettersOf(const DisplayList& list, const DrawnText& text) {
  return {list.Letters.data() + text.First, text.Count};
}

void Add(Reach& reach, const DrawnText& text, const DisplayList& list) {
  for (const DrawnLetter& letter : LettersOf(list, text))
    reach.Add(letter.Place.Origin,
              (kLetterReach + letter.Stroke + letter.Outline) * ScaleOf(letter.Place));
}

// Returns an area that contains everything that the clip and its outer clips leave visible.
PixelArea WindowOf(const DisplayList& list, int32_t clip) {
  PixelArea window{0, 0, list.Width, list.Height};
  for (; clip >= 0; clip = list.Clips[static_cast<size_t>(clip)].Outer) {
    Reach reach;
    for (const Vector2 corner : list.Clips[static_cast<size_t>(clip)].Corners)
      reach.Add(corner, 0);
    window = reach.Pixels(window);
  }
  return window;
}

bool HaveSameClips(const DisplayList& a, int32_t clipA, const DisplayList& b, int32_t clipB) {
  while (clipA >= 0 && clipB >= 0) {
    const DrawnClip& first = a.Clips[static_cast<size_t>(clipA)];
    const DrawnClip& second = b.Clips[static_cast<size_t>(clipB)];
    if (first.Corners != second.Corners) return false;
    clipA = first.Outer;
    clipB = second.Outer;
  }
  return clipA < 0 && clipB < 0;
}

bool LookSame(const DisplayList& a, const DisplayList::Item& itemA, const DisplayList& b,
              const DisplayList::Item& itemB) {
  const auto* const textA = std::get_if<DrawnText>(&itemA.What);
  const auto* const textB = std::get_if<DrawnText>(&itemB.What);
  const bool areSame = textA && textB
                           ? std::ranges::equal(LettersOf(a, *textA), LettersOf(b, *textB))
                           : itemA.What == itemB.What;
  return areSame && HaveSameClips(a, itemA.Clip, b, itemB.Clip);
}

// Collects changes. Each band of the screen has one area, which contains all changes in the band.
class Bands {
 public:
  explicit Bands(const DisplayList& list)
      : _bands(static_cast<size_t>(list.Height / kBandHeight + 1)) {}

  void Add(const DisplayList& list, const DisplayList::Item& item) {
    const PixelArea area = ReachOf(list, item).Within(WindowOf(list, item.Clip));
    if (area.IsEmpty()) return;
    for (int i = area.Top / kBandHeight; i * kBandHeight < area.Bottom; ++i) {
      const PixelArea band{area.Left, i * kBandHeight, area.Right, (i + 1) * kBandHeight};
      PixelArea& changed = _bands[static_cast<size_t>(i)];
      changed = changed.With(area.Within(band));
    }
  }

  // Combines the areas of adjacent bands.
  std::vector<PixelArea> Areas() const {
    std::vector<PixelArea> areas;
    bool goesOn = false;
    for (const PixelArea& band : _bands) {
      if (!band.IsEmpty()) {
        if (goesOn) {
          areas.back() = areas.back().With(band);
        } else {
          areas.push_back(band);
        }
      }
      goesOn = !band.IsEmpty();
    }
    return areas;
  }

 private:
  std::vector<PixelArea> _bands;
};

}  // namespace

PixelArea PixelArea::Within(const PixelArea& other) const {
  return {std::max(Left, other.Left), std::max(Top, other.Top), std::min(Right, other.Right),
          std::min(Bottom, other.Bottom)};
}

PixelArea PixelArea::With(const PixelArea& other) const {
  if (IsEmpty()) return other;
  if (other.IsEmpty()) return *this;
  return {std::min(Left, other.Left), std::min(Top, other.Top), std::max(Right, other.Right),
          std::max(Bottom, other.Bottom)};
}

PixelArea ReachOf(const DisplayList& list, const DisplayList::Item& item) {
  Reach reach;
  std::visit([&](const auto& what) { Add(reach, what, list); }, item.What);
  return reach.Pixels({0, 0, list.Width, list.Height});
}

// Compares the items one by one if both lists have the same length. Otherwise everything between
// their common beginning and their common end counts as changed.
std::vector<PixelArea> FindChanges(const DisplayList& before, const DisplayList& after) {
  if (before.Width != after.Width || before.Height != after.Height ||
      before.Background != after.Background) {
    return {{0, 0, after.Width, after.Height}};
  }
  Bands bands(after);
  const auto& old = before.Items;
  const auto& now = after.Items;
  const auto compare = [&](size_t i, size_t k) {
    const bool areSame = LookSame(before, old[i], after, now[k]);
    if (!areSame) {
      bands.Add(before, old[i]);
      bands.Add(after, now[k]);
    }
    return areSame;
  };
  if (old.size() == now.size()) {
    for (size_t i = 0; i < old.size(); ++i)
      compare(i, i);
    return bands.Areas();
  }
  const size_t common = std::min(old.size(), now.size());
  size_t first = 0;
  while (first < common && LookSame(before, old[first], after, now[first]))
    ++first;
  size_t last = 0;
  while (last < common - first &&
         LookSame(before, old[old.size() - 1 - last], after, now[now.size() - 1 - last]))
    ++last;
  for (size_t i = first; i < old.size() - last; ++i)
    bands.Add(before, old[i]);
  for (size_t i = first; i < now.size() - last; ++i)
    bands.Add(after, now[i]);
  return bands.Areas();
}

}  // namespace Platform
