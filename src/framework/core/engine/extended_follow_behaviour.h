#pragma once

#include <vector>

#include "platform/scene/handle.h"
#include "platform/ui/ui_component.h"

namespace Ostrel::Vantic {

class FollowBehaviour;

// Switches a follower between targets, by which of its markers is near the visible screen.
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
  // The lowest and the highest place on the screen, to both sides, that still counts as near.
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

  // At run time.
  Platform::Vector2 _bounds;
  Platform::Vector2 _anchoredPosition;
};

}  // namespace Ostrel::Vantic
