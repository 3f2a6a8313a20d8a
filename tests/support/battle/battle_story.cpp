#include "tests/support/battle/battle_story.h"

#include "base/format.h"
#include "battle/combat/heroes/hero.h"
#include "battle/engine/core/battle_commands.h"
#include "battle/engine/core/hero_commands.h"
#include "battle/engine/core/item_commands.h"

namespace Brannick::Core::Battle {

namespace {

std::string Name(const IBattleHero* hero) {
  return hero ? std::string(Base::EnumText(hero->HeroColor())) : "nobody";
}

std::string WithChained(std::string text, const CommandList& chained) {
  const std::string story = BattleStory(chained);
  return story.empty() ? text : text + " {" + story + "}";
}

// Describes one event of the battle. Returns an empty string if the story leaves it out.
std::string Write(const ICommand& command) {
  if (const auto* const match = command.As<CommandMatchColorItems>()) {
    return Base::Format("Match {0}", match->Items.size());
  }
  if (const auto* const destroy = command.As<CommandDestroyItem>()) {
    return WithChained("Destroy " + destroy->ItemToDestroy()->GetItemStateAsString(),
                       *destroy->ChainedCommands);
  }
  if (const auto* const attack = command.As<CommandPlayerAttack>()) {
    return WithChained("Attack " + Name(attack->Target), *attack->ChainedCommands);
  }
  if (const auto* const blocked = command.As<CommandPlayerAttackBlockedByItem>()) {
    return WithChained("Blocked at " + blocked->TargetPosition.ToString(),
                       *blocked->ChainedCommands);
  }
  if (const auto* const attack = command.As<CommandEnemyAttack>()) {
    return WithChained("EnemyAttack " + Name(attack->Target), *attack->ChainedCommands);
  }
  if (const auto* const combo = command.As<CommandChangeComboMultiplier>()) {
    return Base::Format("Combo {0} x{1}", combo->ComboNumber, combo->Value);
  }
  if (const auto* const wave = command.As<CommandChangeWave>()) {
    return Base::Format("Wave {0}/{1}", wave->CurrentWaveNumber, wave->MaxWaves);
  }
  if (const auto* const moves = command.As<CommandChangeLeftMoves>()) {
    return Base::Format("Moves {0}", moves->LeftMoves);
  }
  if (const auto* const goal = command.As<CommandChangeGoal>()) {
    return Base::Format("Goal -{0}", goal->HowManyDecrease);
  }
  if (const auto* const useSkill = command.As<CommandUseSkill>()) {
    std::string text = "Skill";
    for (const CommandUseSkill::SkillData& data : useSkill->SkillsData)
      text = WithChained(text, *data.ChainedCommands);
    return text;
  }
  if (const auto* const health = command.As<CommandChangeHealth>()) {
    return Base::Format("{0} {1} {2} left {3}", Name(health->Heroes().front()),
                        health->ChangeHealthType, health->ChangeValue, health->CurrentValue);
  }
  if (const auto* const mana = command.As<CommandChangeMana>()) {
    return Base::Format("{0} mana {1}", Name(mana->Heroes().front()), mana->ChangeValue);
  }
  if (const auto* const die = command.As<CommandHeroDie>()) {
    return Name(die->Heroes().front()) + " dies";
  }
  if (const auto* const resurrect = command.As<CommandHeroResurrect>()) {
    return Name(resurrect->Heroes().front()) + " is back";
  }
  for (const ClassDescription* const told :
       {&CommandWin::kClass, &CommandLose::kClass, &CommandLast::kClass,
        &CommandWrongClickOnGrid::kClass, &CommandUsedBattleConsumable::kClass,
        &CommandSetAutoBattle::kClass, &CommandSuddenDeath::kClass}) {
    if (command.Class().Is(*told)) {
      return std::string(told->name.substr(std::string_view("Command").size()));
    }
  }
  return "";
}

}  // namespace

std::string BattleStory(const CommandList& commands) {
  std::string story;
  for (const Ref<ICommand>& command : commands) {
    const std::string text = Write(*command);
    if (!text.empty()) story += (story.empty() ? "" : ", ") + text;
  }
  return story;
}

}  // namespace Brannick::Core::Battle
