/*
 * Feeds each loaded screen to the victory tracker and, on the main screen, opens the rating popup
 * if the tracked level, the rated flag and the server time allow it. Listening starts in
 * Initialize, unless the game was already rated, and ends in Disable.
 */
#include "services/social/rate_us_manager.h"

#include <utility>

#include "app/contract/panel_instance.h"
#include "app/contract/panel_type.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/root/local_data_manager.h"
#include "data/root/projected_server_time.h"
#include "data/tables/static/game_settings.h"

namespace Brannick {

void RateUsManager::Initialize() {
  if (_services.LocalData()->GameWasRated().Get()) return;
  _services.PanelsManager()->PanelLoaded.SubscribeOnceAsWeak({this, &RateUsManager::OnPanelChange});
}

void RateUsManager::Disable() {
  _services.PanelsManager()->PanelLoaded.Unsubscribe({this, &RateUsManager::OnPanelChange});
}

void RateUsManager::OnPanelChange(const IPanelsManager::PanelLoadedEventArgs& args) {
  _victory.Follow(*args.LoadedPanel);
  if (args.LoadedPanel->Type() != PanelType::MainScreen) return;
  if (ShouldShowRateUsPopup()) ShowRateUsPopup();
  // Starts afresh even if no popup was shown, so each victory is considered once.
  _victory = {};
}

bool RateUsManager::ShouldShowRateUsPopup() const {
  const auto level = _victory.Level();
  // With a popup stage of 10, a win in level 9 doesn't ask, one in level 10 can.
  return level && *level >= _services.DataRoot()->GameSettings().RateUsPopupStage() &&
         !_services.LocalData()->GameWasRated().Get() &&
         _services.ProjectedServerTime()->GetTimeSeconds() >=
             _services.LocalData()->NextRateUsPopup().Get();
}

void RateUsManager::ShowRateUsPopup() const {
  _services.PanelsManager()->Open(PanelType::RateUsPopup);
}

}  // namespace Brannick
