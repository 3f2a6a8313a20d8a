#pragma once

#include <string>

#include "platform/scene/game_object.h"
#include "platform/ui/graphic.h"

namespace Brannick::BattleScene {

// Something that flashes above the board for a moment. It draws itself by how far it is, from 0 to
// 1, and is used again afterwards.
class GridEffect : public Platform::Graphic {
 public:
  GridEffect() { SetRayCastTarget(false); }

  // One that nobody sees at the time, above all others.
  template <class Effect>
  static Effect& Take(Platform::GameObject& container) {
    for (size_t i = 0; i < container.ChildCount(); ++i) {
      Platform::GameObject& object = container.Child(i);
      auto* const free = object.IsActive() ? nullptr : object.Get<Effect>();
      if (!free) continue;
      object.MakeLast();
      return *free;
    }
    return Platform::GameObject::Create(std::string(Effect::kName), &container, false)
        .template Add<Effect>();
  }

  // In the container's space.
  void Play(Platform::Vector2 at, float seconds);
  void Stop();

 protected:
  float Progress() const { return _progress; }

 private:
  void SetProgress(float progress) { _progress = progress; }

  // At run time.
  float _progress = 0;
};

// What a destroyed tile leaves: a flash and splinters of its colour.
class TileShards : public GridEffect {
 public:
  static constexpr std::string_view kName = "Shards";

  // The number makes each burst look a little different.
  void SetLook(const Platform::Color& color, uint32_t number) {
    _shardColor = color;
    _number = number;
  }
  void Draw(Platform::Drawing& drawing) const override;

 private:
  // At run time.
  Platform::Color _shardColor;
  uint32_t _number = 0;
};

}  // namespace Brannick::BattleScene
