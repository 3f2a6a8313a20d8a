#pragma once

#include <cstdint>
#include <span>
#include <type_traits>
#include <variant>

#include "battle/engine/core/class_description.h"
#include "battle/engine/core/forward.h"
#include "battle/engine/core/point2int.h"
#include "battle/engine/grid/constructor_data.h"

namespace Brannick::Core::Battle {

// The layers of a slot; a larger number lies on top.
namespace GridLayers {
inline constexpr std::int32_t Generators = 10;
inline constexpr std::int32_t Items = 100;
inline constexpr std::int32_t Overlays = 200;
}  // namespace GridLayers

// Every class and every trait of a grid item has a bit, so that a test for any of them is one
// operation.
enum class ItemTag : std::uint8_t {
  ItemBase,
  ItemBaseWithStatesBase,
  ColorItem,
  Caster1X1,
  Caster2X2,
  Chains,
  Cloud,
  EventKey,
  Garbage,
  Ice,
  IronShield,
  Key,
  MovableMob1X1,
  MovableMob2X2,
  NonDestroyableWall,
  Poison,
  RandomItem,
  Shield,
  Wall,
  ItemsGenerator,
  BombBase,
  DiodeBomb,
  HorizontalBomb,
  VerticalBomb,
  RadialBomb,
  GiantBomb,
  ColorBomb,
  ColorCrossBomb,
  ColorRadialBomb,
  CrossBomb,
  BigCrossBomb,
  CrossBombWithoutCombination,
  SmallCrossBomb,
  GiantColorBomb,
  IMovable,
  IMovableWithOtherObject,
  IBlockMovable,
  IBlockClick,
  IUnblockOnMatch,
  IBlockProjectile,
  IMatchColor,
  IMatchReactionOneTimePerItem,
  IMatchReactionMultipleTimesPerItem,
  IBombReaction,
  IColorBombReaction,
  IDoActionWhenReachGridBorder,
};

using ItemTags = std::uint64_t;

template <typename... Tags>
constexpr ItemTags TagsOf(Tags... tags) {
  return ((ItemTags{1} << static_cast<unsigned>(tags)) | ... | ItemTags{0});
}

// Traits say how the rules of the grid treat an item. There are no objects for traits: a query for
// a trait returns the item itself, which has the functions for all traits.
template <ItemTag tag>
struct ItemTrait {
  static constexpr ItemTag kTag = tag;
  using IsTrait = void;
};
// Gravity moves the item.
using IMovable = ItemTrait<ItemTag::IMovable>;
// When gravity moves another item of the same size out of the slot, this item moves with it.
using IMovableWithOtherObject = ItemTrait<ItemTag::IMovableWithOtherObject>;
// Gravity moves nothing in the item's slot.
using IBlockMovable = ItemTrait<ItemTag::IBlockMovable>;
// The item's slot can't be tapped and belongs to no colour group.
using IBlockClick = ItemTrait<ItemTag::IBlockClick>;
// An exception to IBlockClick: a tile under the item can still belong to the colour group of a
// neighbouring tile. When that group is matched, the item is hit.
using IUnblockOnMatch = ItemTrait<ItemTag::IUnblockOnMatch>;
// The item stops the player's projectiles.
using IBlockProjectile = ItemTrait<ItemTag::IBlockProjectile>;
// The item is hit when tiles next to it are matched.
using IMatchColor = ItemTrait<ItemTag::IMatchColor>;
using IMatchReactionOneTimePerItem = ItemTrait<ItemTag::IMatchReactionOneTimePerItem>;
using IMatchReactionMultipleTimesPerItem = ItemTrait<ItemTag::IMatchReactionMultipleTimesPerItem>;
// The item is hit by bombs, and by skills that remove items.
using IBombReaction = ItemTrait<ItemTag::IBombReaction>;
// The item is hit by colour bombs of the same colour.
using IColorBombReaction = ItemTrait<ItemTag::IColorBombReaction>;
// The item acts once when it reaches the end of the grid.
using IDoActionWhenReachGridBorder = ItemTrait<ItemTag::IDoActionWhenReachGridBorder>;

// The type that a query for T returns: T itself for a class, ItemBase for a trait.
template <typename T>
struct QueriedItem {
  using Type = T;
};
template <ItemTag tag>
struct QueriedItem<ItemTrait<tag>> {
  using Type = ItemBase;
};
template <typename T>
using ItemFor = typename QueriedItem<T>::Type;

// Creates an item from parameters. Each class has at most one constructor for each number of
// parameters.
struct ItemConstructor {
  enum class Parameter : std::uint8_t { None, Int, Bool, Color, Generator };

  Parameter parameter;
  Ref<ItemBase> (*create)(const ConstructorData& data);
};

// Returns the constructor of `Item` that takes no parameter, or one parameter of the given type.
template <typename Item, typename... Parameters>
constexpr ItemConstructor ConstructorOf() {
  static_assert(sizeof...(Parameters) <= 1);
  using Parameter = ItemConstructor::Parameter;
  constexpr Parameter parameter = (std::is_same_v<Parameters, std::int32_t> || ...) ? Parameter::Int
                                  : (std::is_same_v<Parameters, bool> || ...) ? Parameter::Bool
                                  : (std::is_same_v<Parameters, ElementColor> || ...)
                                      ? Parameter::Color
                                  : sizeof...(Parameters) == 1 ? Parameter::Generator
                                                               : Parameter::None;
  return {parameter, []([[maybe_unused]] const ConstructorData& data) -> Ref<ItemBase> {
            return New<Item>(std::get<Parameters>(data[0])...);
          }};
}

// The description of an item class: everything that is the same for all its items.
struct ItemClass : ClassDescription {
  // For ItemBase, the root of all item classes.
  constexpr ItemClass(std::string_view name, ItemTags tags) : ClassDescription(name), tags(tags) {}
  constexpr ItemClass(std::string_view name, std::string_view stateCode, const ItemClass& base,
                      ItemTags ownTags, std::span<const ItemConstructor> constructors = {},
                      std::int32_t layer = GridLayers::Items, Point2Int size = {1, 1},
                      std::int32_t maxStates = 0)
      : ClassDescription(name, &base),
        stateCode(stateCode),
        tags(base.tags | ownTags),
        constructors(constructors),
        layer(layer),
        size(size),
        maxStates(maxStates) {}

  constexpr bool Has(ItemTag tag) const { return (tags & TagsOf(tag)) != 0; }
  const ItemConstructor* FindConstructor(std::size_t parameters) const;
  // Creates an item with the constructor for this number of values. Returns null if there is none,
  // or if it takes a value of another type.
  Ref<ItemBase> Create(const ConstructorData& data) const;

  std::string_view stateCode;  // the beginning of what GetItemStateAsString returns
  ItemTags tags;
  std::span<const ItemConstructor> constructors;
  std::int32_t layer = GridLayers::Items;
  Point2Int size = {1, 1};
  std::int32_t maxStates = 0;
};

}  // namespace Brannick::Core::Battle
