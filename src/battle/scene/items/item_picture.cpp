/*
 * Turns an item of the rules engine into a picture in two steps. LookOf copies the item's kind,
 * colour and state into an ItemLook, and Draw later derives the sprite names from that copy, so
 * drawing doesn't touch the item. Class names and element names select the sprites, so renaming
 * either changes the picture. Draw adds its layers from back to front: the item, the element of a
 * colour bomb, the highlight and the bomb icon.
 */
#include "battle/scene/items/item_picture.h"

#include <algorithm>
#include <array>
#include <string>

#include "base/text.h"
#include "battle/engine/bombs/bombs.h"
#include "battle/engine/grid/items.h"
#include "platform/effects/material.h"
#include "platform/effects/texture.h"
#include "platform/fields/class_info.h"
#include "platform/picture/drawing.h"
#include "platform/ui/rect_transform.h"

namespace Brannick::BattleScene {

namespace {

using Battle::BombIconType;
using Battle::ElementColor;
using Platform::Color;
using Platform::Drawing;
using Platform::Rect;

const Platform::Registered<VanticItemPicture> registered;

// Splits 0xRRGGBB into opaque channels from 0 to 1: 0xff7a5c becomes 255/255, 122/255 and 92/255.
// Red isn't masked, so the bits above the lowest 24 must be 0.
constexpr Color Hex(uint32_t rgb) {
  return {static_cast<float>(rgb >> 16) / 255, static_cast<float>(rgb >> 8 & 255) / 255,
          static_cast<float>(rgb & 255) / 255, 1};
}

std::string Lower(ElementColor color) {
  return Base::ToLower(Base::EnumName(color));
}

// Items that take several hits have a picture for each number of hits left.
std::string WithState(std::string_view name, int32_t state, int32_t most) {
  // The clamp keeps the number within the range of pictures: if `most` is 3, state 0 gives 1 and
  // state 5 gives 3.
  return std::string(name) + std::to_string(std::clamp(state, 1, most));
}

std::string NameOfBomb(const ItemLook& look) {
  const std::string_view kind = look.Kind;
  // Colour bombs return before the suffix is built, because their picture is the same for each
  // element.
  if (kind.starts_with("Color") || kind == "GiantColorBomb") return "bomb_color";
  const std::string color = look.Color ? '_' + Lower(*look.Color) : "";
  if (kind == "HorizontalBomb") return "bomb_row" + color;
  if (kind == "VerticalBomb") return "bomb_column" + color;
  return kind.find("Cross") == kind.npos ? "bomb_round" : "bomb_cross" + color;
}

std::string NameOf(const ItemLook& look) {
  const std::string_view kind = look.Kind;
  // A ColorItem without a colour passes all the tests below and ends at the fallback, like a kind
  // that isn't listed.
  if (kind == "ColorItem" && look.Color) return "tile_" + Lower(*look.Color);
  if (kind.ends_with("Bomb") || kind.starts_with("CrossBomb")) return NameOfBomb(look);
  if (kind == "Ice") return WithState("ice_", look.State, 3);
  if (kind == "Chains") return WithState("chains_", look.State, 2);
  if (kind == "Cloud") return WithState("cloud_", look.State, 2);
  if (kind == "Shield") return WithState("tile_shield_", look.State, 3);
  if (kind == "IronShield") return look.Color ? "tile_iron_" + Lower(*look.Color) : "tile_iron";
  if (kind == "Wall") return "tile_wall";
  if (kind == "NonDestroyableWall") return "tile_rock";
  if (kind == "Poison") return "tile_poison";
  if (kind == "Garbage") return "tile_rubble";
  if (kind == "Key") return "tile_key";
  if (kind == "EventKey") return "tile_event_key";
  return "tile_mob";
}

std::string_view NameOf(BombIconType icon) {
  switch (icon) {
    case BombIconType::HorizontalBomb:
      return "icon_row";
    case BombIconType::VerticalBomb:
      return "icon_column";
    case BombIconType::DiodeBomb:  // a bomb for a row or a column, which is chosen at random later
      return "icon_row_or_column";
    case BombIconType::SmallCrossBomb:
      return "icon_small_cross";
    case BombIconType::RadialBomb:
      return "icon_round";
    case BombIconType::ColorBomb:
      return "icon_color";
    // NoBomb would also end here, but Draw returns before it asks for that name.
    default:
      return "icon_cross";
  }
}

}  // namespace

ItemLook LookOf(const Battle::ItemBase& item) {
  ItemLook look{.Kind = item.Class().name};
  if (const auto* const tile = item.As<Battle::ColorItem>()) look.Color = tile->Color();
  if (const auto* const bomb = item.As<Battle::DiodeBomb>()) look.Color = bomb->Color();
  if (const auto* const bomb = item.As<Battle::ColorBomb>()) look.Color = bomb->Color();
  if (const auto* const bomb = item.As<Battle::CrossBomb>()) look.Color = bomb->Color();
  if (const auto* const states = item.As<Battle::ItemBaseWithStatesBase>()) {
    look.State = states->CurrentState();
  }
  // An iron shield without a gem keeps an empty colour, which NameOf turns into the plain picture.
  const auto* const shield = item.As<Battle::IronShield>();
  if (shield && shield->HasGem()) look.Color = shield->GemColor();
  return look;
}

const Color& ColorOf(ElementColor color) {
  // Indexed by the numeric value of the element, so the order must follow the enum. A value of 5
  // or more makes at() throw.
  static constexpr std::array<Color, 5> kColors = {
      {Hex(0xff7a5c), Hex(0x86dd5a), Hex(0xffd75e), Hex(0x6cc3ff), Hex(0xc98bff)}};
  return kColors.at(static_cast<size_t>(color));
}

void VanticItemPicture::Draw(Drawing& drawing) const {
  const Rect area = Rectangle().Rect();
  const auto draw = [&](std::string_view name, const Rect& place) {
    drawing.Add(*Platform::NamedAssets::Get<Platform::Sprite>(name), place,
                {1, 1, 1, Alpha() * drawing.Alpha()}, {.Grey = _grayscale});
  };
  if (_ownSprite) {
    drawing.Add(*_ownSprite, area, {1, 1, 1, Alpha() * drawing.Alpha()}, {.Grey = _grayscale});
  } else {
    draw(NameOf(_look), area);
  }
  // All colour bombs share one picture. On top, it shows the element that the bomb destroys.
  if (_look.Color && _look.Kind.starts_with("Color") && _look.Kind.ends_with("Bomb")) {
    // The margin of 0.22 on both sides and the 0.56 between them add up to 1, so the symbol is
    // centred.
    draw(Lower(*_look.Color), {area.X + area.Width * 0.22F, area.Y + area.Height * 0.22F,
                               area.Width * 0.56F, area.Height * 0.56F});
  }
  if (_isHighlighted) draw("chosen", area);
  // This return skips only the icon, so a new layer for other kinds must be added above it.
  if (_icon == BombIconType::NoBomb || _look.Kind != "ColorItem") return;
  draw(NameOf(_icon), {area.X + area.Width * 0.55F, area.Y + area.Height * 0.03F,
                       area.Width * 0.42F, area.Height * 0.42F});
}

}  // namespace Brannick::BattleScene
