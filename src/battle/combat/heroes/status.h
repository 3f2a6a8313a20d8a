#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "battle/engine/core/class_description.h"
#include "battle/engine/core/forward.h"

namespace Brannick::Core::Battle {

enum class StatusType : std::int32_t { Buff = 0, Debuff = 1 };

// The time in a turn at which a status acts, and at which its remaining turns are counted down.
enum class StatusResolveMode : std::int32_t { OnTurnBegin = 0, OnTurnEnd = 1 };

// The property that a status changes. The scene finds the icons and texts of a status by these
// numbers.
enum class StatusChangeHeroPropertyType : std::int32_t {
  RawAttack = 1,
  RedAttack,
  GreenAttack,
  YellowAttack,
  BlueAttack,
  PurpleAttack,
  RawDefense = 7,
  RedDefense,
  GreenDefense,
  YellowDefense,
  BlueDefense,
  PurpleDefense,
  HealPerTurn = 13,
  CriticalChance = 14,
  Accuracy = 15,
  Poison = 16,
  Frost = 17,
  Burn = 18,
  Bleed = 19,
  Delirium = 20,
  ManaMultiplier = 21,
  BlockSkillUsage = 22,
  Reflect = 23,
  SharedDamage = 24,
  ColorElementChange = 25,
  ChangeHealAmount = 26,
  SkillDefense = 27,
  RedSkillDefense,
  GreenSkillDefense,
  YellowSkillDefense,
  BlueSkillDefense,
  PurpleSkillDefense,
  DebuffImmunity = 33,
  RedElementalBarrier = 34,
  GreenElementalBarrier,
  YellowElementalBarrier,
  BlueElementalBarrier,
  PurpleElementalBarrier,
  PoisonImmunity = 39,
  BurnImmunity = 40,
  BleedImmunity = 41,
};

// Who gives whom a status, and for how long.
struct StatusTerms {
  ISkillCaster* Caster;  // null if nobody cast the status
  IBattleHero& Target;
  std::int64_t Turns;
  bool CantBeDispelled;
};

// A lasting effect on one hero.
class IStatus : public Shared {
 public:
  static constexpr ClassDescription kClass{"IStatus"};

  virtual const ClassDescription& Class() const = 0;
  template <typename T>
  bool Is() const {
    return Class().Is(T::kClass);
  }

  virtual Battle::StatusType StatusType() const = 0;
  virtual Battle::StatusResolveMode StatusResolveMode() const = 0;
  virtual Battle::StatusChangeHeroPropertyType StatusChangeHeroPropertyType() const = 0;
  virtual bool CantBeDispelled() const = 0;
  // Whether this is a status of the battle itself, which skills can't remove.
  virtual bool IsGlobalStatus() const = 0;
  // The turns left.
  virtual std::int64_t Turns() const = 0;
  virtual ISkillCaster* Caster() const = 0;
  virtual IBattleHero& TargetHero() const = 0;
  // Statuses with a higher priority act first.
  virtual std::uint64_t Priority() const = 0;
  virtual void OnBeginStatus(CommandList& commands) = 0;
  virtual void OnTurnStatus() = 0;
  virtual void OnEndStatus() = 0;
  virtual void DecreaseTurns() = 0;
  virtual std::string FormatDescription(std::string_view rawText) const = 0;
};

}  // namespace Brannick::Core::Battle
