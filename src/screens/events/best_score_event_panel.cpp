#include "screens/events/best_score_event_panel.h"

#include <algorithm>

#include "app/contract/service_locator.h"
#include "battle/setup/start/battle_data_factory.h"
#include "data/root/data_root.h"
#include "data/root/projected_server_time.h"
#include "data/tables/player/social_and_shop.h"
#include "model/events/events.h"
#include "model/events/events_progress.h"
#include "model/events/fight_events.h"
#include "model/levels/levels.h"
#include "model/player/seen_badges.h"
#include "model/texts/string_formatter.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/label.h"
#include "screens/events/battle_event_ranking.h"
#include "screens/events/best_score_containers.h"
#include "services/log/glog.h"
#include "ui/cards/events/event_images.h"
#include "ui/cards/offers/offer_animations.h"
#include "ui/cards/offers/offer_sections.h"
#include "ui/toolkit/labels/generic_timer_behaviour.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/screen/follow_tables.h"
#include "ui/toolkit/switches/multi_switch.h"
#include "ui/toolkit/tabs/tabs_view.h"

namespace Brannick::Ui {
namespace {

class BestScoreEventRulesPopup : public PanelBehaviour {
 public:
  BestScoreEventRulesPopup()
      : PanelBehaviour(Brannick::PanelType::BestScoreEventRulesPopup, {.IsFullScreen = false}) {}
};

const Platform::Registered<BestScoreEventPanel, BestScoreEventRulesPopup> registered;

}  // namespace

void BestScoreEventPanel::CustomAwake() {
  PanelOn::CustomAwake();
  Services().DataRoot()->EventsProgressCache().DataUpdatedEvent.SubscribeOnceAsWeak(
      {this, &BestScoreEventPanel::OnEventsProgressUpdated});
  FollowTables<Tables::PlayerOfferRef>(*this, &BestScoreEventPanel::UpdatePlus);
}

void BestScoreEventPanel::Setup(EventConfig& config) {
  SetPlayerEvent(config.PlayerEvent);
  _eventData = DataAs<Model::BestScoreEventData>();
  if (!_eventData) return;
  PlayEvent();
  LoadLayouts();
  _header->Setup(PlayerEvent());
  _name->SetText({EventName(*_eventData)});
  for (const auto& container : _containers)
    container->Setup(PlayerEvent());
  UpdateRanking();
  UpdateEnergy();
  UpdateOffers();
  _tabs->SwitchToTab(0, true);
  ShowEventRulesPopup();
}

BestScoreEventPanel::LevelState BestScoreEventPanel::GetLevelState(
    const Model::Level& level) const {
  const uint16_t reached = _eventData ? _eventData->MaxLevelNo() : 0;
  return level.LevelNo() < reached    ? LevelState::Done
         : level.LevelNo() == reached ? LevelState::Current
                                      : LevelState::Later;
}

void BestScoreEventPanel::Fight(const Model::Level& level) {
  if (_waitingForBattleLoad || GetLevelState(level) == LevelState::Later || !CheckIsActive()) {
    return;
  }
  GLog::Info(
      Base::Format("TotalCurrency: {0}, EnergyCost: {1}", TotalCurrency(), level.EnergyCost()),
      this);
  if (!_eventData->HasEnoughCurrency(Services(), level)) {
    return Toast("T_BEST_SCORE_EVENT_NOT_ENOUGH_ENERGY");
  }
  _waitingForBattleLoad = true;
  Services().BattleDataFactory()->GoToBattlePanel(
      _eventData->LevelType(), level.LevelNo(),
      {this, [this](PanelBehaviour*) { _waitingForBattleLoad = false; }});
}

void BestScoreEventPanel::OnApplicationFocus(bool hasFocus) {
  if (hasFocus && _eventData) UpdateRanking();
}

void BestScoreEventPanel::UpdateRanking() {
  if (std::exchange(_waitingForResponse, true)) return;
  FindRanking(PlayerEvent(),
              {this,
               [this](const std::shared_ptr<Model::Ranking>& ranking) {
                 _waitingForResponse = false;
                 RankingUpdatedEvent.Invoke(RankingUpdatedArgs(ranking));
               }},
              true);
}

uint32_t BestScoreEventPanel::TotalCurrency() {
  return _eventData ? _eventData->GetTotalCurrency(Services()) : 0;
}

void BestScoreEventPanel::UpdateLabel(uint32_t currency, bool) {
  if (!CurrencyLabel()) return;
  const std::string amount = Services().StringFormatter()->FormatCurrencyAmount(currency);
  CurrencyLabel()->SetText(_eventData ? Base::Format("{0}/{1}", amount, _eventData->EnergyAtStart())
                                      : "");
}

void BestScoreEventPanel::UpdateEnergy() {
  const int64_t next =
      _eventData
          ? _eventData->EnergyIncreaseData->NextEnergyGainTs(Services().ProjectedServerTime())
          : 0;
  const bool isGrowing = next > 0 && TotalCurrency() < _eventData->EnergyAtStart();
  _currencyTimer->Object().SetActive(isGrowing);
  if (isGrowing) {
    _currencyTimer->SetTimer(static_cast<double>(next), {this, &BestScoreEventPanel::UpdateEnergy});
  }
  UpdateCurrency(false, false);
}

void BestScoreEventPanel::UpdateOffers() {
  _offersSection->Setup(PlayerEvent(), true);
  UpdatePlus();
}

void BestScoreEventPanel::UpdatePlus() {
  _plusButton->SetState(Offers().size() >= 2);
}

Model::PlayerOffersCache::List BestScoreEventPanel::Offers() const {
  return PlayerEvent() ? Services().DataRoot()->PlayerOffersCache().GetOffers(
                             *PlayerEvent(), Services().ProjectedServerTime())
                       : Model::PlayerOffersCache::List();
}

// Opens the event's second offer, which sells energy. The first offer is always visible on the
// screen.
void BestScoreEventPanel::OnClickAddCurrency() {
  const auto offers = Offers();
  if (offers.size() < 2) return UpdatePlus();  // the second offer is gone
  const auto& offer = offers[1];
  if (offer->IsChainOffer()) {
    Open(OffersChainPopupConfig{.ChainId = offer->Template()->Data().ChainId()});
  } else {
    Open(OfferInstancePopupConfig{offer});
  }
}

// Skips the rules if the event has already ended, which happens when a battle has outlasted it.
void BestScoreEventPanel::ShowEventRulesPopup() const {
  if (!PlayerEvent()->IsActive(Services().ProjectedServerTime())) return;
  Model::SeenBadges& seen = *Services().SeenBadges();
  if (std::ranges::count(seen.SeenEventRules(), PlayerEvent()->Id()) != 0) return;
  seen.SetBattleEventRuleAsSeen(PlayerEvent()->Id());
  Open(Brannick::PanelType::BestScoreEventRulesPopup);
}

void BestScoreEventPanel::Describe(Platform::Fields& fields) {
  PanelOn::Describe(fields);
  fields(FIELDS(_header, _name, _tabs, _containers, _currencyTimer, _offersSection, _plusButton));
  fields.Press("OnClickAddCurrency", &BestScoreEventPanel::OnClickAddCurrency);
}

}  // namespace Brannick::Ui
