#include "ui/toolkit/pools/prefab_values_tracker.h"

#include "platform/effects/particle_system.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/image.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/sorting.h"
#include "platform/ui/sprite_renderer.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<PrefabValuesTracker, PrefabValuesTracker::IScriptReset> registered;

// Returns a function that restores the present value.
template <class T, class Get, class Set>
Base::Callback<void()> Keep(T& target, Get get, Set set) {
  return [handle = Platform::Handle<T>(&target), value = std::invoke(get, target), set] {
    if (handle) std::invoke(set, *handle, value);
  };
}

}  // namespace

template <class T, class Remember>
void PrefabValuesTracker::Track(const Remember& remember) {
  const Platform::GameObject& root = _root ? *_root : Object();
  for (T* const each : root.GetAllInChildren<T>(true))
    remember(*each);
}

void PrefabValuesTracker::CustomAwake() {
  ExtendedBehaviour::CustomAwake();
  const auto add = [this](Base::Callback<void()> reset) {
    _valuesToReset.push_back(std::move(reset));
  };
  Track<IScriptReset>([&](IScriptReset& script) { _scriptsToReset.emplace_back(&script); });
  Track<Platform::Transform>([&](Platform::Transform& transform) {
    using Platform::GameObject;
    using Platform::RectTransform;
    using Platform::Transform;
    add(Keep(transform.Object(), &GameObject::IsActive, &GameObject::SetActive));
    if (auto* const rectangle = dynamic_cast<RectTransform*>(&transform)) {
      add(Keep(*rectangle, &RectTransform::AnchoredPosition, &RectTransform::SetAnchoredPosition));
    } else {
      add(Keep(transform, &Transform::LocalPosition, &Transform::SetLocalPosition));
    }
    add(Keep(transform, &Transform::LocalScale, &Transform::SetLocalScale));
    add(Keep(transform, &Transform::LocalRotation, &Transform::SetLocalRotation));
  });
  Track<Platform::Component>([&](Platform::Component& component) {
    using Platform::Component;
    add(Keep(component, &Component::IsEnabled, &Component::SetEnabled));
  });
  Track<Platform::Image>([&](Platform::Image& image) {
    add(Keep(image, &Platform::Image::Color, &Platform::Image::SetColor));
  });
  Track<Platform::SpriteRenderer>([&](Platform::SpriteRenderer& sprite) {
    add(Keep(sprite, &Platform::SpriteRenderer::Color, &Platform::SpriteRenderer::SetColor));
  });
  Track<MultiSwitch>([&](MultiSwitch& multiSwitch) {
    add(Keep(multiSwitch, &MultiSwitch::State,
             [](MultiSwitch& target, int state) { target.SetState(state); }));
  });
  Track<Platform::ParticleSystem>([&](Platform::ParticleSystem& particles) {
    add(Keep(particles, &Platform::ParticleSystem::HasEmission,
             &Platform::ParticleSystem::SetEmission));
  });
  Track<Platform::SortingGroup>([&](Platform::SortingGroup& group) {
    add(Keep(group, &Platform::SortingGroup::SortingLayerId,
             &Platform::SortingGroup::SetSortingLayerId));
    add(Keep(group, &Platform::SortingGroup::SortingOrder,
             &Platform::SortingGroup::SetSortingOrder));
  });
}

void PrefabValuesTracker::ResetPrefab() {
  for (const auto& script : _scriptsToReset) {
    if (script) script->ResetScript();
  }
  for (const auto& reset : _valuesToReset)
    reset();
}

void PrefabValuesTracker::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields.Optional(FIELDS(_root));
}

}  // namespace Brannick::Ui
