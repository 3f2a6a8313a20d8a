#include "app/contract/main_screen.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/tables/player/rewards.h"
#include "data/tables/static/game_settings.h"
#include "model/events/events.h"
#include "model/events/spins.h"
#include "model/items/items_inventory.h"
#include "model/texts/localization.h"
#include "model/texts/string_formatter.h"
#include "net/requests/event_requests.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/label.h"
#include "screens/events/event_panel.h"
#include "screens/events/spin_behaviour.h"
#include "services/log/glog.h"
#include "ui/cards/offers/offer_animations.h"
#include "ui/cards/offers/offer_sections.h"
#include "ui/toolkit/heroes/hero_cards.h"
#include "ui/toolkit/screen/follow_tables.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

constexpr double JACKPOT_UPDATE_REQUEST_DELAY = 4;

// A player who has won the jackpot.
class JackpotLogRow : public SceneObject {
 public:
  void Setup(const Tables::JackPotLog& log) const {
    const auto& services = Services();
    std::string time = services.StringFormatter()->TimeTillNow(static_cast<double>(log.TimeTs()));
    if (time == services.Localization()->Translate("T_NOW")) {
      time = services.Localization()->Translate("T_JUST");
    }
    _player->SetText(std::string(log.Player().value_or("")));
    _time->SetText(std::move(time));
    _amount->SetText(Model::StringFormatter::FormatLongNumber(log.Amount()));
    _avatar->Setup(log.AvatarFile());
  }
  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields(FIELDS(_avatar, _player, _time, _amount));
  }

 protected:
  // Shows markup in the player's name as plain text, because players choose their own names.
  void CustomAwake() override {
    SceneObject::CustomAwake();
    _player->SetRichText(false);
  }

 private:
  Platform::Handle<PlayerAvatarBehaviour> _avatar;
  Platform::Handle<Platform::Label> _player;
  Platform::Handle<Platform::Label> _time;
  Platform::Handle<Platform::Label> _amount;
};

// The screen of an event with a prize wheel. A spin costs gems, and adds to a jackpot that all
// players share.
class SpinEventPanel : public PanelOn<EventPanel, EventConfig> {
 public:
  SpinEventPanel() : PanelOn(Brannick::PanelType::SpinEventPanel) {}

  void StartSpin() {
    if (!_spin || _spinBehaviour->IsAnimating() || !CheckIsActive()) return;
    const uint32_t gems = TotalCurrency();
    const uint32_t cost = _spin->Data().SpinCost();
    GLog::Info(Base::Format("TotalCurrency: {0}, SpinCost: {1}", gems, cost), this);
    if (gems < cost) return Toast("T_EVENT_SPIN_NOT_ENOUGH_GEMS");
    _polling.Stop();
    // Deducts the price at once. Other changes of the player's gems, such as the reward, are only
    // shown after the wheel has stopped.
    UpdateCurrencyOnDataUpdate = false;
    UpdateCurrency(gems - cost, true, false);
    UpdateJackpotLabel(
        static_cast<uint32_t>(_spin->Data().JackPotPercentage() * static_cast<float>(cost) / 100 +
                              static_cast<float>(_jackpotValue)));
    _spinBehaviour->StartSpin({this, [this] { OnSpinEnded(); }});
  }
  void OnClickAddCurrency() { Open(NavigateToGemsShopSectionConfig{}); }

  void Describe(Platform::Fields& fields) override {
    PanelOn::Describe(fields);
    fields(FIELDS(_spinBehaviour, _buttonAlpha, _offersSection, _hasOffers, _jackpotLabel,
                  _jackpotLogs));
    fields.Press("StartSpin", &SpinEventPanel::StartSpin);
    fields.Press("OnClickAddCurrency", &SpinEventPanel::OnClickAddCurrency);
  }

 protected:
  void CustomAwake() override {
    PanelOn::CustomAwake();
    FollowTables<Tables::SpinResult>(*this, &SpinEventPanel::FollowJackpot);
  }
  void Setup(EventConfig& config) override {
    SetPlayerEvent(config.PlayerEvent);
    const auto event = DataAs<Model::SpinEventData>();
    _spin = event ? event->Spin() : nullptr;
    UpdateCurrencyOnDataUpdate = true;
    ShowEvent(config.PlayerEvent);
    _spinBehaviour->Setup(_spin);
    _offersSection->Setup(PlayerEvent(), true);
    _hasOffers->SetState(_offersSection->HasOffers());
    ShowJackpot();
    UpdateJackpot(true);
  }
  bool IsBusy() const override { return _spinBehaviour->IsAnimating(); }
  uint32_t TotalCurrency() override {
    Data::DataRoot& data = *Services().DataRoot();
    return data.CurrentPlayerItemsInventory().GetTotalItemsAmount(data.GameSettings().ItemGemsId());
  }
  void UpdateButton(uint32_t currency) override {
    _buttonAlpha->SetState(_spin && currency >= _spin->Data().SpinCost());
  }

 private:
  void FollowJackpot() {
    if (_spinBehaviour->IsAnimating()) return;
    ShowJackpot();
    _spinBehaviour->UpdateJackpotWon();
  }
  void ShowJackpot() {
    const auto result =
        Services().DataRoot()->SpinsResultCache().GetSpinResult(_spin ? _spin->Data().Id() : 0);
    UpdateJackpotLabel(result->Jackpot());
    UpdateJackpotLog(result->Logs());
  }
  void UpdateJackpotLog(const Tables::Vector<Tables::JackPotLog>& logs) const {
    for (size_t i = 0; i < _jackpotLogs.size(); ++i) {
      _jackpotLogs[i]->Object().SetActive(i < logs.size());
      if (i < logs.size()) _jackpotLogs[i]->Setup(*logs[i]);
    }
  }
  void UpdateJackpotLabel(uint32_t jackpot) {
    _jackpotValue = jackpot;
    _jackpotCounter.Update(
        jackpot, 1, {.OnUpdate = [this](int64_t shown) {
          _jackpotLabel->SetText(Model::StringFormatter::FormatLongNumber(shown));
        }});
  }

  // Keeps asking the server for the jackpot while the screen is open. If `isBlocking` is true, the
  // player has to wait for the first answer.
  void UpdateJackpot(bool isBlocking) {
    _polling.Stop();
    if (_spin) _polling = StartRoutine(Poll(isBlocking));
  }
  Platform::Routine Poll(bool isBlocking) {
    while (true) {
      _waitingForResponse = true;
      Send<Net::SpinJackpotStateRequest>(_spin->Data().Id(), isBlocking).Finally([this] {
        _waitingForResponse = false;
      });
      isBlocking = false;
      co_await Platform::WaitUntil([this] { return !_waitingForResponse; });
      co_await Platform::WaitRealSeconds(JACKPOT_UPDATE_REQUEST_DELAY);
    }
  }

  // If the player has left the screen, Setup updates everything the next time it opens.
  void OnSpinEnded() {
    if (!Object().IsActiveInHierarchy()) return;
    UpdateCurrencyOnDataUpdate = true;
    UpdateCurrency(true, true);
    ShowJackpot();
    UpdateJackpot(false);
  }

  Platform::Handle<SpinEventBehaviour> _spinBehaviour;
  Platform::Handle<MultiSwitch> _buttonAlpha;
  Platform::Handle<EventOffersSectionBehaviour> _offersSection;
  Platform::Handle<MultiSwitch> _hasOffers;
  Platform::Handle<Platform::Label> _jackpotLabel;
  std::vector<Platform::Handle<JackpotLogRow>> _jackpotLogs;

  // Set at run time, not by layouts.
  std::shared_ptr<Model::Spin> _spin;
  uint32_t _jackpotValue = 0;
  CounterAnimation _jackpotCounter;
  bool _waitingForResponse = false;
  Platform::RoutineHandle _polling;
};

const Platform::Registered<JackpotLogRow, SpinEventPanel> registered;

}  // namespace
}  // namespace Brannick::Ui
