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

// Restores the normal sizes of all items, including those that have left the view while they were
// hidden.
void ScaleItemsBehaviour::Stop() {
  for (Platform::Tween& animation : std::exchange(_animations, {}))
    animation.Complete();
  for (const Scale& hidden : std::exchange(_origScales, {})) {
    if (hidden.Item) hidden.Item->SetLocalScale(hidden.Normal);
  }
}

void ScaleItemsBehaviour::HideLoopGridItems() {
  if (!_loopGrid) return;
  Stop();
  for (const Platform::GameObject* const item : _loopGrid->Elements()) {
    Platform::Transform& transform = item->Transform();
    _origScales.push_back({&transform, transform.LocalScale()});
    transform.SetLocalScale({});
  }
}

void ScaleItemsBehaviour::AnimateLoopGridItems() {
  if (!_loopGrid) return;
  Stop();
  int index = 0;
  for (const Platform::GameObject* const item : _loopGrid->Elements())
    ScaleItem(item->Transform(), index++);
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
  Platform::Tween::KillAllOf(item, true);  // the list may be spawned again while its items grow
  const Platform::Vector3 normal = item.LocalScale();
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
