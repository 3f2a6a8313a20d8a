/*
 * Computes the shapes of explosions, beams and lightning bolts anew on each call of Draw. Every
 * effect derives its size and opacity from Progress() and from the look, end point or grow time
 * that was set beforehand, so it keeps no state between frames. BombBlast works out a radius and
 * an opacity and passes them to the helpers for stars, discs and rings, while the beam and the
 * lightning build their layers in place. The order of the calls matters, because wide coloured
 * layers have to be added before the narrow white ones that lie on top.
 */
#include "battle/scene/bombs/bomb_blast.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <vector>

#include "battle/scene/items/item_picture.h"
#include "platform/fields/class_info.h"
#include "platform/picture/drawing.h"

namespace Brannick::BattleScene {

namespace {

using Paint = Platform::Color;  // not called Color, because graphics have a member Color
using Platform::Drawing;
using Platform::Vector2;

const Platform::Registered<BombBlast, BombBeam, LightningEffect> registered;

constexpr float kTurn = 2 * std::numbers::pi_v<float>;
constexpr Paint kInk{0.106F, 0.086F, 0.188F, 1};
constexpr Paint kGlow{1, 0.83F, 0.3F, 1};

Paint Faded(Paint color, float alpha) {
  color.A *= alpha;
  return color;
}

Vector2 Around(float angle) {
  return {std::cos(angle), std::sin(angle)};
}

// `turn` counts full turns, so 0.25 is a quarter. With 11 points there are 22 corners: 0, 4, 8 and
// so on up to 20 reach the full size, 2, 6 and so on up to 18 reach 84 percent of it, and the odd
// ones are the notches. Because 11 is odd, the tips at corners 20 and 0 are both long and stand
// side by side.
void DrawStar(Drawing& drawing, float size, int points, float turn, const Paint& fill,
              float rimWidth, float alpha) {
  std::vector<Vector2> corners;
  corners.reserve(static_cast<size_t>(points) * 2);
  for (int i = 0; i < 2 * points; ++i) {
    // Long and short points alternate.
    const float radius = i % 2 == 1 ? 0.58F : i % 4 == 0 ? 1.0F : 0.84F;
    const float angle = (static_cast<float>(i) / static_cast<float>(2 * points) + turn) * kTurn;
    corners.push_back(Around(angle) * (size * radius));
  }
  drawing.Add(Drawing::Shape{corners, Faded(fill, alpha), rimWidth, Faded(kInk, alpha)});
}

constexpr int kSideCount = 36;  // of a polygon that looks round

Vector2 OnRing(int corner, float radius) {
  return Around(static_cast<float>(corner) / kSideCount * kTurn) * radius;
}

void DrawDisc(Drawing& drawing, float radius, const Paint& color) {
  std::array<Vector2, kSideCount> corners;
  for (int i = 0; i < kSideCount; ++i)
    corners.at(static_cast<size_t>(i)) = OnRing(i, radius);
  drawing.Add(Drawing::Shape{corners, color});
}

// The ring is a single polygon. It runs around the outer edge and back along the inner edge.
void DrawRing(Drawing& drawing, float radius, float width, const Paint& color) {
  // Both loops include corner kSideCount, which falls on corner 0 again. This closes the band
  // without a gap and makes 2 * 37 = 74 corners.
  std::vector<Vector2> corners;
  corners.reserve(2 * (kSideCount + 1));
  for (int i = 0; i <= kSideCount; ++i)
    corners.push_back(OnRing(i, radius + width / 2));
  // For a small ring the inner radius would be negative and the edge would reappear on the
  // opposite side. Radius 3 and width 13 would give -3.5, so the inner edge shrinks to the centre
  // instead.
  for (int i = kSideCount; i >= 0; --i)
    corners.push_back(OnRing(i, std::max(radius - width / 2, 0.0F)));
  drawing.Add(Drawing::Shape{corners, color});
}

constexpr float kShine = 0.18F;  // opacity of the area within a ring

void DrawShiningRing(Drawing& drawing, float radius, float width, const Paint& color, float alpha) {
  // A ring whose StartRadius is 0 has no extent yet at progress 0.
  if (radius <= 0) return;
  DrawDisc(drawing, radius, Faded(color, kShine * alpha));
  DrawRing(drawing, radius, width, Faded(color, alpha));
}

// Draws five coloured rings, one inside the other. Their glows overlap within the innermost ring,
// so they are drawn there as a single disc in a blended colour.
void DrawRainbow(Drawing& drawing, float radius, float alpha) {
  constexpr int rings = 5;
  constexpr float distance = 13;
  const auto colorOf = [](int ring) { return ColorOf(static_cast<Battle::ElementColor>(ring)); };
  // `shine` holds colour already multiplied by opacity, as if five discs were laid over each
  // other. With `alpha` 1 each disc covers 18 percent, so the opacity grows to 1 - 0.82^5, about
  // 0.63.
  Paint shine{0, 0, 0, 0};
  for (int i = 0; i < rings; ++i) {
    const float part = kShine * alpha;
    const Paint color = colorOf(i);
    shine = {shine.R + (color.R - shine.R) * part, shine.G + (color.G - shine.G) * part,
             shine.B + (color.B - shine.B) * part, shine.A + (1 - shine.A) * part};
  }
  const float inner = radius - distance * (rings - 1);
  // Dividing by the opacity restores the plain colour, so it must not be 0, as it is once the
  // blast has faded out. `inner` is `radius` - 52, so a smaller rainbow has no disc.
  if (inner > 0 && shine.A > 0) {
    DrawDisc(drawing, inner, {shine.R / shine.A, shine.G / shine.A, shine.B / shine.A, shine.A});
  }
  for (int i = 0; i < rings; ++i) {
    // A radius of 60 gives rings at 60, 47, 34, 21 and 8. At a radius of 30 only the first three
    // exist.
    const float own = radius - distance * static_cast<float>(i);
    if (own > 0) DrawRing(drawing, own, 11, Faded(colorOf(i), alpha));
  }
}

}  // namespace

void BombBlast::Draw(Drawing& drawing) const {
  const float progress = Progress();
  const float alpha = drawing.Alpha() * std::min((1 - progress) * 2.4F, 1.0F);
  if (_look.RingRadius > 0) {
    // The ring starts fast and slows down: halfway through, it has covered 75 percent of its way.
    // DestroyGiantColorBombBehaviour::Explode repeats this curve to time its items, so both have
    // to change together.
    const float run = 1 - (1 - progress) * (1 - progress);
    const float radius = _look.StartRadius + (_look.RingRadius - _look.StartRadius) * run;
    if (_look.IsRainbow) {
      DrawRainbow(drawing, radius, alpha);
    } else {
      DrawShiningRing(drawing, radius, 13 * (1 - 0.6F * progress), kGlow, alpha);
      DrawShiningRing(drawing, radius * 0.86F, 5, {1, 1, 1, 1}, alpha * 0.8F);
    }
  }
  // The star pops out and shrinks again.
  const float size = _look.Size * (progress < 0.25F ? 0.5F + 2.4F * progress
                                                    : 1.1F - 0.55F * (progress - 0.25F) / 0.75F);
  const float turn = 0.03F * progress;
  DrawStar(drawing, size, 11, turn, _look.Tint, std::max(size * 0.035F, 2.5F), alpha);
  // 0.045 is about half of the 1/11 turn between two tips, so the tips of this star show in the
  // notches of the larger one.
  DrawStar(drawing, size * 0.76F, 11, turn + 0.045F, kGlow, 0, alpha);
  DrawStar(drawing, size * 0.52F, 11, turn, {1, 1, 1, 1}, 0, alpha);
}

void BombBeam::Draw(Drawing& drawing) const {
  const float progress = Progress();
  // Both ends move at the same speed, and the nearer one stops at its own edge. With Back 100,
  // Front 300 and `run` 0.5, the beam reaches 100 back and 150 forward. RunTime must not be 0.
  const float run = std::min(progress / _look.RunTime, 1.0F);
  const float farthest = std::max(_look.Back, _look.Front);
  const float alpha =
      drawing.Alpha() * (progress < 0.7F ? 1.0F : std::max((1 - progress) / 0.3F, 0.0F));
  const float width = _look.Width * (1 - 0.35F * progress);
  // The ends extend by a share of the layer's own thickness, so inner layers are shorter as well
  // as thinner and leave a coloured border all round.
  const auto layer = [&](float thickness, const Paint& top, const Paint& bottom) {
    const float back = std::min(_look.Back, farthest * run) + thickness * 0.4F;
    const float front = std::min(_look.Front, farthest * run) + thickness * 0.4F;
    drawing.Add(Drawing::Box{
        .Area = _look.IsRow ? Platform::Rect{-back, -thickness / 2, back + front, thickness}
                            : Platform::Rect{-thickness / 2, -back, thickness, back + front},
        .Top = top,
        .Bottom = bottom,
        .Radius = thickness / 2,
        .Alpha = alpha});
  };
  layer(width, {1, 0.55F, 0.1F, 1}, {0.96F, 0.42F, 0.06F, 1});
  layer(width * 0.7F, kGlow, {1, 0.74F, 0.2F, 1});
  layer(width * 0.36F, {1, 1, 1, 1}, {1, 0.98F, 0.86F, 1});
}

void LightningEffect::Draw(Drawing& drawing) const {
  const float progress = Progress();
  const float grown = std::min(progress / _growTime, 1.0F);
  const float length = _way.Length() * grown;
  // This also covers a `_way` of length 0, which the next line would divide by.
  if (length < 1) return;
  const Vector2 along = _way / _way.Length();
  const Vector2 across{-along.Y, along.X};
  const float alpha = drawing.Alpha() * std::min((1 - progress) * 6, 1.0F);
  constexpr int joints = 7;
  // The lightning changes its path several times.
  const auto course = static_cast<uint32_t>(progress * 14);
  std::array<Vector2, joints + 1> path;
  for (int i = 0; i <= joints; ++i) {
    // The offset depends only on `course` and the joint, so the bolt keeps its shape for 1/14 of
    // its duration and then jumps to another. The unsigned product may wrap around. The first and
    // last joints stay on the axis, so the bolt starts and ends exactly where it should.
    const uint32_t draw = (course * 2654435761U + static_cast<uint32_t>(i) * 2246822519U) >> 9;
    const float aside = i == 0 || i == joints ? 0.0F
                                              : (static_cast<float>(draw % 200) / 100 - 1) *
                                                    std::min(length * 0.12F, 15.0F);
    path.at(static_cast<size_t>(i)) =
        along * (length * static_cast<float>(i) / joints) + across * aside;
  }
  // `width` is half the thickness: the polygon follows the path on one side and returns on the
  // other. Both lines use the same `path`, so the white core stays inside the coloured bolt.
  const auto line = [&](float width, const Paint& color) {
    std::vector<Vector2> corners;
    for (const Vector2& joint : path)
      corners.push_back(joint + across * width);
    for (auto joint = path.rbegin(); joint != path.rend(); ++joint)
      corners.push_back(*joint - across * width);
    drawing.Add(Drawing::Shape{corners, Faded(color, alpha)});
  };
  line(6.5F, Color());
  line(2.4F, {1, 1, 1, 1});
}

}  // namespace Brannick::BattleScene
