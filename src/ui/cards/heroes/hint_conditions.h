#pragma once

#include "platform/scene/handle.h"
#include "ui/toolkit/screen/condition_provider.h"

namespace Brannick::Ui {

class HeroesTeamEditor;
class TeamLevelUpBehaviour;

// While a tap on a hero's card does something else, such as put him into a team, a button on the
// card leads to his details.
class TeamEditShouldDisplayHintButtonConditionProvider : public ConditionProvider {
 public:
  bool Condition() const override;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<HeroesTeamEditor> _teamEditor;  // else that of the card
};

class HeroesScreenShouldDisplayHintButtonConditionProvider
    : public TeamEditShouldDisplayHintButtonConditionProvider {
 public:
  bool Condition() const override;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<TeamLevelUpBehaviour> _levelUp;  // else the one above
};

}  // namespace Brannick::Ui
