/*
 * Passes the calls of the battle screen on to the parts in `_parts`, in their order, and answers
 * questions by asking the parts until one settles it.
 */
#include "battle/scene/hud/battle_hud.h"

#include <algorithm>

#include "platform/content/content.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"

namespace Brannick::BattleScene {
namespace {

const Platform::Registered<BattleHud> registered;

}  // namespace

// The macro ends without a semicolon: the one after each use closes the loop's only statement. The
// argument is pasted behind `part->`, so it can use the parameters of the calling method.
#define TELL_ALL(call)            \
  for (const auto& part : _parts) \
  part->call

void BattleHud::PreBattleInit(BattleScene::VanticGameController& controller) {
  TELL_ALL(PreBattleInit(controller));
}
void BattleHud::Init(BattleScene::VanticGameController& controller) {
  TELL_ALL(Init(controller));
}
void BattleHud::ReturnToPool() {
  TELL_ALL(ReturnToPool());
}
void BattleHud::OnBattleStart() {
  TELL_ALL(OnBattleStart());
}
void BattleHud::ResumePreBattle() {
  TELL_ALL(ResumePreBattle());
}
void BattleHud::OnHide() {
  TELL_ALL(OnHide());
}
void BattleHud::OnPlayerAction() {
  TELL_ALL(OnPlayerAction());
}
void BattleHud::OnPlayerTurn() {
  TELL_ALL(OnPlayerTurn());
}
void BattleHud::OnAutoBattleChanged(bool isOn) {
  TELL_ALL(OnAutoBattleChanged(isOn));
}
void BattleHud::OnSkillUsed(VanticBattleHero& hero) {
  TELL_ALL(OnSkillUsed(hero));
}
#undef TELL_ALL

// Stops at the first part that is still loading. An empty group counts as loaded.
bool BattleHud::IsLoadingAssets() const {
  return std::ranges::any_of(_parts, [](const auto& part) { return part->IsLoadingAssets(); });
}

Platform::Transform* BattleHud::FindCaster(const Battle::ISkillCaster& caster) const {
  for (const auto& part : _parts)
    if (auto* const place = part->FindCaster(caster)) return place;
  return nullptr;
}

// The first request for a name creates an empty entry and loads it; later ones find it filled and
// return the same object. `_templates` keeps the template behind the returned reference.
Platform::GameObject& BattleHud::TemplateOf(std::string_view part) {
  auto& drawn = _templates[std::string(part)];
  if (!drawn) drawn = Platform::Template::Load("Parts/" + std::string(part));
  return drawn->Object();
}

void BattleHud::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.Optional(FIELDS(_parts));
}

}  // namespace Brannick::BattleScene
