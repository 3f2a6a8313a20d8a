#include "app/contract/service_locator.h"
#include "battle/setup/start/battle_data_factory.h"
#include "data/root/data_root.h"
#include "model/events/events.h"
#include "model/events/events_progress.h"
#include "model/events/fight_events.h"
#include "model/events/milestones.h"
#include "model/items/items_inventory.h"
#include "model/levels/levels.h"
#include "model/player/current_player_services.h"
#include "platform/animation/animator.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/label.h"
#include "screens/events/battle_event_ranking.h"
#include "screens/events/battle_event_score_animation.h"
#include "screens/events/battle_event_track.h"
#include "screens/events/event_panel.h"
#include "services/log/glog.h"
#include "ui/cards/offers/offer_animations.h"
#include "ui/cards/offers/offer_sections.h"
#include "ui/toolkit/audio/play_audio.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

class BattleEventRequirementsGridCollectionSlot
    : public BasicGridCollectionSlot<Model::BattleEventRequirementsSlotConfig> {
 public:
  void Describe(Platform::Fields& fields) override {
    BasicGridCollectionSlot::Describe(fields);
    fields(FIELDS(_switch, _color, _class));
  }

 protected:
  void SetupItem(const ConfigPointer&, const ItemPointer& item) override {
    _switch->SetState(item->Color == Tables::HeroColor::None);
    if (item->Color != Tables::HeroColor::None) _color->SetState(item->Color);
    if (item->DenyClass != Tables::HeroClass::None) _class->SetState(item->DenyClass);
  }

 private:
  Platform::Handle<MultiSwitch> _switch;  // 0 an admitted colour, 1 a banned class
  Platform::Handle<MultiSwitch> _color;
  Platform::Handle<MultiSwitch> _class;
};
using BattleEventRequirementsSlotGridCollection =
    ShortCollectionOf<BattleEventRequirementsGridCollectionSlot>;

// Shows which heroes may fight in an event.
class BattleEventRequirements : public SceneObject {
 public:
  void Setup(const Model::FightEventDataBase* event) const {
    using Requirement = Model::BattleEventRequirementsSlotConfig;
    std::vector<std::shared_ptr<Requirement>> items;
    for (const Requirement& requirement :
         event ? event->GetBattleRequirements() : std::vector<Requirement>())
      items.push_back(std::make_shared<Requirement>(requirement));
    _switch->SetState(!items.empty());
    if (!items.empty()) _grid->Setup(std::move(items));
  }
  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields(FIELDS(_switch, _grid));
  }

 private:
  Platform::Handle<MultiSwitch> _switch;
  Platform::Handle<BattleEventRequirementsSlotGridCollection> _grid;
};

// The screen of an event with battles. Each battle costs event energy and adds to the score, which
// opens chests along a track and unlocks a ranking.
class BattleEventPanel : public PanelOn<EventPanel, EventConfig> {
 public:
  BattleEventPanel() : PanelOn(Brannick::PanelType::BattleEventPanel) {}

  void Fight() {
    if (!_eventData || _waitingForResponse || !CheckIsActive()) return;
    if (TotalCurrency() == 0) return Toast("T_BATTLE_EVENT_NOT_ENOUGH_CURRENCY");
    const auto levels = Services().DataRoot()->Levels().GetLevelsByType(_eventData->LevelType());
    const auto level = levels ? levels->GetRandomLevel() : nullptr;
    if (!level) return GLog::Error("The event has no levels", this);
    _waitingForResponse = true;
    Services().BattleDataFactory()->GoToBattlePanel(
        _eventData->LevelType(), level->LevelNo(),
        {this, [this](PanelBehaviour*) { _waitingForResponse = false; }});
  }

  // Leaving the screen also clears the player's current battle event.
  void Close() override {
    if (_openAudio) _openAudio->Stop();
    Services().CurrentPlayer()->SetCurrentBattleEventId({});
    Open(Brannick::PanelType::MainScreen);
  }

  void Describe(Platform::Fields& fields) override {
    PanelOn::Describe(fields);
    fields(FIELDS(_maxScore, _rankingLocked, _lockSwitch, _requirements, _scoreAnimation, _ranking,
                  _offersSection));
    fields.SameObject(FIELDS(_animator));
    fields.Optional(FIELDS(_openAudio));
    fields.Press("Fight", &BattleEventPanel::Fight);
  }

 protected:
  void CustomAwake() override {
    PanelOn::CustomAwake();
    Data::DataRoot& data = *Services().DataRoot();
    const auto refresh = [this](const Ostrel::Core::EventArgs&) {
      if (_eventData && !_isWaitingForLayouts && !_scoreAnimation->IsAnimating()) UpdateScore();
    };
    data.EventsProgressCache().DataUpdatedEvent.SubscribeOnceAsWeak({this, refresh}, true);
  }

  void Setup(EventConfig& config) override {
    const auto& event = config.PlayerEvent;
    SetPlayerEvent(event);
    PlayEvent();
    _eventData = DataAs<Model::FightEventData>();
    ShowEvent(event);
    const Milestones all = _eventData ? _eventData->MilestonesData->Milestones() : Milestones();
    _maxScore->SetText(
        Base::Format("<space=2> / {0}", all.empty() ? 0 : all.back()->Data().RequiredPoints()));
    _rankingLocked->SetText({_eventData ? _eventData->RankingData->RankingThreshold() : 0});
    _requirements->Setup(_eventData.get());
    _scoreAnimation->Track().Setup(_eventData);
    ShowScore();
    _ranking->SetHeld(true);
    _ranking->Setup(event);
    _begin.Stop();
    _isWaitingForLayouts = true;
    _begin = StartRoutine(Begin());
    ClaimMilestones();
  }

  // Stops `Begin`, which would otherwise continue if the screen is hidden but not destroyed.
  void CleanupPanel() override { _begin.Stop(); }

  bool IsBusy() const override { return _waitingForResponse || _scoreAnimation->IsAnimating(); }
  uint32_t TotalCurrency() override {
    if (!_eventData) return 0;
    return Services().DataRoot()->CurrentPlayerItemsInventory().GetTotalItemsAmount(
        static_cast<uint16_t>(_eventData->EnergyItemId()));
  }

 private:
  // Starts the screen's animations when the event's layouts are loaded, so that the player sees the
  // whole event before anything moves. If the layouts can't be loaded, the animations start without
  // them.
  Platform::Routine Begin() {
    Platform::Routine layouts = WaitForLayouts();
    co_await layouts;
    _isWaitingForLayouts = false;
    _animator->SetTrigger("Open");
    if (_openAudio) _openAudio->Play();
    Continue();
  }

  void Continue() {
    const auto progress = _eventData ? _eventData->Progress() : nullptr;
    if (progress && progress->PreviousScore() < progress->CurrentScore()) {
      _ranking->SetHeld(true);
      return _scoreAnimation->PlayAnimation(_eventData,
                                            {.IsClaiming = [this] { return _isClaiming; },
                                             .OnRankingUnlocked = [this] { ShowRanking(true); },
                                             .OnFinish =
                                                 [this] {
                                                   if (!Object().IsActiveInHierarchy()) return;
                                                   ShowScore();
                                                   _ranking->SetHeld(false);
                                                 }});
    }
    _ranking->SetHeld(false);
    const bool isDone = progress && !_eventData->MilestonesData->Milestones().empty() &&
                        _eventData->MilestonesData->AllMilestonesCollected();
    if (isDone) _scoreAnimation->ShowOpenedLastMilestone();
  }

  void UpdateScore() {
    _scoreAnimation->Track().Setup(_eventData);
    ShowScore();
    ClaimMilestones();
  }

  void ShowScore() {
    const auto progress = _eventData ? _eventData->Progress() : nullptr;
    const uint64_t score = progress ? progress->PreviousScore() : 0;
    _scoreAnimation->ShowScore(score);
    ShowRanking(_eventData && _eventData->RankingData->IsRankingUnlocked(score));
  }

  void ShowRanking(bool isUnlocked) {
    _lockSwitch->SetState(isUnlocked);
    _offersSection->Setup(PlayerEvent(), isUnlocked);
  }

  // Doesn't show the rewards, because the score animation does.
  void ClaimMilestones() {
    if (!_eventData || _isClaiming || !CheckIsActive()) return;
    const auto progress = _eventData->Progress();
    const uint64_t score = progress ? progress->CurrentScore() : 0;
    if (!_eventData->MilestonesData->IsAnyMilestoneReadyToClaim(score)) return;
    _isClaiming = true;
    _eventData->MilestonesData->ClaimAll(Services(), score,
                                         {this, [this](const auto&) {
                                            _isClaiming = false;
                                            if (!_scoreAnimation->IsAnimating()) {
                                              _scoreAnimation->Track().Setup(_eventData);
                                            }
                                          }});
  }

  Platform::Handle<Platform::Label> _maxScore;
  Platform::Handle<TextSetter> _rankingLocked;
  Platform::Handle<MultiSwitch> _lockSwitch;  // 0 the ranking is locked, 1 it is open
  Platform::Handle<BattleEventRequirements> _requirements;
  Platform::Handle<BattleEventScoreAnimation> _scoreAnimation;
  Platform::Handle<BattleEventRankingPreview> _ranking;
  Platform::Handle<EventOffersSectionBehaviour> _offersSection;
  Platform::Handle<Platform::Animator> _animator;
  Platform::Handle<PlayAudio> _openAudio;

  // Set at run time, not by layouts.
  std::shared_ptr<Model::FightEventData> _eventData;
  bool _isWaitingForLayouts = false;
  bool _isClaiming = false;
  bool _waitingForResponse = false;
  Platform::RoutineHandle _begin;
};

class BattleEventRulesPopup : public PanelBehaviour {
 public:
  BattleEventRulesPopup()
      : PanelBehaviour(Brannick::PanelType::BattleEventRulesPopup, {.IsFullScreen = false}) {}
};

const Platform::Registered<BattleEventRequirementsGridCollectionSlot, BattleEventRequirements,
                           BattleEventPanel, BattleEventRulesPopup>
    registered;
const Platform::Registered<BattleEventRequirementsSlotGridCollection> requirements(
    "BattleEventRequirementsSlotGridCollection");

}  // namespace
}  // namespace Brannick::Ui
