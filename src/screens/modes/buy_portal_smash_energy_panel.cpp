#include <algorithm>

#include "app/contract/panel_behaviour.h"
#include "app/contract/panel_type.h"
#include "app/contract/service_locator.h"
#include "app/contract/sounds.h"
#include "data/root/data_root.h"
#include "data/tables/player/inventory.h"
#include "data/tables/player/player.h"
#include "model/player/current_player.h"
#include "net/requests/battle_requests.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "ui/toolkit/currencies/price.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/popups/alert_manager.h"
#include "ui/toolkit/screen/follow_tables.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

// Sells tickets for the portal, up to a daily limit. Each ticket costs more than the one before.
class BuyPortalSmashEnergyPanel : public PanelBehaviour {
 public:
  BuyPortalSmashEnergyPanel()
      : PanelBehaviour(Brannick::PanelType::BuyPortalSmashEnergyPopup, {.IsFullScreen = false}) {}

  void IncreasePurchaseClick() { SetPurchaseSize(_purchaseSize + 1); }
  void DecreasePurchaseClick() { SetPurchaseSize(_purchaseSize - 1); }
  void SetMaxPurchaseSize() { SetPurchaseSize(PurchaseSizeCap()); }
  void SetMinPurchaseSize() { SetPurchaseSize(1); }
  void ConfirmPurchase() {
    if (PurchaseSizeCap() == 0) return _purchaseCapReachedAlert->ShowAlert();
    if (!CanAffordPurchase()) return _notEnoughGemsAlert->ShowAlert();
    _isPaying = true;
    Send<Net::ExpeditionSkipTicketsBuyRequest>(_purchaseSize)
        .Then([this] {
          PlaySound(Sounds::Purchase);
          Close();
        })
        .Else([this] {
          _isPaying = false;
          RefreshDisplay();
        });
  }

  void Describe(Platform::Fields& fields) override {
    PanelBehaviour::Describe(fields);
    fields(FIELDS(_energyToBuyAmountLabel, _buyButtonTextSetter, _canAffordPurchaseSwitch,
                  _maxPurchaseSizeSelected, _minPurchaseSizeSelected, _notEnoughGemsAlert,
                  _purchaseCapReachedAlert));
    fields.Press("IncreasePurchaseClick", &BuyPortalSmashEnergyPanel::IncreasePurchaseClick);
    fields.Press("DecreasePurchaseClick", &BuyPortalSmashEnergyPanel::DecreasePurchaseClick);
    fields.Press("SetMaxPurchaseSize", &BuyPortalSmashEnergyPanel::SetMaxPurchaseSize);
    fields.Press("SetMinPurchaseSize", &BuyPortalSmashEnergyPanel::SetMinPurchaseSize);
    fields.Press("ConfirmPurchase", &BuyPortalSmashEnergyPanel::ConfirmPurchase);
  }

 protected:
  // Follows the player's data, because a new day resets the price and the limit.
  void CustomAwake() override {
    PanelBehaviour::CustomAwake();
    FollowTables<Tables::Player, Tables::PlayerItemRef>(*this,
                                                        &BuyPortalSmashEnergyPanel::RefreshDisplay);
  }
  void Setup() override {
    _isPaying = false;
    SetPurchaseSize(1);
  }

 private:
  static uint32_t PurchaseSizeCap() {
    return Services().DataRoot()->CurrentPlayer().GetPortalSkipTicketsRemainingPurchaseCap();
  }
  Price GetPurchasePrice() const {
    return {Services().DataRoot()->CurrentPlayer().GetPortalSmashPrice(_purchaseSize),
            Model::CurrencyType::Gems};
  }
  bool CanAffordPurchase() const { return CanPay(GetPurchasePrice()); }

  void SetPurchaseSize(uint32_t size) {
    _purchaseSize = size;
    RefreshDisplay();
    if (PurchaseSizeCap() == 0) _purchaseCapReachedAlert->ShowAlert();
  }
  // The amount is at least 1, even if the daily limit is reached.
  void RefreshDisplay() {
    if (_isPaying) return;  // the next price must not appear yet
    const uint32_t cap = PurchaseSizeCap();
    _purchaseSize = std::clamp(_purchaseSize, 1U, std::max(cap, 1U));
    _energyToBuyAmountLabel->SetText({_purchaseSize});
    _buyButtonTextSetter->SetText({GetPurchasePrice().Amount});
    _canAffordPurchaseSwitch->SetState(cap != 0 && CanAffordPurchase());
    _maxPurchaseSizeSelected->SetState(cap == 0 || _purchaseSize == cap);
    _minPurchaseSizeSelected->SetState(cap == 0 || _purchaseSize == 1);
  }

  Platform::Handle<TextSetter> _energyToBuyAmountLabel;
  Platform::Handle<TextSetter> _buyButtonTextSetter;
  Platform::Handle<MultiSwitch> _canAffordPurchaseSwitch;
  Platform::Handle<MultiSwitch> _maxPurchaseSizeSelected;
  Platform::Handle<MultiSwitch> _minPurchaseSizeSelected;
  Platform::Handle<ShowLocalizedAlertBehaviour> _notEnoughGemsAlert;
  Platform::Handle<ShowLocalizedAlertBehaviour> _purchaseCapReachedAlert;

  // Set at run time, not by layouts.
  uint32_t _purchaseSize = 1;
  bool _isPaying = false;
};

const Platform::Registered<BuyPortalSmashEnergyPanel> registered;

}  // namespace
}  // namespace Brannick::Ui
