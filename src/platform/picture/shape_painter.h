#pragma once

#include <span>
#include <vector>

#include "platform/picture/changed_area.h"
#include "platform/picture/surface.h"

namespace Platform {

// Fills outlines. Effects are full of shapes that look different in each frame, and cairo takes
// several times as long for them.
class ShapePainter {
 public:
  // A pixel looks the same through each window.
  void Draw(const DrawnShape& shape, cairo_surface_t* target, const PixelArea& window);

 private:
  struct Edge {
    Vector2 High;  // its end with the smaller Y
    Vector2 Low;
    float Side;  // 1 or -1, which all pixels at its right are in
  };

  void AddOutline(std::span<const Vector2> corners);
  void AddRim(std::span<const Vector2> corners, float width);
  template <class Paint>
  void Fill(cairo_surface_t* target, const PixelArea& window, const Paint& paint);
  template <class Paint>
  void Sweep(cairo_surface_t* target, int y, int first, float* changes, const Paint& paint);
  void Cover(const Edge& edge, int top, int bottom);
  void CoverInRow(float* changes, float low, float high, float height) const;

  std::vector<Edge> _edges;
  // Of some rows: by how much more each pixel is covered than the one at its left.
  std::vector<float> _changes;
  int _left = 0;  // of these rows
  int _width = 0;
};

}  // namespace Platform
