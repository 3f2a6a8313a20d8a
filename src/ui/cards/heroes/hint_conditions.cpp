#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/scene/handle.h"
#include "ui/cards/heroes/hero_card.h"
#include "ui/cards/teams/heroes_team_editor.h"
#include "ui/cards/teams/team_level_up.h"
#include "ui/toolkit/screen/condition_provider.h"

namespace Brannick::Ui {
namespace {

// Makes a hero's card show the button for his details while a team is edited, because a tap on the
// card then adds the hero to the team or removes him.
class TeamEditShouldDisplayHintButtonConditionProvider : public ConditionProvider {
 public:
  bool Condition() const override;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<HeroesTeamEditor> _teamEditor;  // if null, the card's editor is used
};

class HeroesScreenShouldDisplayHintButtonConditionProvider
    : public TeamEditShouldDisplayHintButtonConditionProvider {
 public:
  bool Condition() const override;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<TeamLevelUpBehaviour> _levelUp;  // if null, looked up in the parents
};

const Platform::Registered<HeroesScreenShouldDisplayHintButtonConditionProvider,
                           TeamEditShouldDisplayHintButtonConditionProvider>
    registered;

}  // namespace

bool TeamEditShouldDisplayHintButtonConditionProvider::Condition() const {
  const auto* const card = Object().GetInParents<HeroInstanceCardBehaviour>();
  const auto* const editor = _teamEditor ? _teamEditor.Get() : card ? card->TeamEditor() : nullptr;
  return editor && editor->IsInEditMode();
}

void TeamEditShouldDisplayHintButtonConditionProvider::Describe(Platform::Fields& fields) {
  ConditionProvider::Describe(fields);
  fields.Optional(FIELDS(_teamEditor));
}

bool HeroesScreenShouldDisplayHintButtonConditionProvider::Condition() const {
  const auto* const levelUp =
      _levelUp ? _levelUp.Get() : Object().GetInParents<TeamLevelUpBehaviour>();
  return (levelUp && levelUp->IsInUpgradeMode()) ||
         TeamEditShouldDisplayHintButtonConditionProvider::Condition();
}

void HeroesScreenShouldDisplayHintButtonConditionProvider::Describe(Platform::Fields& fields) {
  TeamEditShouldDisplayHintButtonConditionProvider::Describe(fields);
  fields.Optional(FIELDS(_levelUp));
}

}  // namespace Brannick::Ui
