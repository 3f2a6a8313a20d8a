#pragma once

#include "app/contract/main_screen.h"
#include "base/callback.h"

// What cards ask of screens that stand above them.
namespace Brannick::Model {
class IHeroInstance;
}

namespace Brannick::Ui {

class IdleRewardsAnimationManager;

// The heroes in the main screen's tab.
class IHeroesScreen : public MainScreenTab {
 public:
  // Nothing when the mode is on already.
  virtual void EnterUpgradeMode(bool instantEnter, bool instantLeave,
                                Base::Callback<void()> onLeave) = 0;
};

// The panel of a running battle.
class IBattlePanel {
 public:
  virtual ~IBattlePanel() = default;
  virtual bool IsHeroInstanceAllowedInCurrentBattle(const Model::IHeroInstance& hero) const = 0;
};

// Leads to the heroes of the main screen, where the player chooses whom he gives up for his team's
// next level.
void OpenHeroesInUpgradeMode();

// That of the main screen, where rewards fly to their counters; null while there is none.
IdleRewardsAnimationManager* FindRewardsAnimationManager();

}  // namespace Brannick::Ui
