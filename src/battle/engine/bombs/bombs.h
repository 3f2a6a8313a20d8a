#pragma once

#include <cstdint>
#include <span>
#include <string>

#include "battle/engine/core/element_color.h"
#include "battle/engine/core/impulse_type.h"
#include "battle/engine/grid/item.h"

namespace Brannick::Core::Battle {

// An item that goes off instead of being matched.
class BombBase : public ItemBase {
 public:
  static constexpr ItemTag kTag = ItemTag::BombBase;
  static constexpr ItemClass kClass{"BombBase", "", ItemBase::kClass,
                                    TagsOf(kTag, ItemTag::IMovable, ItemTag::IBombReaction)};

  // The slot from which the bomb was taken off the grid. It is the centre of the blast.
  Slot* CurrentSlot() const { return _currentSlot; }

  void RemoveItem() override;
  virtual Battle::ImpulseType GetImpulseType() const = 0;
  // Returns the slots of the blast, the farthest first, because items are destroyed from the end of
  // the list.
  virtual SlotsList GetAffectedSlots() const = 0;
  ItemList GetItemsToDestroy() const { return GetItemsToDestroy(GetAffectedSlots()); }
  // Returns the top items of these slots, except those that the bomb can't destroy.
  ItemList GetItemsToDestroy(std::span<Slot* const> slots) const;
  // If several bombs touch each other, the two with the highest priority are merged.
  virtual std::int32_t GetPriorityWhenMerge() const { return -1; }

 protected:
  explicit BombBase(const ItemClass& itemClass) : ItemBase(itemClass) {}

  virtual bool CanDestroy(const ItemBase& item) const { return item.Is<IBombReaction>(); }

 private:
  Slot* _currentSlot = nullptr;
};

// A line bomb: it clears a row or a column.
class DiodeBomb : public BombBase {
 public:
  static const ItemClass kClass;
  static constexpr ItemTag kTag = ItemTag::DiodeBomb;

  ElementColor Color() const { return _color; }
  // Creates a line bomb for the other direction.
  virtual Ref<DiodeBomb> GetRotatedBomb() const = 0;
  ImpulseType GetImpulseType() const override;
  std::int32_t GetPriorityWhenMerge() const override { return 1; }

 protected:
  DiodeBomb(const ItemClass& itemClass, ElementColor color) : BombBase(itemClass), _color(color) {}

 private:
  ElementColor _color;
};

// Creates a line bomb for a random direction, with one random draw.
Ref<DiodeBomb> NewRandomDiodeBomb(ElementColor color, IRandom& random);

class HorizontalBomb final : public DiodeBomb {
 public:
  static const ItemClass kClass;
  static constexpr ItemTag kTag = ItemTag::HorizontalBomb;

  explicit HorizontalBomb(ElementColor color = ElementColor::Red) : DiodeBomb(kClass, color) {}

  Ref<DiodeBomb> GetRotatedBomb() const override;
  SlotsList GetAffectedSlots() const override;
};

class VerticalBomb final : public DiodeBomb {
 public:
  static const ItemClass kClass;
  static constexpr ItemTag kTag = ItemTag::VerticalBomb;

  explicit VerticalBomb(ElementColor color = ElementColor::Red) : DiodeBomb(kClass, color) {}

  Ref<DiodeBomb> GetRotatedBomb() const override;
  SlotsList GetAffectedSlots() const override;
};

class RadialBomb : public BombBase {
 public:
  static const ItemClass kClass;
  static constexpr ItemTag kTag = ItemTag::RadialBomb;

  RadialBomb() : RadialBomb(kClass) {}

  virtual std::int32_t GetDestroyRadius() const { return 2; }
  ImpulseType GetImpulseType() const override;
  SlotsList GetAffectedSlots() const override;
  std::int32_t GetPriorityWhenMerge() const override { return 2; }

 protected:
  explicit RadialBomb(const ItemClass& itemClass) : BombBase(itemClass) {}
};

class GiantBomb final : public RadialBomb {
 public:
  static const ItemClass kClass;
  static constexpr ItemTag kTag = ItemTag::GiantBomb;

  GiantBomb() : RadialBomb(kClass) {}

  std::int32_t GetDestroyRadius() const override { return 3; }
  ImpulseType GetImpulseType() const override;
};

// Removes its colour from the whole board.
class ColorBomb : public BombBase {
 public:
  static const ItemClass kClass;
  static constexpr ItemTag kTag = ItemTag::ColorBomb;

  explicit ColorBomb(ElementColor color) : ColorBomb(kClass, color) {}

  ElementColor Color() const { return _color; }
  ImpulseType GetImpulseType() const override;
  SlotsList GetAffectedSlots() const override;
  std::int32_t GetPriorityWhenMerge() const override { return 3; }
  ConstructorData GetConstructorData() const override { return {_color}; }
  std::string GetItemStateAsString() const override;
  std::string ToString() const override;

 protected:
  ColorBomb(const ItemClass& itemClass, ElementColor color) : BombBase(itemClass), _color(color) {}

  bool CanDestroy(const ItemBase& item) const override;

 private:
  ElementColor _color;
};

// Turns the tiles of its colour into line bombs.
class ColorCrossBomb : public ColorBomb {
 public:
  static const ItemClass kClass;
  static constexpr ItemTag kTag = ItemTag::ColorCrossBomb;

  explicit ColorCrossBomb(ElementColor color) : ColorBomb(kClass, color) {}

  // Creates a bomb for one of the tiles. May draw a random number.
  virtual Ref<BombBase> GetBombInstance(IRandom& random) const;

 protected:
  using ColorBomb::ColorBomb;
};

class ColorRadialBomb final : public ColorCrossBomb {
 public:
  static const ItemClass kClass;
  static constexpr ItemTag kTag = ItemTag::ColorRadialBomb;

  explicit ColorRadialBomb(ElementColor color) : ColorCrossBomb(kClass, color) {}

  Ref<BombBase> GetBombInstance(IRandom& random) const override;
  std::string GetItemStateAsString() const override;
};

// Clears its row and its column.
class CrossBomb : public BombBase {
 public:
  static const ItemClass kClass;
  static constexpr ItemTag kTag = ItemTag::CrossBomb;

  explicit CrossBomb(ElementColor color = ElementColor::Red) : CrossBomb(kClass, color) {}

  ElementColor Color() const { return _color; }
  ImpulseType GetImpulseType() const override;
  SlotsList GetAffectedSlots() const override;

 protected:
  CrossBomb(const ItemClass& itemClass, ElementColor color) : BombBase(itemClass), _color(color) {}

 private:
  ElementColor _color;
};

// Clears three rows and three columns.
class BigCrossBomb final : public CrossBomb {
 public:
  static const ItemClass kClass;
  static constexpr ItemTag kTag = ItemTag::BigCrossBomb;

  explicit BigCrossBomb(ElementColor color = ElementColor::Red) : CrossBomb(kClass, color) {}

  ImpulseType GetImpulseType() const override;
  SlotsList GetAffectedSlots() const override;
};

class CrossBombWithoutCombination final : public CrossBomb {
 public:
  static const ItemClass kClass;
  static constexpr ItemTag kTag = ItemTag::CrossBombWithoutCombination;

  explicit CrossBombWithoutCombination(ElementColor color = ElementColor::Red)
      : CrossBomb(kClass, color) {}
};

// Hits its four neighbours and, if it has a projectile, one other slot.
class SmallCrossBomb final : public BombBase {
 public:
  static const ItemClass kClass;
  static constexpr ItemTag kTag = ItemTag::SmallCrossBomb;

  explicit SmallCrossBomb(bool spawnProjectile = true)
      : BombBase(kClass), _spawnProjectile(spawnProjectile) {}

  bool SpawnProjectile() const { return _spawnProjectile; }
  ImpulseType GetImpulseType() const override;
  SlotsList GetAffectedSlots() const override;
  std::int32_t GetPriorityWhenMerge() const override { return 1; }
  ConstructorData GetConstructorData() const override { return {_spawnProjectile}; }

 private:
  // Returns the target of the projectile: a goal of the battle, sometimes another bomb, or else a
  // tile.
  Slot* GetRandomSlot(std::span<Slot* const> affectedSlots) const;

  bool _spawnProjectile;
};

// Hits everything on the board.
class GiantColorBomb final : public BombBase {
 public:
  static const ItemClass kClass;
  static constexpr ItemTag kTag = ItemTag::GiantColorBomb;

  GiantColorBomb() : BombBase(kClass) {}

  ImpulseType GetImpulseType() const override;
  SlotsList GetAffectedSlots() const override;
};

}  // namespace Brannick::Core::Battle
