#include "battle/scene/hud/draw_order_changer.h"

#include <ranges>

#include "platform/effects/particle_system.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/canvas.h"
#include "platform/ui/sorting.h"

namespace Brannick::BattleScene {
namespace {

const Platform::Registered<ColorParticles> registered;

constexpr Platform::Color Hue(float red, float green, float blue) {
  return {red / 255, green / 255, blue / 255, 1};
}

bool Override(Platform::Canvas& canvas, bool overrides) {
  const bool before = canvas.OverridesSorting();
  canvas.SetOverridesSorting(overrides);
  return before;
}
bool Override(Platform::SortingGroup&, bool) {
  return false;
}

}  // namespace

template <class Sorted>
void DrawOrderChanger::Change(Platform::GameObject* object, const Place& place) {
  if (!object) return;
  Sorted* own = object->Get<Sorted>();
  // Destroyed components remain until the frame ends.
  const bool isAdded = !own || own->IsDestroyed();
  if (isAdded) {
    own = &object->Add<Sorted>();
    // Without a RayCaster of its own, nothing on the new canvas could be touched.
    if constexpr (std::is_same_v<Sorted, Platform::Canvas>) {
      object->GetOrAdd<Platform::RayCaster>();
    }
  }
  const int before = own->SortingOrder();
  const auto lift = [&](Sorted& sorted, int order, bool wasAdded) {
    DrawOrderInfo<Sorted> info{&sorted, sorted.SortingLayerId(), sorted.SortingOrder(), false,
                               wasAdded};
    info.PreservedOverrideSorting = Override(sorted, true);
    sorted.SetSortingLayerId(place.SortingLayerId);
    sorted.SetSortingOrder(order);
    _drawOrderList.push_back(info);
  };
  lift(*own, place.Order, isAdded);
  if (!place.WithChildren) return;
  for (Sorted* const child : object->GetAllInChildren<Sorted>(true))
    if (child != own) lift(*child, place.Order + child->SortingOrder() - before, false);
}

void DrawOrderChanger::ChangeDrawOrderForCanvas(Platform::GameObject* object, const Place& place) {
  Change<Platform::Canvas>(object, place);
}

void DrawOrderChanger::ChangeDrawOrderForSortingGroup(Platform::GameObject* object,
                                                      const Place& place) {
  Change<Platform::SortingGroup>(object, place);
}

// Undoes the last change first, so that objects that were lifted twice get back their original
// order.
void DrawOrderChanger::RestoreDrawOrder() {
  for (const auto& change : std::exchange(_drawOrderList, {}) | std::views::reverse) {
    std::visit(
        [](const auto& info) {
          if (!info.Changed) return;
          auto& sorted = *info.Changed;
          Override(sorted, info.PreservedOverrideSorting);
          sorted.SetSortingLayerId(info.PreservedSortingLayerId);
          sorted.SetSortingOrder(info.PreservedSortingOrder);
          if (!info.IsAdded) return;
          if (auto* const rays = sorted.Object().template Get<Platform::RayCaster>()) Destroy(rays);
          Destroy(&sorted);
        },
        change);
  }
}

int LayerOf(const Platform::GameObject& object) {
  const auto* const canvas = Platform::Canvas::Of(object);
  return canvas ? canvas->DrawnPlace().LayerId : 0;
}

void ColorParticles::SetColor(int element) {
  constexpr std::array colors{Hue(248, 92, 87), Hue(171, 249, 79), Hue(245, 187, 21),
                              Hue(81, 191, 248), Hue(179, 109, 251)};
  if (element >= 0 && element < static_cast<int>(colors.size())) SetColor(colors.at(element));
}

void ColorParticles::SetColor(const Platform::Color& color) {
  for (const auto& particles : _particles) {
    if (!particles) continue;
    Platform::Color tint = color;
    if (_doNotReplaceAlphaComponent) tint.A = particles->StartColor().First.A;
    particles->SetStartColor(tint);
  }
}

void ColorParticles::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields.Optional(FIELDS(_particles));
  fields(FIELDS(_doNotReplaceAlphaComponent));
}

}  // namespace Brannick::BattleScene
