#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <utility>

#include "battle/combat/skills/skill_interface.h"
#include "battle/combat/skills/skill_target.h"
#include "battle/combat/skills/targets_dto.h"
#include "battle/engine/core/forward.h"

namespace Brannick::Core::Battle {

// A skill that is used without a hero and doesn't end the player's turn.
class BattleConsumableItem final : public ISkillCaster {
 public:
  explicit BattleConsumableItem(Ref<ISkill> skill);

  std::optional<ElementColor> SkillColor() const override { return std::nullopt; }
  // Returns false if a target isn't among those that GetTargets returned last.
  bool UseConsumable(SkillTargetsList& targets, HeroSpan playerHeroes, EnemySpan enemyHeroes,
                     BattleGrid& grid);
  const SkillTargetsList& GetTargets(HeroSpan playerHeroes, EnemySpan enemyHeroes,
                                     BattleGrid& grid);
  const SkillTargetsList& GetCachedTargets() const { return _cachedTargets; }
  // Returns how many targets the player has to pick, or the number of all targets if there is no
  // choice.
  std::int32_t GetValidTargetsCount() const;
  std::string ToString() const override { return "BattleConsumableItem SkillColor:"; }

 private:
  bool AreTargetsValid(const SkillTargetsList& targets) const;

  Ref<ISkill> _skill;
  SkillTargetsList _cachedTargets;
};

// An item and how often it can still be used in this battle.
class BattleConsumableInfo final {
 public:
  BattleConsumableInfo(CommandsGatherer& commandsGatherer, std::uint32_t count,
                       BattleConsumableItem& item)
      : _commandsGatherer(commandsGatherer), _count(count), _item(item) {}

  // The number of uses left.
  std::uint32_t Count() const { return _count; }
  BattleConsumableItem& Item() const { return _item; }
  bool UseConsumable(SkillTargetsList& targets, HeroSpan playerHeroes, EnemySpan enemyHeroes,
                     BattleGrid& grid);

 private:
  CommandsGatherer& _commandsGatherer;
  std::uint32_t _count;
  BattleConsumableItem& _item;
};

class BattleConsumablesInfo final {
 public:
  explicit BattleConsumablesInfo(List<BattleConsumableInfo*> items) : _items(std::move(items)) {}

  std::span<BattleConsumableInfo* const> Items() const { return _items; }
  BattleConsumableInfo* GetInfo(const BattleConsumableItem* item) const;

 private:
  List<BattleConsumableInfo*> _items;
};

}  // namespace Brannick::Core::Battle
