#include "ui/toolkit/currencies/price.h"

#include "app/contract/panels_manager.h"
#include "app/contract/scene_object.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/tables/static/game_settings.h"
#include "model/items/currencies.h"
#include "ui/toolkit/popups/alert_manager.h"

namespace Brannick::Ui {

bool CanPay(const Price& price) {
  return SceneObject::Services().Currencies()->HasEnoughCurrency(price.Amount, price.Currency);
}

bool CanPay(const Price& price, std::string_view whyNot) {
  const bool canPay = CanPay(price);
  if (!canPay) SceneObject::Services().PanelsManager()->Toast(whyNot);
  return canPay;
}

bool CanPay(const Price& price, const ShowLocalizedAlertBehaviour& whyNot) {
  const bool canPay = CanPay(price);
  if (!canPay) whyNot.ShowAlert();
  return canPay;
}

Platform::ButtonLook LookOfPrice(const Price& price) {
  return CanPay(price) ? Platform::ButtonLook::Gold : Platform::ButtonLook::Grey;
}

Price ArenaPrice() {
  const auto& settings = SceneObject::Services().DataRoot()->GameSettings();
  return {settings.PvPBattleCost(), Model::CurrencyType::PvpEnergy};
}

}  // namespace Brannick::Ui
