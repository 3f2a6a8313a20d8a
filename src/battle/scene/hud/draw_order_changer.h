#pragma once

#include <array>
#include <string_view>
#include <variant>
#include <vector>

#include "app/contract/extended_behaviour.h"
#include "platform/math/vector.h"
#include "platform/scene/handle.h"

namespace Platform {
class Canvas;
class GameObject;
class ParticleSystem;
class SortingGroup;
}  // namespace Platform

namespace Brannick::BattleScene {

// Lifts objects above others for a while, and puts them back as they were.
class DrawOrderChanger {
 public:
  struct Place {
    int SortingLayerId = 0;
    int Order = 0;
    bool WithChildren = false;  // if true, lifts the children too, in their own order
  };

  void ChangeDrawOrderForCanvas(Platform::GameObject* object, const Place& place);
  void ChangeDrawOrderForSortingGroup(Platform::GameObject* object, const Place& place);
  void RestoreDrawOrder();

 private:
  template <class Sorted>
  struct DrawOrderInfo {
    Platform::Handle<Sorted> Changed;
    int PreservedSortingLayerId = 0;
    int PreservedSortingOrder = 0;
    bool PreservedOverrideSorting = false;
    bool IsAdded = false;
  };
  template <class Sorted>
  void Change(Platform::GameObject* object, const Place& place);

  std::vector<std::variant<DrawOrderInfo<Platform::Canvas>, DrawOrderInfo<Platform::SortingGroup>>>
      _drawOrderList;
};

// The layer in which the object is drawn.
int LayerOf(const Platform::GameObject& object);

// Gives particles the colour of an element.
class ColorParticles : public ExtendedBehaviour {
 public:
  // Unknown elements change nothing.
  void SetColor(int element);
  void SetColor(const Platform::Color& color);
  void Describe(Platform::Fields& fields) override;

 private:
  std::vector<Platform::Handle<Platform::ParticleSystem>> _particles;
  bool _doNotReplaceAlphaComponent = false;
};

}  // namespace Brannick::BattleScene
