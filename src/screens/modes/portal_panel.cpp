#include <algorithm>

#include "app/contract/panel_behaviour.h"
#include "app/contract/panel_type.h"
#include "app/contract/screen_place.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/tables/player/level_progress.h"
#include "data/tables/player/player.h"
#include "data/tables/player/rankings.h"
#include "framework/services/analytics/analytics_container.h"
#include "framework/services/analytics/analytics_event.h"
#include "model/items/currencies.h"
#include "model/items/items_inventory.h"
#include "model/player/current_player.h"
#include "model/player/seen_badges.h"
#include "model/texts/language_manager.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "screens/modes/expedition_stages.h"
#include "ui/cards/expeditions/expedition_title.h"
#include "ui/toolkit/labels/generic_timer_behaviour.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/screen/follow_tables.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

// Returns the first active expedition if `isActive` is true, otherwise the first inactive one.
// Returns null if there is none.
const Model::ExpeditionCardSlot* FirstExpedition(bool isActive) {
  const auto& all = SceneObject::Services().DataRoot()->ExpeditionsCache().GetExpeditions();
  const auto found = std::ranges::find(all, isActive, &Model::ExpeditionCardSlot::IsActive);
  return found == all.end() ? nullptr : &*found;
}

// Calls `refresh` when the expeditions, the player's progress or the language change.
template <class Component>
void FollowExpeditions(Component& component, void (Component::*refresh)()) {
  Data::DataRoot& data = *SceneObject::Services().DataRoot();
  const auto onChange = [&component, refresh](const Ostrel::Core::EventArgs&) {
    (component.*refresh)();
  };
  data.Levels().DataUpdatedEvent.SubscribeOnceAsWeak({&component, onChange}, true);
  SceneObject::Services().LanguageManager()->LanguageChangedEvent.SubscribeOnceAsWeak(
      {&component, onChange});
  FollowTables<Tables::ActiveExpeditions, Tables::Player>(component, refresh);
}

// The screen with today's expedition and a preview of the next one.
class PortalPanel : public PanelBehaviour {
 public:
  PortalPanel() : PanelBehaviour(Brannick::PanelType::Portal) {}

  void OnBuyTicketsClicked() { Open(Brannick::PanelType::BuyPortalSmashEnergyPopup); }

  void Describe(Platform::Fields& fields) override {
    PanelBehaviour::Describe(fields);
    fields(FIELDS(_selectedExpedition, _futureExpedition, _tickets, _activeExpeditionSwitch,
                  _futureExpeditionSwitch));
    fields.Press("OnBuyTicketsClicked", &PortalPanel::OnBuyTicketsClicked);
  }

 protected:
  void CustomAwake() override {
    PanelBehaviour::CustomAwake();
    FollowExpeditions(*this, &PortalPanel::SetupExpeditions);
    Services().DataRoot()->CurrentPlayerItemsInventory().DataUpdatedEvent.SubscribeOnceAsWeak(
        {this, [this](const Ostrel::Core::EventArgs&) { ShowTickets(); }});
  }
  void Setup() override {
    SetupExpeditions();
    ShowTickets();
  }

 private:
  void SetupExpeditions() {
    const auto* const active = FirstExpedition(true);
    _activeExpeditionSwitch->SetState(active != nullptr);
    if (active) _selectedExpedition->Setup(*active);
    const auto* const future = FirstExpedition(false);
    _futureExpeditionSwitch->SetState(future != nullptr);
    if (future) _futureExpedition->Setup(*future);
  }
  void ShowTickets() const {
    const auto& tickets =
        Services().Currencies()->GetCurrency(Model::CurrencyType::ExpeditionSkipTicket);
    _tickets->SetText({tickets.CurrentAmount()});
  }

  Platform::Handle<SelectedExpedition> _selectedExpedition;
  Platform::Handle<ExpeditionTitle> _futureExpedition;
  Platform::Handle<TextSetter> _tickets;
  Platform::Handle<MultiSwitch> _activeExpeditionSwitch;
  Platform::Handle<MultiSwitch> _futureExpeditionSwitch;
};

// The card of today's expedition, which opens the portal. A tap marks all active expeditions as
// seen.
class PortalExpeditionCardBehaviour : public SceneObject {
 public:
  void OnClick() {
    if (const auto* const expedition = FirstExpedition(true)) {
      if (auto* const analytics = Services().Analytics()) {
        Ostrel::Analytics::AnalyticsEvent event("visited_panels");
        event.SetValue("expedition_" + std::string(Base::EnumText(expedition->Type)));
        analytics->SendEvent(event);
      }
      OnClicked.Invoke(Ostrel::Core::GenericEventArgs(expedition->Id));
    }
    for (const auto& each : Services().DataRoot()->ExpeditionsCache().GetExpeditions())
      if (each.IsActive) Services().SeenBadges()->SetPortalExpeditionAsSeen(each.Id);
    Open(PanelType::Portal);
  }

  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields(FIELDS(_title, _timer, _isActiveBroadcast));
    fields.Press("OnClick", &PortalExpeditionCardBehaviour::OnClick);
  }

  // The argument is the expedition's id.
  Ostrel::Core::BevitorWeakEvent<Ostrel::Core::GenericEventArgs<uint64_t>> OnClicked;

 protected:
  void CustomAwake() override {
    SceneObject::CustomAwake();
    FollowExpeditions(*this, &PortalExpeditionCardBehaviour::Refresh);
  }
  void CustomOnEnable() override {
    SceneObject::CustomOnEnable();
    Refresh();
  }

 private:
  void Refresh() {
    const auto* const expedition = FirstExpedition(true);
    _isActiveBroadcast->SetState(expedition != nullptr);
    if (!expedition) return;
    _title->Setup(*expedition);
    _timer->SetTimer(
        static_cast<double>(Services().DataRoot()->CurrentPlayer().Get().NextDailyJobsTs()));
  }

  Platform::Handle<ExpeditionTitle> _title;
  Platform::Handle<GenericTimerBehaviour> _timer;
  Platform::Handle<MultiSwitch> _isActiveBroadcast;
};

const Platform::Registered<PortalPanel, PortalExpeditionCardBehaviour> registered;
const PlacedOn<PortalExpeditionCardBehaviour> placed("ExplorePortal");

}  // namespace
}  // namespace Brannick::Ui
