/*
 * In every late update, chooses a config by the markers' positions on the screen and hands its
 * target and axes to the FollowBehaviour. If no config is found, following stops and the rectangle
 * goes back to the position it had in OnAwake.
 */
#include "framework/core/engine/extended_follow_behaviour.h"

#include <algorithm>
#include <cmath>

#include "framework/core/engine/follow_behaviour.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/camera.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/screen_view.h"

namespace Ostrel::Vantic {
namespace {

const Platform::Registered<ExtendedFollowBehaviour> registered;

}  // namespace

void ExtendedFollowBehaviour::FollowConfig::Describe(Platform::Fields& fields) {
  fields.Optional(FIELDS(Marker, Target));
  fields(FIELDS(FollowX, FollowY));
}

void ExtendedFollowBehaviour::Describe(Platform::Fields& fields) {
  UiComponent::Describe(fields);
  fields.SameObject(FIELDS(_followBehaviour));
  fields(FIELDS(_markers, _configs));
}

Platform::Vector2 ExtendedFollowBehaviour::GetScreenWidthBounds() {
  const int width = static_cast<int>(Platform::ScreenView::Current().ScreenSize().X);
  // With a width of 1000, the bounds are -499 and 1499. The first division is between integers and
  // drops a fraction.
  return {static_cast<float>(-width / 2 + 1), std::floor(1.5F * static_cast<float>(width)) - 1};
}

bool ExtendedFollowBehaviour::IsInScreenRange(const Platform::Vector3& worldPosition) const {
  const float x = Platform::Camera::Main().WorldToScreenPoint(worldPosition).X;
  // Both bounds are exclusive. Only x counts, so a marker far above or below the screen is still
  // in range.
  return x > _bounds.X && x < _bounds.Y;
}

void ExtendedFollowBehaviour::OnAwake() {
  UiComponent::OnAwake();
  // Has to be saved before following starts to move the rectangle, because Apply restores it.
  _anchoredPosition = Rectangle().AnchoredPosition();
  _bounds = GetScreenWidthBounds();
}

void ExtendedFollowBehaviour::OnLateUpdate() {
  if (_followBehaviour) Apply(FindConfig());
}

// Looks for the last marker in `_markers` that is near the screen, and returns its config.
const ExtendedFollowBehaviour::FollowConfig* ExtendedFollowBehaviour::FindConfig() const {
  // Searching backwards gives later markers priority when several are in range. Empty handles are
  // skipped.
  const auto marker = std::find_if(_markers.rbegin(), _markers.rend(), [&](const auto& each) {
    return each && IsInScreenRange(each->Position());
  });
  if (marker == _markers.rend()) return nullptr;
  // If several configs share the marker, the first one wins. If none has it, the result is null,
  // and earlier markers aren't tried.
  const auto config = std::ranges::find(_configs, *marker, &FollowConfig::Marker);
  return config == _configs.end() ? nullptr : &*config;
}

void ExtendedFollowBehaviour::Apply(const FollowConfig* config) {
  // SetTarget would move the rectangle at once, still with the old axes. ChangeTarget leaves the
  // move to the next update, when the axes below are set too.
  _followBehaviour->ChangeTarget(config ? config->Target.Get() : nullptr);
  _followBehaviour->SetFollowX(config && config->FollowX);
  _followBehaviour->SetFollowY(config && config->FollowY);
  if (!config) Rectangle().SetAnchoredPosition(_anchoredPosition);
}

}  // namespace Ostrel::Vantic
