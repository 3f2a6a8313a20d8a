#pragma once

#include "battle/engine/core/item_commands.h"
#include "battle/scene/forward.h"

// Records (steps of the battle to show) that the battle scene creates itself. They never come from
// the rules engine.
namespace Brannick::BattleScene {

enum class AnimationStateEnum : int32_t { Start = 0, Stop = 1 };

// Starts or stops the shaking of a tile that is struck by the lightning of a colour bomb.
struct CommandBounceLightning final
    : Battle::Record<CommandBounceLightning, Battle::CommandItemBase<Battle::ItemBase>> {
  AnimationStateEnum AnimationState;
  RECORD(Items, AnimationState);
};

enum class SkillStatus : int32_t { Start = 0, SpecialAnimation = 1, End = 2 };

// Says how far the display of a skill has progressed.
struct CommandSkillStatus final : Battle::Record<CommandSkillStatus, Battle::ICommand> {
  Battle::ISkillCaster* Caster;
  SkillStatus Status;
  RECORD(Caster, Status);
};

}  // namespace Brannick::BattleScene

namespace Brannick::Core::Battle {

template <>
void AppendField(std::string& text, std::string_view name,
                 const BattleScene::AnimationStateEnum& value);
template <>
void AppendField(std::string& text, std::string_view name, const BattleScene::SkillStatus& value);

}  // namespace Brannick::Core::Battle
