#pragma once

#include <string>

#include "platform/scene/game_object.h"
#include "platform/ui/graphic.h"

namespace Brannick::BattleScene {

// A short effect above the board, such as a flash. Derived classes draw it by its progress, which
// goes from 0 to 1. Finished effects are reused.
class GridEffect : public Platform::Graphic {
 public:
  GridEffect() { SetRayCastTarget(false); }

  // Returns a finished effect to use again, or a new one if there is none. Puts it in front of all
  // other effects.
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

  // `at` is relative to the effect's parent.
  void Play(Platform::Vector2 at, float seconds);
  void Stop();

 protected:
  float Progress() const { return _progress; }

 private:
  void SetProgress(float progress) { _progress = progress; }

  // Set at run time, not by layouts.
  float _progress = 0;
};

// The effect of a destroyed tile: a flash, and shards in the tile's colour.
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
  // Set at run time, not by layouts.
  Platform::Color _shardColor;
  uint32_t _number = 0;
};

}  // namespace Brannick::BattleScene
