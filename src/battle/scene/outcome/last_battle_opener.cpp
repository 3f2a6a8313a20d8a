#include "app/contract/panel_type.h"
#include "app/contract/screen_place.h"
#include "app/contract/service_locator.h"
#include "app/contract/tutorial_state.h"
#include "battle/setup/records/outcome_config.h"
#include "battle/setup/start/battle_data_factory.h"
#include "data/root/data_root.h"
#include "data/root/projected_server_time.h"
#include "model/events/events.h"
#include "platform/fields/class_info.h"
#include "ui/cards/home/home_popups.h"

namespace Brannick::BattleScene {
namespace {

// Tells what has become of a battle in the middle of which, or before whose victory was counted,
// the last run of the game ended.
class LastBattleOpener : public Ui::HomePopupOpener {
 public:
  LastBattleOpener() : HomePopupOpener(Ui::HomePopupPriority::LastBattle) {}

  void OnHomeTabOpened(const State& isOpened) override {
    const bool hasNews = Services().BattleDataFactory() && Reports().News();
    if (isOpened.Data() && hasNews && !IsTutorialActive(Services())) RequestPopupOpening();
  }

  bool OpenPopup() override {
    if (!Reports().News()) return false;
    if (!Reports().News()->IsWon) {
      Toast("T_BATTLE_CUT_SHORT");
      Reports().OnTold();
      return false;
    }
    Setup::BattleOutcomePanelConfig victory;
    victory.RewardedItems = Reports().News()->Rewards(*Services().DataRoot());
    if (!OpenNow({PanelType::BattleVictory, std::move(victory)})) return false;
    if (IsEventOver(Reports().News()->EventId)) Toast("T_EVENT_ENDED");
    Reports().OnTold();
    return true;
  }

 private:
  // Before the server heard of the victory, which then counted for nothing.
  static bool IsEventOver(uint64_t eventId) {
    if (eventId == 0) return false;
    const auto event = Services().DataRoot()->EventsCache().GetEvent(eventId);
    return !event || !event->HaveReference() || !event->IsActive(Services().ProjectedServerTime());
  }
  static Setup::BattleReports& Reports() { return Services().BattleDataFactory()->Reports(); }
};

const Platform::Registered<LastBattleOpener> registered;
const PlacedOn<LastBattleOpener> placed("HomePopups");

}  // namespace
}  // namespace Brannick::BattleScene
