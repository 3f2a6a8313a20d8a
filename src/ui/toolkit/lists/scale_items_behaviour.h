#pragma once

#include <vector>

#include "app/contract/scene_object.h"
#include "platform/animation/tween.h"
#include "platform/math/vector.h"
#include "platform/scene/handle.h"

namespace Platform {
class GameObject;
class Transform;
}  // namespace Platform

namespace Brannick::Ui {

class LoopGrid;
class TemplateSpawnerHelper;

// Makes the items of a list grow from nothing, one after the other.
class ScaleItemsBehaviour : public SceneObject {
 public:
  using Rows = std::vector<std::vector<Platform::Handle<Platform::GameObject>>>;

  void HideLoopGridItems();
  void AnimateLoopGridItems();
  void OnAllItemsSpawned(TemplateSpawnerHelper* spawner);
  void ScaleItems(const Rows& spawned);

  void Describe(Platform::Fields& fields) override;

 private:
  struct Scale {
    Platform::Handle<Platform::Transform> Item;
    Platform::Vector3 Normal;
  };

  void Stop();
  void ScaleItem(Platform::Transform& item, int index);

  float _duration = 0.15F;
  float _delayBetweenItems = 0.1F;
  Platform::Curve _ease = Platform::Curve::Linear();
  Platform::Handle<LoopGrid> _loopGrid;

  // Set at run time, not by layouts.
  std::vector<Scale> _origScales;  // the normal sizes of the hidden items
  std::vector<Platform::Tween> _animations;
};

}  // namespace Brannick::Ui
