#pragma once

#include "app/contract/main_screen.h"
#include "base/callback.h"

// Interfaces through which cards use screens of higher layers.
namespace Brannick::Model {
class IHeroInstance;
}

namespace Brannick::Ui {

class IdleRewardsAnimationManager;

// The heroes tab of the main screen.
class IHeroesScreen : public MainScreenTab {
 public:
  // Does nothing if the mode is already on.
  virtual void EnterUpgradeMode(bool instantEnter, bool instantLeave,
                                Base::Callback<void()> onLeave) = 0;
};

// The panel of a running battle.
class IBattlePanel {
 public:
  virtual ~IBattlePanel() = default;
  virtual bool IsHeroInstanceAllowedInCurrentBattle(const Model::IHeroInstance& hero) const = 0;
};

// Opens the heroes tab of the main screen, where the player selects the heroes that he gives up for
// his team's next level.
void OpenHeroesInUpgradeMode();

// Returns the manager of the main screen, which lets rewards fly to their counters. Null while that
// screen isn't visible.
IdleRewardsAnimationManager* FindRewardsAnimationManager();

}  // namespace Brannick::Ui
