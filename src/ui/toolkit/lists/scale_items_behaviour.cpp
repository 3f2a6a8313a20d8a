#include "ui/toolkit/lists/scale_items_behaviour.h"

#include <algorithm>

#include "platform/animation/tweens.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "ui/toolkit/lists/loop_grid.h"
#include "ui/toolkit/lists/template_spawner.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<ScaleItemsBehaviour> registered;

}  // namespace

// At their ends, so that all items have their sizes.
void ScaleItemsBehaviour::Stop() {
  for (Platform::Tween& animation : std::exchange(_animations, {}))
    animation.Complete();
}

Platform::Vector3 ScaleItemsBehaviour::NormalScaleOf(Platform::Transform& item) const {
  const auto known =
      std::ranges::find(_origScales, &item, [](const Scale& scale) { return scale.Item.Get(); });
  return known == _origScales.end() ? item.LocalScale() : known->Normal;
}

void ScaleItemsBehaviour::HideLoopGridItems() {
  if (!_loopGrid) return;
  Stop();
  std::vector<Scale> scales;
  for (const Platform::GameObject* const item : _loopGrid->Elements()) {
    Platform::Transform& transform = item->Transform();
    scales.push_back({&transform, NormalScaleOf(transform)});
    transform.SetLocalScale({});
  }
  _origScales = std::move(scales);
}

void ScaleItemsBehaviour::AnimateLoopGridItems() {
  if (!_loopGrid) return;
  Stop();
  int index = 0;
  for (const Platform::GameObject* const item : _loopGrid->Elements())
    ScaleItem(item->Transform(), index++);
  _origScales.clear();
}

void ScaleItemsBehaviour::OnAllItemsSpawned(TemplateSpawnerHelper* spawner) {
  if (spawner) ScaleItems(spawner->Spawner().SpawnedObjects());
}

void ScaleItemsBehaviour::ScaleItems(const Rows& spawned) {
  int index = 0;
  for (const auto& row : spawned) {
    for (const auto& item : row) {
      if (item) ScaleItem(item->Transform(), index);
      ++index;
    }
  }
}

void ScaleItemsBehaviour::ScaleItem(Platform::Transform& item, int index) {
  const Platform::Vector3 normal = NormalScaleOf(item);
  item.SetLocalScale({});
  std::erase_if(_animations, [](const Platform::Tween& tween) { return !tween.IsPlaying(); });
  _animations.push_back(Platform::Tweens::Scale(item, normal, _duration)
                            .SetDelay(_delayBetweenItems * static_cast<float>(index))
                            .SetEase(_ease));
}

void ScaleItemsBehaviour::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_duration, _delayBetweenItems, _ease));
  fields.Optional(FIELDS(_loopGrid));
  fields.Call("HideLoopGridItems", &ScaleItemsBehaviour::HideLoopGridItems);
  fields.Call("AnimateLoopGridItems", &ScaleItemsBehaviour::AnimateLoopGridItems);
  fields.Call("OnAllItemsSpawned", &ScaleItemsBehaviour::OnAllItemsSpawned);
}

}  // namespace Brannick::Ui
