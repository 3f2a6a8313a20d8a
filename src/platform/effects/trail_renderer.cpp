#include "platform/effects/trail_renderer.h"

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/frame/runtime.h"

namespace Platform {
namespace {

const Registered<TrailRenderer> registered;

}  // namespace

void TrailRenderer::Describe(Fields& fields) {
  Renderer::Describe(fields);
  fields(FIELDS(_colors, _seconds, _isEmitting));
  fields.Call("Clear", &TrailRenderer::Clear);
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
