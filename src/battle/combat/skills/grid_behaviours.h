#pragma once

#include <cstdint>

#include "battle/combat/skills/skill_behaviour.h"
#include "battle/engine/grid/constructor_data.h"

// Skill behaviours that act on the grid and on the battle as a whole.
namespace Brannick::Core::Battle {

// Puts a new item like its template into a slot.
class AddGridItem final : public SkillBehaviourBase {
 public:
  static constexpr ClassDescription kClass{"AddGridItem", &SkillBehaviourBase::kClass};

  explicit AddGridItem(const IItem& item);

  const ClassDescription& Class() const override { return kClass; }
  bool IsValidTarget(ISkillCaster* caster, ISkillTarget* target) const override;

 private:
  void ApplySkillInternal(const BattleContextTarget& context, CommandList& commands) override;

  const ItemClass& _itemClass;
  Battle::ConstructorData _constructorData;
};

// Gives the colour of a tile to others.
class ColorSpread final : public SkillBehaviourBase {
 public:
  static constexpr ClassDescription kClass{"ColorSpread", &SkillBehaviourBase::kClass};

  explicit ColorSpread(std::int32_t tilesToChange) : _tilesToChange(tilesToChange) {}

  const ClassDescription& Class() const override { return kClass; }
  bool IsValidTarget(ISkillCaster* caster, ISkillTarget* target) const override;

 private:
  void ApplySkillInternal(const BattleContextTarget& context, CommandList& commands) override;

  std::int32_t _tilesToChange;
};

// Destroys the top items of some slots and sets off the bombs among them.
class RemoveGridItemsBase : public SkillBehaviourBase {
 public:
  static constexpr ClassDescription kClass{"RemoveGridItemsBase", &SkillBehaviourBase::kClass};

  bool IsValidTarget(ISkillCaster* caster, ISkillTarget* target) const override;

 protected:
  virtual SlotsList GetAffectedSlots(const BattleContextTarget& context) = 0;

 private:
  void ApplySkillInternal(const BattleContextTarget& context, CommandList& commands) final;
};

class RemoveOneGridColumn final : public RemoveGridItemsBase {
 public:
  static constexpr ClassDescription kClass{"RemoveOneGridColumn", &RemoveGridItemsBase::kClass};

  const ClassDescription& Class() const override { return kClass; }

 private:
  SlotsList GetAffectedSlots(const BattleContextTarget& context) override;
};

class RemoveOneGridRow final : public RemoveGridItemsBase {
 public:
  static constexpr ClassDescription kClass{"RemoveOneGridRow", &RemoveGridItemsBase::kClass};

  const ClassDescription& Class() const override { return kClass; }

 private:
  SlotsList GetAffectedSlots(const BattleContextTarget& context) override;
};

class RemoveOneGridItem final : public RemoveGridItemsBase {
 public:
  static constexpr ClassDescription kClass{"RemoveOneGridItem", &RemoveGridItemsBase::kClass};

  const ClassDescription& Class() const override { return kClass; }

 private:
  SlotsList GetAffectedSlots(const BattleContextTarget& context) override;
};

// A trail of tiles of one colour.
class RemoveSameColorGridItems final : public RemoveGridItemsBase {
 public:
  static constexpr ClassDescription kClass{"RemoveSameColorGridItems",
                                           &RemoveGridItemsBase::kClass};

  explicit RemoveSameColorGridItems(std::int32_t tilesToRemove) : _tilesToRemove(tilesToRemove) {}

  const ClassDescription& Class() const override { return kClass; }
  bool IsValidTarget(ISkillCaster* caster, ISkillTarget* target) const override;

 private:
  SlotsList GetAffectedSlots(const BattleContextTarget& context) override;

  std::int32_t _tilesToRemove;
};

class ReshuffleGrid final : public SkillBehaviourBase {
 public:
  static constexpr ClassDescription kClass{"ReshuffleGrid", &SkillBehaviourBase::kClass};

  const ClassDescription& Class() const override { return kClass; }
  bool IsValidTarget(ISkillCaster* caster, ISkillTarget* target) const override;

 private:
  void ApplySkillInternal(const BattleContextTarget& context, CommandList& commands) override;
};

// Does nothing.
class EmptySkillBehaviour final : public SkillBehaviourBase {
 public:
  static constexpr ClassDescription kClass{"EmptySkillBehaviour", &SkillBehaviourBase::kClass};

  const ClassDescription& Class() const override { return kClass; }
  bool IsValidTarget(ISkillCaster* caster, ISkillTarget* target) const override;

 private:
  void ApplySkillInternal(const BattleContextTarget& context, CommandList& commands) override;
};

// Nobody resists sudden death.
class StartSuddenDeathBehaviour final : public ISkillBehaviour {
 public:
  static constexpr ClassDescription kClass{"StartSuddenDeathBehaviour", &ISkillBehaviour::kClass};

  StartSuddenDeathBehaviour(double attackChangePercentBase, double attackChangePercentPerTurn)
      : _attackChangePercentBase(attackChangePercentBase),
        _attackChangePercentPerTurn(attackChangePercentPerTurn) {}

  const ClassDescription& Class() const override { return kClass; }
  bool IsValidTarget(ISkillCaster* caster, ISkillTarget* target) const override;
  void ApplySkill(const BattleContextTarget& context, CommandList& commands) override;

 private:
  double _attackChangePercentBase;
  double _attackChangePercentPerTurn;
};

}  // namespace Brannick::Core::Battle
