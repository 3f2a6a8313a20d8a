#include <utility>

#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/root/projected_server_time.h"
#include "model/actions/player_actions.h"
#include "model/events/events.h"
#include "model/events/events_progress.h"
#include "model/events/milestones.h"
#include "model/events/summon_event.h"
#include "model/records/rewards_popup_config.h"
#include "model/summons/summons.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/label.h"
#include "screens/events/event_panel.h"
#include "screens/events/milestone_cards.h"
#include "ui/cards/offers/offer_animations.h"
#include "ui/cards/offers/offer_sections.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

// The screen of an event that counts summons of one kind. Once all rewards are claimed, the track
// starts again, but only a few times.
class SummonEventPanel : public PanelOn<EventPanel, EventConfig, SummonEventPanelConfig> {
 public:
  SummonEventPanel() : PanelOn(Brannick::PanelType::SummonEventPanel) {}

  void GoToSummon() {
    if (!_eventData || !CheckIsActive()) return;
    const auto summon = _eventData->GetSummon(Services());
    if (summon) Open(SummonPreviewScreenSetupConfig{summon});
  }

  void Describe(Platform::Fields& fields) override {
    PanelOn::Describe(fields);
    fields(FIELDS(_mainPrize, _grid, _offersSection, _completeTimes, _completeTimesSwitch,
                  _milestonesAnimationDelay));
    fields.Press("GoToSummon", &SummonEventPanel::GoToSummon);
  }

 protected:
  void CustomAwake() override {
    PanelOn::CustomAwake();
    Services().DataRoot()->QuestMilestones().DataUpdatedEvent.SubscribeOnceAsWeak(
        {this, &SummonEventPanel::OnQuestsMilestonesUpdated});
  }
  void Setup(EventConfig& config) override { Show(config.PlayerEvent, false); }
  void Setup(SummonEventPanelConfig& config) override {
    Show(config.PlayerEvent, std::exchange(config.AnimateMilestones, false));
  }
  void OnHeaderLoaded(EventHeader& header) override {
    AlignDescription(header, _offersSection && _offersSection->HasOffers());
  }

 private:
  void Show(const EventPointer& event, bool animate) {
    ShowEvent(event);
    _eventData = DataAs<Model::SummonEventData>();
    if (_offersSection) _offersSection->Setup(PlayerEvent(), true);
    SetupMilestones(animate);
    ClaimMilestones();
    ResetMilestones();
  }

  void OnQuestsMilestonesUpdated(const Ostrel::Core::EventArgs&) { SetupMilestones(false); }

  // The last milestone is the main prize.
  void SetupMilestones(bool animate) {
    _reveal.Stop();
    const int32_t times = _eventData ? _eventData->CompleteTimes() : 0;
    _completeTimes->SetText({_eventData ? _eventData->CompletedCount() : 0, times});
    _completeTimesSwitch->SetState(times > 0);
    std::vector<std::shared_ptr<EventMilestoneData>> cards;
    for (const auto& milestone :
         _eventData ? _eventData->MilestonesData->Milestones() : Milestones()) {
      cards.push_back(std::make_shared<SummonEventMilestoneData>(milestone, _eventData, animate));
    }
    _mainPrize->Object().SetActive(!cards.empty());
    if (cards.empty()) return;
    _mainPrize->Setup({}, cards.back());
    cards.pop_back();
    _grid->Setup(std::move(cards));
    if (animate) _reveal = StartRoutine(AnimateMilestones());
  }
  Platform::Routine AnimateMilestones() {
    co_await Platform::NextFrame();  // the list has created its cards by then
    // Cards that only scroll into view later appear without an animation.
    for (const auto& card : *_grid->OriginalItems())
      std::static_pointer_cast<SummonEventMilestoneData>(card)->Animate = false;
    _mainPrize->StartAnimation();
    const auto elements = _grid->Grid()->Elements();
    const std::vector<Platform::Handle<Platform::GameObject>> cards(elements.begin(),
                                                                    elements.end());
    for (const auto& card : cards) {
      co_await Platform::WaitSeconds(_milestonesAnimationDelay);
      if (card) card->Get<SummonEventMilestoneCollectionSlot>()->StartAnimation();
    }
  }

  void ClaimMilestones() {
    if (!_eventData || !CheckIsActive()) return;
    const auto progress = _eventData->Progress();
    _eventData->MilestonesData->ClaimAll(
        Services(), progress ? progress->CurrentScore() : 0,
        {this, [this](const FlatBuffersNetworkResponse& answer) {
           SetupMilestones(false);
           Model::ShowRewards(Services(), answer,
                              {.OnRewardsClaimed = {this, [this] { ResetMilestones(); }}});
         }});
  }
  void ResetMilestones() {
    if (!_eventData || !_eventData->CanBeReset() || _waitingForResponse ||
        !_eventData->IsActive(Services().ProjectedServerTime())) {
      return;
    }
    _waitingForResponse = true;
    _eventData->ResetMilestones(Services(),
                                {this, [this](const FlatBuffersNetworkResponse& answer) {
                                   _waitingForResponse = false;
                                   SetupMilestones(false);
                                   if (answer.IsRefusal() || _eventData->CanBeReset()) return;
                                   Open(SummonEventResetMilestonesPopupConfig{
                                       .Event = PlayerEvent(), .ShowEventPanel = false});
                                 }});
  }

  Platform::Handle<SummonEventMilestoneCollectionSlot> _mainPrize;
  Platform::Handle<EventMilestonesCollection<SummonEventMilestoneCollectionSlot>> _grid;
  Platform::Handle<EventOffersSectionBehaviour> _offersSection;
  Platform::Handle<TextSetter> _completeTimes;
  Platform::Handle<MultiSwitch> _completeTimesSwitch;
  float _milestonesAnimationDelay = 0.1F;

  // Set at run time, not by layouts.
  std::shared_ptr<Model::SummonEventData> _eventData;
  bool _waitingForResponse = false;
  Platform::RoutineHandle _reveal;
};

class SummonEventResetMilestonesPopup : public PanelOf<SummonEventResetMilestonesPopupConfig> {
 public:
  SummonEventResetMilestonesPopup() : PanelOf({.IsFullScreen = false}) {}

  void OnClickCheckOut() {
    const auto config = OpenedWith();
    Close();
    if (config.Event && config.ShowEventPanel) Open(SummonEventPanelConfig{config.Event});
  }

  void Describe(Platform::Fields& fields) override {
    PanelOf::Describe(fields);
    fields(FIELDS(_header, _label));
    fields.Press("OnClickCheckOut", &SummonEventResetMilestonesPopup::OnClickCheckOut);
  }

 protected:
  void Setup(SummonEventResetMilestonesPopupConfig& config) override {
    const auto event = Model::DataOf<Model::SummonEventData>(config.Event);
    if (_header && config.Event) {
      _header->LoadBundleAsync(config.Event, [](EventHeader& header) {
        header.MoveToMiddle();
        if (header.Description()) header.Description()->Object().SetActive(false);
      });
    }
    _label->SetText({event ? event->CompletedCount() : 0, event ? event->CompleteTimes() : 0});
  }

 private:
  Platform::Handle<EventHeaderBundleLoader> _header;
  Platform::Handle<TextSetter> _label;
};

const Platform::Registered<SummonEventPanel, SummonEventResetMilestonesPopup> registered;

}  // namespace
}  // namespace Brannick::Ui
