// Opens the next story dialogue when the player is on the home tab.
#include "app/contract/screen_place.h"
#include "app/contract/service_locator.h"
#include "tutorials/tutorial_manager.h"
#include "ui/cards/home/home_popups.h"

namespace Brannick {
namespace {

// Asks for a popup when the home tab opens or a dialogue is queued. The request shows nothing
// itself; OpenPopup does that later.
class HomeScreenDialogOpener : public Ui::HomePopupOpener {
 public:
  HomeScreenDialogOpener() : HomePopupOpener(Ui::HomePopupPriority::Dialogue) {}

  void OnHomeTabOpened(const State& isOpened) override {
    const TutorialManager* const manager = Manager();
    if (isOpened.Data() && manager && IsDue(*manager)) RequestPopupOpening();
  }
  bool OpenPopup() override {
    TutorialManager* const manager = Manager();
    // Checked again, because a tutorial may have started or the queue been emptied since the
    // request.
    if (!manager || !IsDue(*manager)) return false;
    manager->Dialogues().ShowAwaitingDialog();
    return true;
  }

 protected:
  void CustomStart() override {
    HomePopupOpener::CustomStart();
    if (TutorialManager* const manager = Manager()) {
      // Covers a dialogue that is queued while the tab is already open.
      manager->Dialogues().DialogueEnqueuedEvent.SubscribeOnceAsWeak(
          {this, [this](const auto&) { RequestPopupOpening(); }});
    }
  }

 private:
  static TutorialManager* Manager() {
    // Gives null if there is no manager or it has another type, so callers check it.
    return dynamic_cast<TutorialManager*>(Services().TutorialManager());
  }
  static bool IsDue(const TutorialManager& manager) {
    // An active tutorial goes first; the dialogue stays queued meanwhile.
    return !manager.IsAnyTutorialActive() && manager.Dialogues().IsAnyDialogInQueue();
  }
};

const Platform::Registered<HomeScreenDialogOpener> registered;
const PlacedOn<HomeScreenDialogOpener> placed("HomePopups");

}  // namespace
}  // namespace Brannick
