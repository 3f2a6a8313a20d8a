#pragma once

#include <array>
#include <cstdint>

#include "base/enum_names.h"

// Options for showing heroes on cards. Layouts use the names and numbers of the enumerators.
namespace Brannick::Ui {

// When a hero's card shows a lock.
enum class HeroLockedStateVisibility : int32_t {
  Disabled,
  EnabledAlways,
  EnabledWhenNotInUse,
  LockedWhenOnMission,
  LockedWhenHeroNotAllowedInBattle,
  EnabledWhenNotInEditModeAndNotInUse,
};
constexpr auto EnumNames(HeroLockedStateVisibility) {
  using enum HeroLockedStateVisibility;
  return std::to_array<Base::EnumEntry>(
      {{Disabled, "Disabled"},
       {EnabledAlways, "EnabledAlways"},
       {EnabledWhenNotInUse, "EnabledWhenNotInUse"},
       {LockedWhenOnMission, "LockedWhenOnMission"},
       {LockedWhenHeroNotAllowedInBattle, "LockedWhenHeroNotAllowedInBattle"},
       {EnabledWhenNotInEditModeAndNotInUse, "EnabledWhenNotInEditModeAndNotInUse"}});
}

// The level that a card shows for a kind of hero, as opposed to a hero of the player.
enum class LevelDisplayModeForHeroTemplate : int32_t { Disabled, First, Max, FirstWithMaximum };
constexpr auto EnumNames(LevelDisplayModeForHeroTemplate) {
  using enum LevelDisplayModeForHeroTemplate;
  return std::to_array<Base::EnumEntry>({{Disabled, "Disabled"},
                                         {First, "First"},
                                         {Max, "Max"},
                                         {FirstWithMaximum, "FirstWithMaximum"}});
}

enum class StarsDisplayModeForHeroTemplate : int32_t { Disabled, MinStars, MaxStars };
constexpr auto EnumNames(StarsDisplayModeForHeroTemplate) {
  using enum StarsDisplayModeForHeroTemplate;
  return std::to_array<Base::EnumEntry>(
      {{Disabled, "Disabled"}, {MinStars, "MinStars"}, {MaxStars, "MaxStars"}});
}

}  // namespace Brannick::Ui
