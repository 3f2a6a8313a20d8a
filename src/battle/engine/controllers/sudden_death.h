#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "battle/combat/skills/skill_interface.h"
#include "battle/combat/skills/skill_target.h"
#include "battle/engine/core/forward.h"

namespace Brannick::Core::Battle {

struct SuddenDeathData {
  bool TargetAllies = false;
  bool TargetEnemies = false;
  double AttackChangePercentBase = 0;
  double AttackChangePercentPerTurn = 0;
  std::int64_t TurnsToWait = 0;
};

// After some turns, a skill strengthens one team or both for the rest of the battle.
class SuddenDeathController final : public ISkillCaster {
 public:
  explicit SuddenDeathController(IGameConfig& config);

  // Returns true in the turn in which sudden death starts.
  bool OnTurn();

  std::optional<ElementColor> SkillColor() const override { return std::nullopt; }
  std::string ToString() const override { return "SuddenDeathController"; }
  bool IsSuddenDeathController() const override { return true; }

 private:
  Ref<ISkill> CreateSuddenDeathSkill(const SuddenDeathData& data) const;
  void StartSuddenDeath();
  void AddSuddenDeathCommand();

  IGameConfig& _config;
  Ref<ISkill> _skill;
  std::int64_t _turnsLeft = 0;
  bool _suddenDeathStarted = false;
};

}  // namespace Brannick::Core::Battle
