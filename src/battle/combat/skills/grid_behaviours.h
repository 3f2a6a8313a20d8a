#pragma once

#include <cstdint>

#include "battle/combat/skills/skill_behaviour.h"
#include "battle/engine/grid/constructor_data.h"

// Skill behaviours that act on the grid and on the battle as a whole.
namespace Brannick::Core::Battle {

// Puts a copy of an item into a slot.
class AddGridItem final : public Described<AddGridItem, SkillBehaviourBase> {
 public:
  explicit AddGridItem(const ItemBase& item);

  bool IsValidTarget(ISkillCaster* caster, ISkillTarget* target) const override;

 private:
  void ApplySkillInternal(const BattleContextTarget& context, CommandList& commands) override;

  const ItemClass& _itemClass;
  Battle::ConstructorData _constructorData;
};

// Gives random other tiles the colour of the target tile.
class ColorSpread final : public Described<ColorSpread, SkillBehaviourBase> {
 public:
  explicit ColorSpread(std::int32_t tilesToChange) : _tilesToChange(tilesToChange) {}

  bool IsValidTarget(ISkillCaster* caster, ISkillTarget* target) const override;

 private:
  void ApplySkillInternal(const BattleContextTarget& context, CommandList& commands) override;

  std::int32_t _tilesToChange;
};

// Destroys the top items of some slots and sets off the bombs among them.
class RemoveGridItemsBase : public Described<RemoveGridItemsBase, SkillBehaviourBase> {
 public:
  bool IsValidTarget(ISkillCaster* caster, ISkillTarget* target) const override;

 protected:
  virtual SlotsList GetAffectedSlots(const BattleContextTarget& context) = 0;

 private:
  void ApplySkillInternal(const BattleContextTarget& context, CommandList& commands) final;
};

class RemoveOneGridColumn final : public Described<RemoveOneGridColumn, RemoveGridItemsBase> {
 public:
 private:
  SlotsList GetAffectedSlots(const BattleContextTarget& context) override;
};

class RemoveOneGridRow final : public Described<RemoveOneGridRow, RemoveGridItemsBase> {
 public:
 private:
  SlotsList GetAffectedSlots(const BattleContextTarget& context) override;
};

class RemoveOneGridItem final : public Described<RemoveOneGridItem, RemoveGridItemsBase> {
 public:
 private:
  SlotsList GetAffectedSlots(const BattleContextTarget& context) override;
};

// Removes the target tile, then the nearest tile of its colour, then the one nearest to that tile,
// and so on.
class RemoveSameColorGridItems final
    : public Described<RemoveSameColorGridItems, RemoveGridItemsBase> {
 public:
  explicit RemoveSameColorGridItems(std::int32_t tilesToRemove) : _tilesToRemove(tilesToRemove) {}

  bool IsValidTarget(ISkillCaster* caster, ISkillTarget* target) const override;

 private:
  SlotsList GetAffectedSlots(const BattleContextTarget& context) override;

  std::int32_t _tilesToRemove;
};

class ReshuffleGrid final : public Described<ReshuffleGrid, SkillBehaviourBase> {
 public:
  bool IsValidTarget(ISkillCaster* caster, ISkillTarget* target) const override;

 private:
  void ApplySkillInternal(const BattleContextTarget& context, CommandList& commands) override;
};

class EmptySkillBehaviour final : public Described<EmptySkillBehaviour, SkillBehaviourBase> {
 public:
  bool IsValidTarget(ISkillCaster* caster, ISkillTarget* target) const override;

 private:
  void ApplySkillInternal(const BattleContextTarget& context, CommandList& commands) override;
};

// Gives a hero the status of sudden death, which nobody can resist.
class StartSuddenDeathBehaviour final
    : public Described<StartSuddenDeathBehaviour, ISkillBehaviour> {
 public:
  StartSuddenDeathBehaviour(double attackChangePercentBase, double attackChangePercentPerTurn)
      : _attackChangePercentBase(attackChangePercentBase),
        _attackChangePercentPerTurn(attackChangePercentPerTurn) {}

  bool IsValidTarget(ISkillCaster* caster, ISkillTarget* target) const override;
  void ApplySkill(const BattleContextTarget& context, CommandList& commands) override;

 private:
  double _attackChangePercentBase;
  double _attackChangePercentPerTurn;
};

}  // namespace Brannick::Core::Battle
