/*
 * Shows a welcome popup for each new event while the player is on the home tab, and opens the
 * event's screen from the popup's button. The opener searches for the first unseen event whenever
 * the home tab's state or the data of events, progress or player changes, and then asks for a
 * popup. The popup loads a layout that belongs to the event, and its button waits for that layout.
 * An event is left out of the search if its id is in the seen popups or seen events of SeenBadges,
 * or in the local list that the opener fills itself.
 */
#include <algorithm>

#include "app/contract/main_screen.h"
#include "app/contract/screen_place.h"
#include "app/contract/service_locator.h"
#include "app/contract/tutorial_state.h"
#include "data/root/data_root.h"
#include "data/root/local_data_manager.h"
#include "data/root/projected_server_time.h"
#include "model/events/event_milestones.h"
#include "model/events/events.h"
#include "model/events/events_progress.h"
#include "model/events/fight_events.h"
#include "model/events/milestones.h"
#include "model/player/current_player.h"
#include "model/player/current_player_services.h"
#include "model/player/seen_badges.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "screens/events/event_layouts.h"
#include "ui/cards/home/home_popups.h"
#include "ui/cards/screens.h"
#include "ui/cards/tooltips/tooltip_openers.h"
#include "ui/toolkit/assets/safe_asset_loader.h"
#include "ui/toolkit/buttons/text_button.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

// The content of the welcome popup. Each event has its own layout for it.
class EventWelcomePopupContent : public SceneObject {
 public:
  void Setup(const EventPointer& event) const {
    const auto& data = event->Data();
    _reachStage->SetText({data->ReqMinCampaignLevel()});
    _eventLocked->SetState(!data->IsMeetMinRequirements());
    if (_header) _header->Setup(event);
    const auto milestones = event->GetComponent<Model::EventMilestonesBase>();
    // The list must be checked before back() is called, as an empty list has no last element. The
    // rewards of the last milestone stand for the whole event in the tooltip.
    if (!_rewardsTooltip || !milestones || milestones->Milestones().empty()) return;
    const auto& mainPrize = milestones->Milestones().back()->Rewards();
    if (!mainPrize.empty()) _rewardsTooltip->SetRewards(mainPrize);
  }
  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields(FIELDS(_reachStage, _eventLocked));
    // These two may be absent from an event's layout, so Setup tests them before use. The fields
    // above are used without a test.
    fields.Optional(FIELDS(_header, _rewardsTooltip));
  }

 private:
  Platform::Handle<EventHeader> _header;
  Platform::Handle<TextSetter> _reachStage;
  Platform::Handle<MultiSwitch> _eventLocked;
  Platform::Handle<RewardsTooltipOpener> _rewardsTooltip;
};

class EventWelcomePopupContentLoader : public BundleLoader<EventPointer, EventWelcomePopupContent> {
 protected:
  uint64_t GetFileId(const EventPointer& event) override {
    return event && event->Data() ? event->Data()->WelcomePopupId() : 0;
  }
  void SetupBundle(const EventPointer& event, EventWelcomePopupContent& content) override {
    content.Setup(event);
  }
};

class EventWelcomePopup : public PanelOf<EventWelcomePopupConfig> {
 public:
  EventWelcomePopup() : PanelOf({.IsFullScreen = false}) {}

  // Clicks before the content exists are ignored. The action starts a routine in the opener that
  // first waits for the end of the frame, so Close below runs before the event's screen opens.
  void OnClickButton() {
    if (!_contentLoader->ItemInstance()) return;
    const auto action = OpenedWith().ShowEventPanelAction;
    if (action) action();
    Close();
  }
  void Close() override {
    SaveWelcomePopupAsSeen();
    PanelOf::Close();
  }

  void Describe(Platform::Fields& fields) override {
    PanelOf::Describe(fields);
    fields(FIELDS(_contentLoader, _button, _go));
    fields.Call("OnClickButton", &EventWelcomePopup::OnClickButton, _go, "_onClick");
  }

 protected:
  void CustomAwake() override {
    PanelOf::CustomAwake();
    _contentLoader->BundleInitializedEvent.SubscribeOnceAsWeak(
        {this, [this](const auto&) { _button->SetState(true); }});
  }
  void Setup(EventWelcomePopupConfig& config) override {
    // This must come before the load starts. If the load reported back at once, a later reset
    // would leave the button at 0 with the content already shown.
    _button->SetState(false);
    if (!config.Event) return;
    // Both texts belong to the same button and the same click handler. With “OK”, the click also
    // runs the action, but OpenEventPanel checks the requirements again and opens nothing.
    if (config.Event->Data()->IsMeetMinRequirements()) {
      _go->SetText("T_EVENT_GO", "Let’s go");
    } else {
      _go->SetText("B_OK", "OK");
    }
    _contentLoader->LoadBundleAsync(config.Event);
  }

 private:
  // Does nothing if the player can't take part in the event yet. The popup may then open again
  // later.
  void SaveWelcomePopupAsSeen() const {
    const auto& event = OpenedWith().Event;
    if (event && event->Data() && event->Data()->IsMeetMinRequirements()) {
      Services().SeenBadges()->SetEventWelcomePopupAsSeen(event->Id());
    }
  }

  Platform::Handle<EventWelcomePopupContentLoader> _contentLoader;
  Platform::Handle<MultiSwitch> _button;  // 1 once the content is loaded
  Platform::Handle<TextButton> _go;
};

// Opens the welcome popup of each event once. Its button leads to the event.
class EventsWelcomePopupOpener : public HomePopupOpener {
 public:
  EventsWelcomePopupOpener() : HomePopupOpener(HomePopupPriority::EventWelcome) {}

  // This also runs when the tab is left. The search then clears the chosen event, so a popup that
  // was already requested doesn't open on another tab.
  void OnHomeTabOpened(const State& isOpened) override {
    _isOnHomeTab = isOpened.Data();
    HighlightEventWelcomePopup();
  }
  bool OpenPopup() override {
    if (!_playerEvent || IsTutorialActive(Services())) return false;
    // The id must be stored before PrepareNextEvent runs below, or that search would find the same
    // event again.
    Services().LocalData()->SeenWelcomePopups.push_back(_playerEvent->Id());
    const bool hasOpened = OpenNow(EventWelcomePopupConfig{
        .Event = _playerEvent, .ShowEventPanelAction = {this, [this, id = _playerEvent->Id()] {
                                                          StartRoutine(OpenEventPanel(id));
                                                        }}});
    // The returned event is dropped because only the early loading is wanted here. The next popup
    // is requested by a later call of HighlightEventWelcomePopup.
    PrepareNextEvent();
    return hasOpened;
  }

 protected:
  void CustomAwake() override {
    HomePopupOpener::CustomAwake();
    _nextContent = &Object().GetOrAdd<SafeAssetLoader>();
    Data::DataRoot& data = *Services().DataRoot();
    const auto onChange = [this](const auto&) { OnEventsUpdated(); };
    data.EventsCache().DataUpdatedEvent.SubscribeOnceAsWeak({this, onChange});
    data.EventsProgressCache().DataUpdatedEvent.SubscribeOnceAsWeak({this, onChange});
    data.CurrentPlayer().CurrentPlayerStateChangedEvent.SubscribeOnceAsWeak({this, onChange});
  }

 private:
  void OnEventsUpdated() { HighlightEventWelcomePopup(); }
  void HighlightEventWelcomePopup() {
    // Cleared first, so that the early return below leaves no event from an earlier search for
    // OpenPopup to show.
    _playerEvent = nullptr;
    if (!_isOnHomeTab || IsTutorialActive(Services())) return;
    _playerEvent = PrepareNextEvent();
    if (_playerEvent) RequestPopupOpening();
  }
  // Returns the first event that the player hasn't seen, and starts to load the content of its
  // popup.
  EventPointer PrepareNextEvent() {
    const Model::SeenBadges& seen = *Services().SeenBadges();
    const auto contains = [](const auto& ids, uint64_t id) {
      return std::ranges::find(ids, id) != ids.end();
    };
    for (const auto& event : Services().DataRoot()->EventsCache().GetAllEventsToShow(
             Services().ProjectedServerTime())) {
      const uint64_t id = event->Id();
      // One match in any of the lists is enough to skip an event. If event 7 is in SeenEvents and
      // event 9 is in none of them, 7 is passed over and the content of 9 is loaded.
      if (!event->Data()->HasWelcomePopup() || contains(seen.SeenEventWelcomePopups(), id) ||
          contains(seen.SeenEvents(), id) ||
          contains(Services().LocalData()->SeenWelcomePopups, id)) {
        continue;
      }
      _nextContent->Load(event->Data()->WelcomePopupId(), {});
      return event;
    }
    _nextContent->Clear();
    return nullptr;
  }
  // Opens the event's screen once the popup has begun to close.
  Platform::Routine OpenEventPanel(uint64_t eventId) {
    // The id is passed by value, so the routine keeps its own copy after the popup and its
    // callback are gone.
    co_await Platform::EndOfFrame();
    const auto event = Services().DataRoot()->EventsCache().GetEvent(eventId);
    // The popup may have been open for a long time, so the event is looked up and checked afresh.
    // It may have ended or left the cache since.
    if (!event || !event->Data()->IsMeetMinRequirements() ||
        !event->IsActive(Services().ProjectedServerTime()) ||
        event->Data()->PanelType() == PanelType::Unknown) {
      co_return;
    }
    if (std::dynamic_pointer_cast<Model::FightEventDataBase>(event->Data())) {
      Services().CurrentPlayer()->SetCurrentBattleEventId(eventId);
    }
    Open({event->Data()->PanelType(), EventConfig{event}});
  }

  // Set at run time, not by layouts.
  bool _isOnHomeTab = false;
  // Null unless the last search took place on the home tab, outside the tutorial, and found an
  // event.
  EventPointer _playerEvent;
  Platform::Handle<SafeAssetLoader> _nextContent;
};

const Platform::Registered<EventWelcomePopupContent, EventWelcomePopupContentLoader,
                           EventWelcomePopup, EventsWelcomePopupOpener>
    registered;
const PlacedOn<EventsWelcomePopupOpener> placed("HomePopups");

}  // namespace
}  // namespace Brannick::Ui
