/*
 * Thin helpers around cairo that create image surfaces with an owner, address their pixels and
 * pass on the game's own colours and transforms.
 */
#include "platform/picture/surface.h"

namespace Platform {

Surface MakeSurface(int width, int height) {
  return Surface(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height));
}

// The stride counts bytes and can exceed the width of the pixels, so the row is found before the
// cast.
uint32_t* RowOf(cairo_surface_t* surface, int y) {
  return reinterpret_cast<uint32_t*>(cairo_image_surface_get_data(surface) +
                                     static_cast<ptrdiff_t>(y) *
                                         cairo_image_surface_get_stride(surface));
}

void SetSource(cairo_t* context, const Color& color, float alpha) {
  cairo_set_source_rgba(context, color.R, color.G, color.B, color.A * alpha);
}

// Replaces the context's matrix instead of multiplying it, so earlier places don't add up.
void SetPlace(cairo_t* context, const Affine& place) {
  cairo_matrix_t matrix;
  cairo_matrix_init(&matrix, place.X.X, place.X.Y, place.Y.X, place.Y.Y, place.Origin.X,
                    place.Origin.Y);
  cairo_set_matrix(context, &matrix);
}

}  // namespace Platform
