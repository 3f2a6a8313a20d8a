#include "app/contract/main_screen.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "model/actions/player_actions.h"
#include "model/events/collect_heroes_event.h"
#include "model/events/events.h"
#include "model/events/milestones.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "screens/events/event_panel.h"
#include "screens/events/milestone_cards.h"
#include "ui/cards/offers/offer_animations.h"
#include "ui/cards/offers/offer_sections.h"

namespace Brannick::Ui {
namespace {

// The screen of an event that rewards the player for collecting certain heroes.
class CollectHeroesEventPanel : public PanelOn<EventPanel, EventConfig> {
 public:
  CollectHeroesEventPanel() : PanelOn(Brannick::PanelType::CollectHeroesEventPanel) {}

  void GetHeroes() {
    if (_eventData && CheckIsActive()) Open(Brannick::PanelType::CollectHeroesEventPopup);
  }

  void Describe(Platform::Fields& fields) override {
    PanelOn::Describe(fields);
    fields(FIELDS(_mainPrize, _grid, _offersSection));
    fields.Press("GetHeroes", &CollectHeroesEventPanel::GetHeroes);
  }

 protected:
  void CustomAwake() override {
    PanelOn::CustomAwake();
    Data::DataRoot& data = *Services().DataRoot();
    for (auto* const changes :
         {&data.QuestMilestones().DataUpdatedEvent, &data.EventsCache().DataUpdatedEvent}) {
      changes->SubscribeOnceAsWeak({this, &CollectHeroesEventPanel::OnQuestsMilestonesUpdated});
    }
  }
  void Setup(EventConfig& config) override {
    ShowEvent(config.PlayerEvent);
    _eventData = DataAs<Model::CollectHeroesEventData>();
    if (_offersSection) _offersSection->Setup(PlayerEvent(), true);
    SetupMilestones();
    ClaimMilestones();
  }
  void OnHeaderLoaded(EventHeader& header) override {
    AlignDescription(header, _offersSection && _offersSection->HasOffers());
  }

 private:
  void OnQuestsMilestonesUpdated(const Ostrel::Core::EventArgs&) { SetupMilestones(); }

  // The first milestone is the main prize.
  void SetupMilestones() {
    std::vector<std::shared_ptr<EventMilestoneData>> cards;
    for (const auto& milestone :
         _eventData ? _eventData->MilestonesData->Milestones() : Milestones()) {
      cards.push_back(std::make_shared<CollectHeroesEventMilestoneData>(milestone, _eventData));
    }
    _mainPrize->Object().SetActive(!cards.empty());
    if (cards.empty()) return;
    _mainPrize->Setup({}, cards.front());
    cards.erase(cards.begin());
    _grid->Setup(std::move(cards));
  }
  void ClaimMilestones() {
    if (!_eventData || !CheckIsActive()) return;
    _eventData->MilestonesData->ClaimAll(Services(),
                                         {this, [this](const FlatBuffersNetworkResponse& answer) {
                                            SetupMilestones();
                                            Model::ShowRewards(Services(), answer);
                                          }});
  }

  Platform::Handle<CollectHeroesEventMilestoneCollectionSlot> _mainPrize;
  Platform::Handle<EventMilestonesCollection<CollectHeroesEventMilestoneCollectionSlot>> _grid;
  Platform::Handle<EventOffersSectionBehaviour> _offersSection;

  // Set at run time, not by layouts.
  std::shared_ptr<Model::CollectHeroesEventData> _eventData;
};

// Lists the ways to get new heroes.
class CollectHeroesEventPopup : public PanelBehaviour {
 public:
  CollectHeroesEventPopup()
      : PanelBehaviour(Brannick::PanelType::CollectHeroesEventPopup, {.IsFullScreen = false}) {}

  void GoToSummon() { LeaveFor(MainScreenTabToOpenSetupConfig{MainScreenType::Summon}); }
  void GoToMergeShards() { LeaveFor(Brannick::PanelType::ItemsInventory); }
  void WinCampaign() { LeaveFor(MainScreenTabToOpenSetupConfig{MainScreenType::Home}); }
  void GoToAscend() { LeaveFor(Brannick::PanelType::Ascend); }

  void Describe(Platform::Fields& fields) override {
    PanelBehaviour::Describe(fields);
    fields.Press("GoToSummon", &CollectHeroesEventPopup::GoToSummon);
    fields.Press("GoToMergeShards", &CollectHeroesEventPopup::GoToMergeShards);
    fields.Press("WinCampaign", &CollectHeroesEventPopup::WinCampaign);
    fields.Press("GoToAscend", &CollectHeroesEventPopup::GoToAscend);
  }

 private:
  void LeaveFor(PanelOpening opening) {
    Close();
    Open(std::move(opening));
  }
};

const Platform::Registered<CollectHeroesEventPanel, CollectHeroesEventPopup> registered;

}  // namespace
}  // namespace Brannick::Ui
