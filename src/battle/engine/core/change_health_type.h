#pragma once

#include <array>
#include <cstdint>

#include "base/enum_names.h"

namespace Brannick::Core::Battle {

// The kind of a health change, as the scene shows it.
enum class ChangeHealthType : std::int32_t {
  NormalAttack = 0,
  WeakAttack = 1,
  StrongAttack = 2,
  CriticalAttack = 3,
  Heal = 4,
  HeroMissing = 5,
  Miss = 6,
  Resist = 7,
  SharedDamage = 8,
  ReflectedDamage = 9,
  Poison = 10,
  Frost = 11,
  Burn = 12,
  Bleed = 13,
  Delirium = 14,
  Immune = 15,
};

constexpr auto EnumNames(ChangeHealthType) {
  using enum ChangeHealthType;
  return std::to_array<Base::EnumEntry>({{NormalAttack, "NormalAttack"},
                                         {WeakAttack, "WeakAttack"},
                                         {StrongAttack, "StrongAttack"},
                                         {CriticalAttack, "CriticalAttack"},
                                         {Heal, "Heal"},
                                         {HeroMissing, "HeroMissing"},
                                         {Miss, "Miss"},
                                         {Resist, "Resist"},
                                         {SharedDamage, "SharedDamage"},
                                         {ReflectedDamage, "ReflectedDamage"},
                                         {Poison, "Poison"},
                                         {Frost, "Frost"},
                                         {Burn, "Burn"},
                                         {Bleed, "Bleed"},
                                         {Delirium, "Delirium"},
                                         {Immune, "Immune"}});
}

}  // namespace Brannick::Core::Battle
