/*
 * Compares the player's level with the last one shown, and marks a popup as pending when it has
 * risen. The mark stays until the popup can open, which needs permission, a panels manager and no
 * active tutorial. SetCanDisplayPopup and OnTutorialEnded therefore try again.
 */
#include "model/player/player_level_up_presenter.h"

#include "app/contract/panels_manager.h"
#include "app/contract/service_locator.h"
#include "app/contract/tutorial_state.h"
#include "data/root/follow_tables.h"
#include "model/player/current_player.h"
#include "model/records/rewards_popup_config.h"

namespace Brannick::Model {

PlayerLevelUpPresenter::PlayerLevelUpPresenter(ServiceLocator& services) : _services(services) {
  Data::FollowTables<Tables::Player>(*services.DataRoot(), *this,
                                     &PlayerLevelUpPresenter::OnDataUpdated);
}

void PlayerLevelUpPresenter::SetCanDisplayPopup(bool canDisplay) {
  _canDisplayPopup = canDisplay;
  ShowPending();
}

void PlayerLevelUpPresenter::OnTutorialEnded() {
  ShowPending();
}

void PlayerLevelUpPresenter::Clear() {
  _canDisplayPopup = true;
  _isPending = false;
}

void PlayerLevelUpPresenter::OnDataUpdated() {
  const int32_t level = _services.DataRoot()->CurrentPlayer().Get().Level();
  // The first known level is only the starting point, so logging in opens no popup.
  if (_shownLevel == 0) {
    _shownLevel = level;
    return;
  }
  _currentLevel = level;
  if (_shownLevel >= level) return;
  _isPending = true;
  ShowPending();
}

void PlayerLevelUpPresenter::ShowPending() {
  if (_isPending && _canDisplayPopup) ShowPopup();
}

void PlayerLevelUpPresenter::ShowPopup() {
  IPanelsManager* const panels = _services.PanelsManager();
  if (!panels || IsTutorialActive(_services)) return;
  _isPending = false;
  // Levels gained during a delay share one popup: with 3 shown and 5 reached, it goes from 3 to 5,
  // and 5 becomes the shown level.
  panels->Open(PlayerLevelUpPopupConfig(std::exchange(_shownLevel, _currentLevel), _currentLevel));
}

}  // namespace Brannick::Model
