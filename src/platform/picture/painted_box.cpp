#include "platform/picture/painted_box.h"

#include <algorithm>
#include <numbers>

namespace Platform {
namespace {

constexpr int kShadowSteps = 5;
constexpr float kShadowStrength = 0.09F;  // alpha of each step of the soft shadow
constexpr float kDropStrength = 0.33F;
constexpr float kLightStrength = 0.38F;
constexpr float kLipStrength = 0.25F;
constexpr float kLineStrength = 0.14F;

Rect Grow(const Rect& area, float by) {
  return {area.X - by, area.Y - by, area.Width + 2 * by, area.Height + 2 * by};
}

// Paints the soft shadow and the hard one. Both are a little lower than the box.
void PaintShadows(cairo_t* context, const DrawnBox& box) {
  for (int i = 0; box.Shadow > 0 && i < kShadowSteps; ++i) {
    const float reach = box.Shadow * static_cast<float>(i) / kShadowSteps;
    Rect area = Grow(box.Area, reach - box.Shadow / 3);
    area.Y -= box.Shadow / 2;
    Outline(context, area, box.Radius + reach);
    SetSource(context, {0, 0, 0, kShadowStrength});
    cairo_fill(context);
  }
  if (!(box.Drop > 0)) return;
  Outline(context, {box.Area.X, box.Area.Y - box.Drop, box.Area.Width, box.Area.Height},
          box.Radius);
  SetSource(context, {0, 0, 0, kDropStrength});
  cairo_fill(context);
}

// Fills the box. The fill ends under the middle of an opaque rim, so that its colour doesn't shine
// through at the edge.
void PaintGround(cairo_t* context, const DrawnBox& box) {
  const float inset = box.Rim.A >= 1 ? box.RimWidth / 2 : 0;
  Outline(context, Grow(box.Area, -inset), std::max(box.Radius - inset, 0.0F));
  if (box.Top == box.Bottom) {
    SetSource(context, box.Top);
  } else {
    const SurfacePattern colors(cairo_pattern_create_linear(0, box.Area.Top(), 0, box.Area.Y));
    cairo_pattern_add_color_stop_rgba(colors.get(), 0, box.Top.R, box.Top.G, box.Top.B, box.Top.A);
    cairo_pattern_add_color_stop_rgba(colors.get(), 1, box.Bottom.R, box.Bottom.G, box.Bottom.B,
                                      box.Bottom.A);
    cairo_set_source(context, colors.get());
  }
  cairo_fill(context);
}

// Fills a strip of the height `up` along the lower edge of the area. If `up` is negative, the strip
// is along the upper edge.
void PaintEdge(cairo_t* context, const Rect& area, float radius, float up, const Color& color) {
  cairo_save(context);
  Outline(context, area, radius);
  cairo_clip(context);
  Outline(context, {area.X, area.Y + up, area.Width, area.Height}, radius);
  cairo_rectangle(context, area.X - 1, area.Y - area.Height, area.Width + 2, 3 * area.Height);
  cairo_set_fill_rule(context, CAIRO_FILL_RULE_EVEN_ODD);
  SetSource(context, color);
  cairo_fill(context);
  cairo_restore(context);
}

// Draws a line along the inside of the area's edge. Filling the space between two outlines is
// faster than stroking one.
void PaintLine(cairo_t* context, const Rect& area, float radius, float width, const Color& color) {
  const Rect inner = Grow(area, -width);
  Outline(context, area, radius);
  if (inner.Width > 0 && inner.Height > 0) AddOutline(context, inner, radius - width);
  cairo_set_fill_rule(context, CAIRO_FILL_RULE_EVEN_ODD);
  SetSource(context, color);
  cairo_fill(context);
  cairo_set_fill_rule(context, CAIRO_FILL_RULE_WINDING);
}

}  // namespace

void Outline(cairo_t* context, const Rect& area, float radius) {
  cairo_new_path(context);
  AddOutline(context, area, radius);
}

void AddOutline(cairo_t* context, const Rect& area, float wantedRadius) {
  const double radius =
      std::clamp(wantedRadius, 0.0F, std::max(std::min(area.Width, area.Height) / 2, 0.0F));
  cairo_new_sub_path(context);
  if (radius <= 0) return cairo_rectangle(context, area.X, area.Y, area.Width, area.Height);
  constexpr double quarter = std::numbers::pi / 2;
  cairo_arc(context, area.Right() - radius, area.Y + radius, radius, -quarter, 0);
  cairo_arc(context, area.Right() - radius, area.Top() - radius, radius, 0, quarter);
  cairo_arc(context, area.X + radius, area.Top() - radius, radius, quarter, 2 * quarter);
  cairo_arc(context, area.X + radius, area.Y + radius, radius, 2 * quarter, 3 * quarter);
  cairo_close_path(context);
}

void PaintBox(cairo_t* context, const DrawnBox& box) {
  PaintShadows(context, box);
  PaintGround(context, box);
  const Rect inner = Grow(box.Area, -box.RimWidth);
  const float innerRadius = std::max(box.Radius - box.RimWidth, 0.0F);
  if (box.Light > 0) PaintEdge(context, inner, innerRadius, -box.Light, {1, 1, 1, kLightStrength});
  if (box.Lip > 0) PaintEdge(context, inner, innerRadius, box.Lip, {0, 0, 0, kLipStrength});
  if (box.Line > 0) PaintLine(context, inner, innerRadius, box.Line, {1, 1, 1, kLineStrength});
  if (box.RimWidth > 0) PaintLine(context, box.Area, box.Radius, box.RimWidth, box.Rim);
}

bool HasOneColor(const DrawnBox& box) {
  return box.Top == box.Bottom && box.RimWidth <= 0 && box.Shadow <= 0 && box.Drop <= 0 &&
         box.Light <= 0 && box.Lip <= 0 && box.Line <= 0;
}

}  // namespace Platform
