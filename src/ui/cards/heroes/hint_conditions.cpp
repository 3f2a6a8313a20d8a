#include "ui/cards/heroes/hint_conditions.h"

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "ui/cards/teams/heroes_team_editor.h"
#include "ui/cards/teams/team_level_up.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<HeroesScreenShouldDisplayHintButtonConditionProvider,
                           TeamEditShouldDisplayHintButtonConditionProvider>
    registered;

}  // namespace

bool TeamEditShouldDisplayHintButtonConditionProvider::Condition() const {
  return _teamEditor && _teamEditor->IsInEditMode();
}

void TeamEditShouldDisplayHintButtonConditionProvider::Describe(Platform::Fields& fields) {
  ConditionProvider::Describe(fields);
  fields.Optional(FIELDS(_teamEditor));
}

bool HeroesScreenShouldDisplayHintButtonConditionProvider::Condition() const {
  return (_levelUp && _levelUp->IsInUpgradeMode()) ||
         TeamEditShouldDisplayHintButtonConditionProvider::Condition();
}

void HeroesScreenShouldDisplayHintButtonConditionProvider::Describe(Platform::Fields& fields) {
  TeamEditShouldDisplayHintButtonConditionProvider::Describe(fields);
  fields.Optional(FIELDS(_levelUp));
}

}  // namespace Brannick::Ui
