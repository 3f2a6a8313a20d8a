/*
 * Appends the scene's own enums to a record's text as plain numbers, so a field named `Status`
 * with the value `End` becomes " Status:2".
 */
#include "battle/scene/playback/presentation_commands.h"

#include "base/format.h"

namespace Brannick::Core::Battle {

template <>
void AppendField(std::string& text, std::string_view name,
                 const BattleScene::AnimationStateEnum& value) {
  text += Base::Format(" {0}:{1}", name, static_cast<int32_t>(value));
}

template <>
void AppendField(std::string& text, std::string_view name, const BattleScene::SkillStatus& value) {
  text += Base::Format(" {0}:{1}", name, static_cast<int32_t>(value));
}

}  // namespace Brannick::Core::Battle
