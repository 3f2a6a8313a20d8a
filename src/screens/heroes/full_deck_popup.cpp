#include "app/contract/main_screen.h"
#include "app/contract/panel_behaviour.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "model/heroes/heroes_inventory.h"
#include "model/player/current_player_services.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/handle.h"
#include "ui/cards/screens.h"
#include "ui/cards/upwards.h"
#include "ui/toolkit/labels/text_setter.h"

namespace Brannick::Ui {
namespace {

// Opens if the player has no free slot for a hero that a battle may give. It offers four ways to
// continue.
class FullDeckPopup : public PanelOf<FullDeckPopupSetupConfig> {
 public:
  FullDeckPopup() : PanelOf({.IsFullScreen = false}) {}
  void OnUpgradeButtonClick();
  void OnAscendButtonClick();
  void OnIncreaseButtonClick();
  void OnFightAnywayButtonClick();
  void Describe(Platform::Fields& fields) override;

 protected:
  void Setup(FullDeckPopupSetupConfig& config) override;

 private:
  void LeaveFor(PanelOpening opening);

  Platform::Handle<TextSetter> _capacity;
};

const Platform::Registered<FullDeckPopup> registered;

}  // namespace

void FullDeckPopup::Setup(FullDeckPopupSetupConfig&) {
  const auto& player = *Services().CurrentPlayer();
  _capacity->SetText(
      {Services().DataRoot()->HeroesInventory().Data().size(), player.WholeHeroesCapacity()});
}

// Closes the popup and opens another screen. If `BeforeRedirectionAction` delays this, the popup
// may already be gone by then.
void FullDeckPopup::LeaveFor(PanelOpening opening) {
  const auto leave = [self = Platform::Handle(this), opening = std::move(opening)] {
    if (self) self->Close();
    Services().PanelsManager()->Open(opening);
  };
  const auto before = OpenedWith().BeforeRedirectionAction;
  before ? before(leave) : leave();
}

void FullDeckPopup::OnUpgradeButtonClick() {
  const auto upgrade = OpenedWith().OnUpgradeAction;
  Close();
  upgrade ? upgrade() : OpenHeroesInUpgradeMode();
}

void FullDeckPopup::OnAscendButtonClick() {
  LeaveFor(AscendScreenPanelSetupConfig{});
}

void FullDeckPopup::OnIncreaseButtonClick() {
  LeaveFor(MainScreenTabToOpenSetupConfig{MainScreenType::Heroes});
}

void FullDeckPopup::OnFightAnywayButtonClick() {
  const auto fight = OpenedWith().OnFightAnywayAction;
  Close();
  if (fight) fight();
}

void FullDeckPopup::Describe(Platform::Fields& fields) {
  PanelBehaviour::Describe(fields);
  fields(FIELDS(_capacity));
  fields.Press("OnUpgradeButtonClick", &FullDeckPopup::OnUpgradeButtonClick);
  fields.Press("OnAscendButtonClick", &FullDeckPopup::OnAscendButtonClick);
  fields.Press("OnIncreaseButtonClick", &FullDeckPopup::OnIncreaseButtonClick);
  fields.Press("OnFightAnywayButtonClick", &FullDeckPopup::OnFightAnywayButtonClick);
}

}  // namespace Brannick::Ui
