#include "app/screens/top_menu.h"

#include "app/contract/main_screen.h"
#include "app/contract/opening_configs.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/root/player_profile.h"
#include "data/tables/player/player.h"
#include "data/tables/static/game_settings.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/label.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::App {
namespace {

const Platform::Registered<TopMenu> registered;

}  // namespace

void TopMenu::CustomAwake() {
  SceneObject::CustomAwake();
  const auto* const services = ServiceLocator();
  if (!services) return;
  services->DataRoot()->DataUpdatedEvent.SubscribeOnceAsWeak({this, &TopMenu::OnDataUpdated});
  if (_offersSwitch) {
    _offersSwitch->SetState(services->DataRoot()->GameSettings().ShowOffersOnExploreScreen() > 0);
  }
}

void TopMenu::CustomStart() {
  SceneObject::CustomStart();
  if (ServiceLocator()) ShowName();
}

void TopMenu::OnDataUpdated(const Data::DataUpdatedEventArgs& args) {
  if (args.WasTypeUpdated<Tables::Player>()) ShowName();
}

void TopMenu::ShowName() const {
  _nameLabel->SetText(ServiceLocator()->PlayerProfile()->DisplayName());
}

void TopMenu::OnNameEditButtonPressed() {
  const auto config = std::make_shared<HeroProfileCreationConfig>();
  config->CanBeCanceled = true;
  ShowPanel(PanelType::HeroCreation, config);
}

void TopMenu::OnClickAddGems() {
  ShowPanel(PanelType::MainScreen, std::make_shared<NavigateToGemsShopSectionConfig>());
}

void TopMenu::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_nameLabel));
  fields.Optional(FIELDS(_offersSwitch));
  fields.Press("OnNameEditButtonPressed", &TopMenu::OnNameEditButtonPressed);
  fields.Press("OnClickAddGems", &TopMenu::OnClickAddGems);
}

}  // namespace Brannick::App
