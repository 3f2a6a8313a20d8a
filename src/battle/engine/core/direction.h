/*
 * Defines the eight directions, the orders in which they are visited and the grid step that
 * belongs to each. Callers pick a list with Sides and turn each entry into a step with
 * DirectionOffset, which reads Offsets at the enum's value. The numbering of the enum and the
 * order of Offsets must therefore change together.
 */
#pragma once

#include <array>
#include <cstdint>
#include <span>

#include "base/enum_names.h"
#include "battle/engine/core/point2int.h"

namespace Brannick::Core::Battle {

enum class Direction : std::int32_t {
  Left = 0,
  Right = 1,
  Up = 2,
  Down = 3,
  UpLeft = 4,
  UpRight = 5,
  DownLeft = 6,
  DownRight = 7,
};

// The parameter only selects this overload by its type; its value is never read.
constexpr auto EnumNames(Direction) {
  using enum Direction;
  return std::to_array<Base::EnumEntry>({{Left, "Left"},
                                         {Right, "Right"},
                                         {Up, "Up"},
                                         {Down, "Down"},
                                         {UpLeft, "UpLeft"},
                                         {UpRight, "UpRight"},
                                         {DownLeft, "DownLeft"},
                                         {DownRight, "DownRight"}});
}

namespace DirectionExtensions {

// This array and the next two list directions in the order in which neighbouring slots are visited.
inline constexpr std::array AllSides = {
    Direction::Up,   Direction::UpRight,  Direction::Right, Direction::DownRight,
    Direction::Down, Direction::DownLeft, Direction::Left,  Direction::UpLeft};
// This order differs from the enum's, so an index into this list is not a Direction value.
inline constexpr std::array StraightSides = {Direction::Up, Direction::Down, Direction::Right,
                                             Direction::Left};
inline constexpr std::array SlantedSides = {Direction::UpRight, Direction::DownRight,
                                            Direction::DownLeft, Direction::UpLeft};
// The span points into arrays with static storage, so callers may keep it.
constexpr std::span<const Direction> Sides(bool onlyStraightSides) {
  return onlyStraightSides ? std::span<const Direction>(StraightSides) : AllSides;
}

// Indexed by Direction.
inline constexpr std::array<Point2Int, 8> Offsets = {
    {{-1, 0}, {1, 0}, {0, -1}, {0, 1}, {-1, -1}, {1, -1}, {-1, 1}, {1, 1}}};

[[noreturn]] void ThrowUnknown(Direction direction);

// Returns the offset to the next slot in a direction.
constexpr Point2Int DirectionOffset(Direction direction) {
  // The unsigned cast makes a negative value huge, so one comparison rejects both ends: -1 becomes
  // 4294967295, which is not below 8.
  const auto index = static_cast<std::uint32_t>(direction);
  if (index >= Offsets.size()) ThrowUnknown(direction);
  return Offsets[index];
}

}  // namespace DirectionExtensions

}  // namespace Brannick::Core::Battle
