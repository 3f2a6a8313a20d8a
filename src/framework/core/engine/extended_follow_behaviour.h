#pragma once

#include <vector>

#include "platform/scene/handle.h"
#include "platform/ui/ui_component.h"

namespace Ostrel::Vantic {

class FollowBehaviour;

// Switches the target of a FollowBehaviour. Each target belongs to a marker object, and is followed
// while that marker is near the visible screen.
class ExtendedFollowBehaviour : public Platform::UiComponent {
 public:
  struct FollowConfig {
    Platform::Handle<Platform::RectTransform> Marker;
    Platform::Handle<Platform::RectTransform> Target;
    bool FollowX = false;
    bool FollowY = false;

    void Describe(Platform::Fields& fields);
  };

  bool IsInScreenRange(const Platform::Vector3& worldPosition) const;
  // Returns the range of x, in screen pixels, in which a marker counts as near. It extends half a
  // screen width beyond the left and the right edge of the screen.
  static Platform::Vector2 GetScreenWidthBounds();

  void OnAwake() override;
  void OnLateUpdate() override;
  void Describe(Platform::Fields& fields) override;

 private:
  const FollowConfig* FindConfig() const;
  void Apply(const FollowConfig* config);

  Platform::Handle<FollowBehaviour> _followBehaviour;
  std::vector<Platform::Handle<Platform::RectTransform>> _markers;
  std::vector<FollowConfig> _configs;

  // Set at run time, not by layouts.
  Platform::Vector2 _bounds;
  Platform::Vector2 _anchoredPosition;
};

}  // namespace Ostrel::Vantic
