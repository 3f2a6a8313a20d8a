#include "app/contract/service_locator.h"
#include "base/number_text.h"
#include "battle/setup/start/battle_data_factory.h"
#include "data/root/data_root.h"
#include "data/root/projected_server_time.h"
#include "model/events/events.h"
#include "model/events/events_progress.h"
#include "model/events/fight_events.h"
#include "model/levels/level.h"
#include "model/levels/levels.h"
#include "model/offers/offers.h"
#include "model/player/player_records.h"
#include "model/player/seen_badges.h"
#include "model/texts/string_formatter.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/label.h"
#include "screens/events/battle_event_ranking.h"
#include "screens/events/event_panel.h"
#include "services/log/glog.h"
#include "ui/cards/offers/offer_animations.h"
#include "ui/cards/offers/offer_sections.h"
#include "ui/toolkit/labels/generic_timer_behaviour.h"
#include "ui/toolkit/lists/rows.h"
#include "ui/toolkit/switches/multi_switch.h"
#include "ui/toolkit/tabs/tabs_view.h"

namespace Brannick::Ui {
namespace {

using LevelPointer = std::shared_ptr<Model::ILevel>;

enum class StageState : int32_t { Done, Current, Later };
constexpr auto EnumNames(StageState) {
  using enum StageState;
  return std::to_array<Base::EnumEntry>({{Done, "Done"}, {Current, "Current"}, {Later, "Later"}});
}

// A stage with the player's best score. All that he has reached can be fought again.
class BestScoreStagesGridCollectionSlot : public SceneObject {
 public:
  void Setup(const Model::ILevel& level, StageState state, std::function<void()> fight) {
    _fight = std::move(fight);
    _switch->SetState(state);
    _label->SetText(Base::ToText(level.GetLevelNoToDisplay()));
    _cost->SetText(Base::ToText(level.EnergyCost()));
    const auto record = level.GetPlayerLevel();
    _score->SetText(
        Model::StringFormatter::FormatLongNumber(record ? record->Data().BestScore() : 0));
  }
  void OnClickFight() { _fight(); }
  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields.SwitchOf<StageState>(FIELDS(_switch));
    fields(FIELDS(_label, _score, _cost));
    fields.Press("OnClickFight", &BestScoreStagesGridCollectionSlot::OnClickFight);
  }

 private:
  Platform::Handle<MultiSwitch> _switch;
  Platform::Handle<Platform::Label> _label;
  Platform::Handle<Platform::Label> _score;
  Platform::Handle<Platform::Label> _cost;

  // At run time.
  std::function<void()> _fight;
};
using BestScoreStagesGridCollection = ListOf<BestScoreStagesGridCollectionSlot>;

// A ladder of stages, each of which counts with its best try. The tries cost energy that comes back
// with time.
class BestScoreEventPanel : public PanelOn<EventPanel, EventConfig> {
 public:
  BestScoreEventPanel() : PanelOn(Brannick::PanelType::BestScoreEventPanel) {}

  // A second offer sells energy; the first one is in view anyway.
  void OnClickAddCurrency() {
    const auto offers = Offers();
    if (offers.size() < 2) return;
    const auto& offer = offers[1];
    if (offer->IsChainOffer()) {
      Open(OffersChainPopupConfig{.ChainId = offer->Template()->Data().ChainId()});
    } else {
      Open(OfferInstancePopupConfig{offer});
    }
  }
  void OnSystemBackButtonPressed() override {
    if (!_waitingForBattleLoad) PanelOn::OnSystemBackButtonPressed();
  }
  void OnApplicationFocus(bool hasFocus) override {
    if (hasFocus && _eventData) UpdateRanking();
  }

  void Describe(Platform::Fields& fields) override {
    PanelOn::Describe(fields);
    fields(FIELDS(_tabs, _stages, _ranking, _score, _position, _currencyTimer, _offersSection,
                  _plusButton));
    fields.SwitchOf(kPlaces, FIELDS(_positionSwitch));
    fields.Press("OnClickAddCurrency", &BestScoreEventPanel::OnClickAddCurrency);
  }

 protected:
  void CustomAwake() override {
    PanelOn::CustomAwake();
    Services().DataRoot()->EventsProgressCache().DataUpdatedEvent.SubscribeOnceAsWeak(
        {this, [this](const Ostrel::Core::EventArgs&) { UpdateEnergy(); }});
  }
  void OnInventoryUpdated() override { UpdateEnergy(); }

  void Setup(EventConfig& config) override {
    SetPlayerEvent(config.PlayerEvent);
    _eventData = DataAs<Model::BestScoreEventData>();
    if (!_eventData) return;
    PlayEvent();
    LoadLayouts();
    ShowStages();
    _ranking->ShowLoading();
    UpdateRanking();
    UpdateEnergy();
    _offersSection->Setup(PlayerEvent(), true);
    _plusButton->SetState(Offers().size() >= 2);
    _tabs->SwitchToTab(0, true);
    ShowEventRulesPopup();
  }

  uint32_t TotalCurrency() override {
    return _eventData ? _eventData->GetTotalCurrency(Services()) : 0;
  }
  void UpdateLabel(uint32_t currency, bool) override {
    SetCurrencyText(_eventData
                        ? Base::Format("{0}/{1}",
                                       Services().StringFormatter()->FormatCurrencyAmount(currency),
                                       _eventData->EnergyAtStart())
                        : "");
  }

 private:
  static constexpr int32_t kPlaces = 5;  // none, three with medals, and all others

  void ShowStages() {
    const auto progress = _eventData->Progress();
    _score->SetText(
        Model::StringFormatter::FormatLongNumber(progress ? progress->CurrentScore() : 0));
    std::vector<LevelPointer> stages;
    const auto levels = Services().DataRoot()->Levels().GetLevelsByType(_eventData->LevelType());
    for (const auto& level : levels ? levels->Data() : std::vector<LevelPointer>()) {
      // Events for new players have a hundred numbers each.
      if (!_eventData->IsNewbie() || level->LevelNo() / 100U == _eventData->NewbieFixedOrder()) {
        stages.push_back(level);
      }
    }
    const uint16_t reached = _eventData->MaxLevelNo();
    _stages->Show(
        stages, [this, reached](BestScoreStagesGridCollectionSlot& row, const LevelPointer& level) {
          const StageState state = level->LevelNo() < reached    ? StageState::Done
                                   : level->LevelNo() == reached ? StageState::Current
                                                                 : StageState::Later;
          row.Setup(*level, state, [this, level] { Fight(*level); });
        });
  }

  void UpdateRanking() {
    FindRanking(PlayerEvent(),
                {this,
                 [this](const std::shared_ptr<Model::Ranking>& ranking) {
                   _ranking->Show(ranking);
                   const int32_t place =
                       ranking ? std::max(ranking->CurrentPlayerPosition(), 0) : 0;
                   _position->SetText(place > 0 ? Base::ToText(place) : "");
                   _positionSwitch->SetState(std::min(place, kPlaces - 1));
                 }},
                true);
  }

  // Shown until the energy is full again.
  void UpdateEnergy() {
    const int64_t next =
        _eventData
            ? _eventData->EnergyIncreaseData->NextEnergyGainTs(Services().ProjectedServerTime())
            : 0;
    const bool isGrowing = next > 0 && TotalCurrency() < _eventData->EnergyAtStart();
    _currencyTimer->Object().SetActive(isGrowing);
    if (isGrowing) {
      _currencyTimer->SetTimer(static_cast<double>(next),
                               {this, &BestScoreEventPanel::UpdateEnergy});
    }
    UpdateCurrency(false, false);
  }

  Model::PlayerOffersCache::List Offers() const {
    return PlayerEvent() ? Services().DataRoot()->PlayerOffersCache().GetOffers(
                               *PlayerEvent(), Services().ProjectedServerTime())
                         : Model::PlayerOffersCache::List();
  }

  void ShowEventRulesPopup() {
    Model::SeenBadges& seen = *Services().SeenBadges();
    const auto rules = seen.SeenEventRules();
    if (std::ranges::find(rules, _eventData->Id()) != rules.end()) return;
    seen.SetBattleEventRuleAsSeen(_eventData->Id());
    Open(Brannick::PanelType::BestScoreEventRulesPopup);
  }

  void Fight(const Model::ILevel& level) {
    if (_waitingForBattleLoad || level.LevelNo() > _eventData->MaxLevelNo() || !CheckIsActive()) {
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

  Platform::Handle<TabsViewConstantScrollable> _tabs;
  Platform::Handle<BestScoreStagesGridCollection> _stages;
  Platform::Handle<EventRankingList> _ranking;
  Platform::Handle<Platform::Label> _score;
  Platform::Handle<MultiSwitch> _positionSwitch;
  Platform::Handle<Platform::Label> _position;
  Platform::Handle<GenericTimerBehaviour> _currencyTimer;
  Platform::Handle<EventOffersSectionBehaviour> _offersSection;
  Platform::Handle<MultiSwitch> _plusButton;

  // At run time.
  std::shared_ptr<Model::BestScoreEventData> _eventData;
  bool _waitingForBattleLoad = false;
};

class BestScoreEventRulesPopup : public PanelBehaviour {
 public:
  BestScoreEventRulesPopup()
      : PanelBehaviour(Brannick::PanelType::BestScoreEventRulesPopup, {.IsFullScreen = false}) {}
};

const Platform::Registered<BestScoreStagesGridCollectionSlot, BestScoreEventPanel,
                           BestScoreEventRulesPopup>
    registered;
const Platform::Registered<BestScoreStagesGridCollection> stages("BestScoreStagesGridCollection");

}  // namespace
}  // namespace Brannick::Ui
