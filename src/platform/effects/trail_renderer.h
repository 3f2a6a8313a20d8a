#pragma once

#include <deque>

#include "platform/effects/gradient.h"
#include "platform/effects/renderer.h"

namespace Platform {

// Draws a trail where its object has moved recently.
class TrailRenderer : public Renderer {
 public:
  struct Point {
    Vector3 Position;
    double Time;
  };

  const std::deque<Point>& Points() const { return _points; }
  void Clear() { _points.clear(); }
  const Gradient& Colors() const { return _colors; }
  void SetColors(Gradient colors) { _colors = std::move(colors); }

  void Draw(Drawing& drawing) const override;
  void Describe(Fields& fields) override;
  void OnLateUpdate() override;
  void OnDisabled() override { Clear(); }

 private:
  Gradient _colors;
  float _seconds = 1;  // how long each point stays
  bool _isEmitting = true;
  std::deque<Point> _points;
};

}  // namespace Platform
