#pragma once

#include <span>
#include <vector>

#include "platform/picture/changed_area.h"
#include "platform/picture/surface.h"

namespace Platform {

// Draws filled polygons. Effects have many shapes that look different in each frame, and cairo
// takes several times as long to draw them.
class ShapePainter {
 public:
  // Draws the part of the shape in the window. Each pixel looks the same, whatever the window is.
  void Draw(const DrawnShape& shape, cairo_surface_t* target, const PixelArea& window);

 private:
  struct Edge {
    Vector2 High;  // the end with the smaller Y
    Vector2 Low;
    float Side;  // 1 or -1, the edge's direction; added to the coverage of all pixels to its right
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
  // For each pixel of several rows: how much more of it is covered than of the pixel to its left.
  std::vector<float> _changes;
  int _left = 0;  // the column of the first value in each row of `_changes`
  int _width = 0;
};

}  // namespace Platform
