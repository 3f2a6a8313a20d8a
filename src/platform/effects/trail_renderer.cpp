#include "platform/effects/trail_renderer.h"

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/frame/runtime.h"
#include "platform/picture/drawing.h"

namespace Platform {
namespace {

const Registered<TrailRenderer> registered;

constexpr float kWidth = 8;  // in units of the world

}  // namespace

void TrailRenderer::Describe(Fields& fields) {
  Renderer::Describe(fields);
  fields(FIELDS(_colors, _seconds, _isEmitting));
  fields.Call("Clear", &TrailRenderer::Clear);
}

// The trail becomes thinner towards its oldest point.
void TrailRenderer::Draw(Drawing& drawing) const {
  drawing.EnterWorld();
  const auto last = static_cast<float>(std::max(_points.size(), size_t{2}) - 1);
  for (size_t i = 1; i < _points.size(); ++i) {
    const Vector2 from = _points[i - 1].Position.Flat();
    const Vector2 to = _points[i].Position.Flat();
    const float length = (to - from).Length();
    if (!(length > 0)) continue;
    const Vector2 side = Vector2{from.Y - to.Y, to.X - from.X} * (kWidth / 2 / length);
    const float begin = static_cast<float>(i - 1) / last;
    const float end = static_cast<float>(i) / last;
    const Vector2 corners[] = {from + side * begin, to + side * end, to - side * end,
                               from - side * begin};
    drawing.Add(
        Drawing::Shape{.Corners = corners, .Fill = Change().Apply(_colors.Evaluate(1 - end))});
  }
}

void TrailRenderer::OnLateUpdate() {
  const double now = Runtime::Current().Time().Time;
  while (!_points.empty() && _points.front().Time + _seconds <= now)
    _points.pop_front();
  if (!_isEmitting) return;
  const Vector3 position = Transform().Position();
  if (_points.empty() || _points.back().Position != position) _points.push_back({position, now});
}

}  // namespace Platform
