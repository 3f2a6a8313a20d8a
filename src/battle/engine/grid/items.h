#pragma once

#include <optional>

#include "battle/engine/core/element_color.h"
#include "battle/engine/grid/item.h"

// The items of the grid that are neither bombs nor generators.
namespace Brannick::Core::Battle {

// The tile that the player taps.
class ColorItem final : public ItemBase {
 public:
  static const ItemClass kClass;
  static constexpr ItemTag kTag = ItemTag::ColorItem;

  explicit ColorItem(ElementColor color) : ItemBase(kClass), _color(color) {}

  ElementColor Color() const { return _color; }
  // The bomb that a match of the tile's group would create. Empty until it has been determined.
  std::optional<BombIconType> Hint() const { return _hint; }
  void SetHint(std::optional<BombIconType> hint) { _hint = hint; }

  ConstructorData GetConstructorData() const override { return {_color}; }
  std::string GetItemStateAsString() const override;
  std::string ToString() const override;
  std::span<const ElementColor> GetBombReactionColors() const override { return {&_color, 1}; }

 private:
  ElementColor _color;
  std::optional<BombIconType> _hint;
};

// An obstacle that can be hit, but never destroyed.
class Caster1X1 : public ItemBase {
 public:
  static const ItemClass kClass;
  static constexpr ItemTag kTag = ItemTag::Caster1X1;

  Caster1X1() : ItemBase(kClass) {}

  bool Destroy(bool addCommand, CommandList* commands) override;
};

// The item that players collect in events. Bombs and skills collect it, but matches don't.
class EventKey : public ItemBase {
 public:
  static const ItemClass kClass;
  static constexpr ItemTag kTag = ItemTag::EventKey;

  EventKey() : ItemBase(kClass) {}
};

// An obstacle that falls. Any match next to it and bombs destroy it.
class Garbage : public ItemBase {
 public:
  static const ItemClass kClass;
  static constexpr ItemTag kTag = ItemTag::Garbage;

  Garbage() : ItemBase(kClass) {}
};

// The item that players collect in towers. Any match next to it collects it.
class Key : public ItemBase {
 public:
  static const ItemClass kClass;
  static constexpr ItemTag kTag = ItemTag::Key;

  Key() : ItemBase(kClass) {}
};

// A wall that never moves or breaks, and stops projectiles.
class NonDestroyableWall : public ItemBase {
 public:
  static const ItemClass kClass;
  static constexpr ItemTag kTag = ItemTag::NonDestroyableWall;

  NonDestroyableWall() : ItemBase(kClass) {}
};

// Destroyed like garbage, but doesn't fall, and spreads to other slots.
class Poison : public ItemBase {
 public:
  static const ItemClass kClass;
  static constexpr ItemTag kTag = ItemTag::Poison;

  Poison() : ItemBase(kClass) {}
};

// A placeholder of the start grid, replaced with an item from the default generator.
class RandomItem : public ItemBase {
 public:
  static const ItemClass kClass;
  static constexpr ItemTag kTag = ItemTag::RandomItem;

  RandomItem() : ItemBase(kClass) {}
};

// A mob that falls until it leaves the grid.
class MovableMob : public ItemBase {
 public:
  bool ExecutedActionWhenReachGridBorder() const override { return _executed; }
  void DoActionWhenReachGridBorder(CommandList& commands) override;

 protected:
  using ItemBase::ItemBase;

 private:
  bool _executed = false;
};

class MovableMob1X1 final : public MovableMob {
 public:
  static const ItemClass kClass;
  static constexpr ItemTag kTag = ItemTag::MovableMob1X1;

  MovableMob1X1() : MovableMob(kClass) {}
};

class MovableMob2X2 final : public MovableMob {
 public:
  static const ItemClass kClass;
  static constexpr ItemTag kTag = ItemTag::MovableMob2X2;

  MovableMob2X2() : MovableMob(kClass) {}
};

// An obstacle that covers 2x2 slots. Bombs and skills hit it, but matches don't.
class Caster2X2 : public ItemBaseWithStatesBase {
 public:
  static const ItemClass kClass;
  static constexpr ItemTag kTag = ItemTag::Caster2X2;

  Caster2X2() : ItemBaseWithStatesBase(kClass) {}

  ConstructorData GetConstructorData() const override { return {}; }
  std::string GetItemStateAsString() const override;

 protected:
  void UpdateState() override;
};

// Pins the tile under the chains. The tile can still belong to the colour group of a neighbouring
// tile.
class Chains : public ItemBaseWithStatesBase {
 public:
  static const ItemClass kClass;
  static constexpr ItemTag kTag = ItemTag::Chains;

  explicit Chains(std::int32_t currentState) : ItemBaseWithStatesBase(kClass, currentState) {}
};

// Covers the item under it, and doesn't fall.
class Cloud : public ItemBaseWithStatesBase {
 public:
  static const ItemClass kClass;
  static constexpr ItemTag kTag = ItemTag::Cloud;

  explicit Cloud(std::int32_t currentState) : ItemBaseWithStatesBase(kClass, currentState) {}
};

// Covers the item under it and falls with it.
class Ice : public ItemBaseWithStatesBase {
 public:
  static const ItemClass kClass;
  static constexpr ItemTag kTag = ItemTag::Ice;

  explicit Ice(std::int32_t currentState) : ItemBaseWithStatesBase(kClass, currentState) {}
};

// An obstacle that is hit by bombs and by any match next to it.
class Shield : public ItemBaseWithStatesBase {
 public:
  static const ItemClass kClass;
  static constexpr ItemTag kTag = ItemTag::Shield;

  explicit Shield(std::int32_t currentState) : Shield(kClass, currentState) {}

 protected:
  Shield(const ItemClass& itemClass, std::int32_t currentState)
      : ItemBaseWithStatesBase(itemClass, currentState) {}
};

// A shield that a single hit destroys.
class Wall : public Shield {
 public:
  static const ItemClass kClass;
  static constexpr ItemTag kTag = ItemTag::Wall;

  explicit Wall(std::int32_t currentState) : Shield(kClass, currentState) {}
};

// An obstacle that stops projectiles. It may hold a gem, which a match of the gem's colour removes.
class IronShield : public ItemBaseWithStatesBase {
 public:
  static const ItemClass kClass;
  static constexpr ItemTag kTag = ItemTag::IronShield;

  IronShield() : ItemBaseWithStatesBase(kClass, 1) {}
  explicit IronShield(ElementColor gemColor)
      : ItemBaseWithStatesBase(kClass, 2), _gemColor(gemColor) {}

  bool HasGem() const { return CurrentState() == 2; }
  ElementColor GemColor() const { return _gemColor; }

  std::string GetItemStateAsString() const override;
  std::span<const ElementColor> GetMatchReactionColors() const override;
  std::span<const ElementColor> GetBombReactionColors() const override;
  ConstructorData GetConstructorData() const override;

 private:
  ElementColor _gemColor = ElementColor::Red;
};

}  // namespace Brannick::Core::Battle
