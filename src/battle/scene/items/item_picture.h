#pragma once

#include <memory>
#include <optional>
#include <string_view>
#include <utility>

#include "battle/engine/bombs/bombs_controller.h"
#include "battle/engine/core/element_color.h"
#include "battle/scene/forward.h"
#include "platform/ui/graphic.h"

namespace Platform {
class Sprite;
}

namespace Brannick::BattleScene {

// The visible state of an item, copied when its view is created. The item itself may already have
// changed, because the rules engine is ahead of the screen.
struct ItemLook {
  std::string_view Kind;
  std::optional<Battle::ElementColor> Color;
  int32_t State = 0;

  bool operator==(const ItemLook&) const = default;
};
ItemLook LookOf(const Battle::ItemBase& item);

// Returns the bright colour of an element, for sparks and shards.
const Platform::Color& ColorOf(Battle::ElementColor color);

// Draws an item of the grid.
class VanticItemPicture : public Platform::Graphic {
 public:
  VanticItemPicture() { SetRayCastTarget(false); }

  const ItemLook& Look() const { return _look; }
  void SetLook(const ItemLook& look) { _look = look; }
  // Replaces the usual picture of the item's kind. Null restores it.
  void SetOwnSprite(std::shared_ptr<Platform::Sprite> sprite) { _ownSprite = std::move(sprite); }
  // The bomb that a match with this tile would make.
  Battle::BombIconType Icon() const { return _icon; }
  void SetIcon(Battle::BombIconType icon) { _icon = icon; }
  float Grayscale() const { return _grayscale; }
  void SetGrayscale(float amount) { _grayscale = amount; }
  bool IsHighlighted() const { return _isHighlighted; }
  void SetHighlight(bool isHighlighted) { _isHighlighted = isHighlighted; }

  void Draw(Platform::Drawing& drawing) const override;

 private:
  ItemLook _look;
  std::shared_ptr<Platform::Sprite> _ownSprite;
  Battle::BombIconType _icon = Battle::BombIconType::NoBomb;
  float _grayscale = 0;
  bool _isHighlighted = false;
};

}  // namespace Brannick::BattleScene
