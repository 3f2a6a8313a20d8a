#include "ui/cards/heroes/hint_conditions.h"

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "ui/cards/heroes/hero_card.h"
#include "ui/cards/teams/heroes_team_editor.h"
#include "ui/cards/teams/team_level_up.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<HeroesScreenShouldDisplayHintButtonConditionProvider,
                           TeamEditShouldDisplayHintButtonConditionProvider>
    registered;

}  // namespace

bool TeamEditShouldDisplayHintButtonConditionProvider::Condition() const {
  const auto* const card = Object().GetAbove<HeroInstanceCardBehaviour>();
  const auto* const editor = _teamEditor ? _teamEditor.Get() : card ? card->TeamEditor() : nullptr;
  return editor && editor->IsInEditMode();
}

void TeamEditShouldDisplayHintButtonConditionProvider::Describe(Platform::Fields& fields) {
  ConditionProvider::Describe(fields);
  fields.Optional(FIELDS(_teamEditor));
}

bool HeroesScreenShouldDisplayHintButtonConditionProvider::Condition() const {
  const auto* const levelUp = _levelUp ? _levelUp.Get() : Object().GetAbove<TeamLevelUpBehaviour>();
  return (levelUp && levelUp->IsInUpgradeMode()) ||
         TeamEditShouldDisplayHintButtonConditionProvider::Condition();
}

void HeroesScreenShouldDisplayHintButtonConditionProvider::Describe(Platform::Fields& fields) {
  TeamEditShouldDisplayHintButtonConditionProvider::Describe(fields);
  fields.Optional(FIELDS(_levelUp));
}

}  // namespace Brannick::Ui
