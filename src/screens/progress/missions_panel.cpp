#include <algorithm>
#include <chrono>
#include <functional>
#include <limits>
#include <string>
#include <vector>

#include "app/contract/main_screen.h"
#include "app/contract/panel_behaviour.h"
#include "app/contract/panel_instance.h"
#include "app/contract/service_locator.h"
#include "base/format.h"
#include "base/number_text.h"
#include "data/root/data_root.h"
#include "data/root/projected_server_time.h"
#include "data/tables/static/game_settings.h"
#include "framework/core/utils/string_extensions.h"
#include "model/items/currencies.h"
#include "model/missions/missions.h"
#include "model/missions/missions_actions.h"
#include "model/player/current_player.h"
#include "model/player/current_player_services.h"
#include "model/player/seen_badges.h"
#include "model/texts/localization.h"
#include "model/texts/string_formatter.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/button.h"
#include "platform/ui/label.h"
#include "screens/progress/mission_details.h"
#include "ui/cards/rewards/reward_entry.h"
#include "ui/toolkit/analytics_screens_sender.h"
#include "ui/toolkit/assets/show_file.h"
#include "ui/toolkit/bars/progress_bar.h"
#include "ui/toolkit/buttons/text_button.h"
#include "ui/toolkit/currencies/price.h"
#include "ui/toolkit/heroes/hero_cards.h"
#include "ui/toolkit/labels/generic_timer_behaviour.h"
#include "ui/toolkit/lists/grid_collection.h"
#include "ui/toolkit/popups/confirmation_popup.h"
#include "ui/toolkit/popups/volatile_popup.h"
#include "ui/toolkit/screen/follow_tables.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

using Tables::MissionStatus;

std::string GemsText(int64_t amount) {
  return SceneObject::Services().StringFormatter()->FormatPrice(Model::CurrencyType::Gems, amount);
}

// The card of a mission, with its reward, its rarity, its duration and a button for the next
// action.
class MissionCard : public BasicGridCollectionSlot<Model::MissionInstance> {
 public:
  void OnActionButtonClicked() {
    switch (Status()) {
      case MissionStatus::Finished:
        return Actions().ClaimMission(*Item());
      case MissionStatus::Started:
        return AskToSpeedUp();
      case MissionStatus::New:
        AnalyticsScreensSender::SendVisit(Base::Format("missiondetails_{0}", Item()->Data().Id()));
        return Open(MissionDetailsPopupConfig{
            .Mission = Item(),
            .OnMissionStart = [mission = Item()](const auto& heroes, bool isAuto) {
              Actions().StartMission(*mission, heroes, isAuto);
            }});
      default:
        return;
    }
  }
  void OnLockButtonClicked() { Actions().LockMission(*Item(), !Item()->Data().IsLocked()); }
  void OnStopButtonClicked() {
    Model::Localization& texts = *Services().Localization();
    ConfirmationPopup::Config question;
    question.Text = texts.Translate("T_CANCEL_MISSION_TEXT", {Item()->Template()->Name()});
    question.LeftButtonText = texts.Translate("T_CONFIRMATION_POPUP_DEFAULT_BUTTON_YES");
    question.RightButtonText = texts.Translate("T_CONFIRMATION_POPUP_DEFAULT_BUTTON_NO");
    question.ResultCallback = ConfirmationPopup::IfLeft(
        {this, [mission = Item()] { Actions().CancelMission(*mission); }});
    Open(std::move(question));
  }

  void Describe(Platform::Fields& fields) override {
    BasicGridCollectionSlot::Describe(fields);
    fields(FIELDS(_reward, _missionTitle, _timerText, _timerBar, _actionButton));
    fields.SpawnerOf<HeroStar>(FIELDS(_missionRarity));
    fields(FIELDS(_questLockedSwitch, _stateSwitch));
    fields.Call("OnActionButtonClicked", &MissionCard::OnActionButtonClicked, _actionButton,
                "_onClick");
    fields.Press("OnLockButtonClicked", &MissionCard::OnLockButtonClicked);
    fields.Press("OnStopButtonClicked", &MissionCard::OnStopButtonClicked);
  }

 protected:
  void SetupItem(const ConfigPointer&, const ItemPointer& mission) override {
    _timer.Stop();
    _stateSwitch->SetState(static_cast<int>(Status()));
    _questLockedSwitch->SetState(mission->Data().IsLocked() || Status() != MissionStatus::New);
    const auto& row = mission->Template()->Data();
    _missionTitle->SetText(mission->Template()->Name());
    _missionRarity->Spawn(row.Quality());
    ShowMissionReward(row, *_reward);
    if (Status() == MissionStatus::Started) {
      _timer = StartRoutine(CountDown(mission));
    } else {
      _actionButton->SetText(
          Status() == MissionStatus::Finished ? "B_MISSION_CARD_CLAIM" : "B_MISSION_CARD_SEND", "");
      if (Status() == MissionStatus::New) {
        ShowTime(row.Duration(), 1);
      } else {
        _timerText->SetText("");
      }
      _timerBar->SetValue(Status() == MissionStatus::Finished ? 1 : 0);
    }
  }
  // Restarts the countdown, because disabling the card ended its routine.
  void CustomOnEnable() override {
    BasicGridCollectionSlot::CustomOnEnable();
    if (Item() && Status() == MissionStatus::Started && !_timer.IsRunning()) {
      _timer = StartRoutine(CountDown(Item()));
    }
  }

 private:
  static const Model::PlayerMissionsActions& Actions() {
    return Services().CurrentPlayer()->PlayerMissionsActions();
  }
  MissionStatus Status() const { return Item()->Data().Status(); }
  void ShowTime(int64_t seconds, int32_t elements) const {
    _timerText->SetText(Services().StringFormatter()->FormatToHumanReadable(
        std::chrono::seconds(std::max<int64_t>(seconds, 0)), elements));
  }

  // Updates the remaining time, and the price for speeding up the mission, which never rises.
  Platform::Routine CountDown(ItemPointer mission) {
    int32_t lastPrice = std::numeric_limits<int32_t>::max();
    while (mission->Data().Status() == MissionStatus::Started) {
      const int64_t left = Services().CurrentPlayer()->PlayerMissions().GetTimeLeft(*mission);
      const int32_t price = Services().Currencies()->GetGemCostForTime(
          static_cast<float>(std::max<int64_t>(left, 0)));
      if (price < lastPrice) {
        lastPrice = price;
        _actionButton->SetText(
            "", Services().Localization()->Translate("B_MISSION_CARD_SPEED_UP", {GemsText(price)}));
      }
      _actionButton->SetLook(price == 0 ? Platform::ButtonLook::Green
                                        : LookOfPrice({price, Model::CurrencyType::Gems}));
      const auto duration = static_cast<float>(mission->Template()->Data().Duration());
      _timerBar->SetValue(
          duration > 0 ? std::clamp(1 - static_cast<float>(left) / duration, 0.0F, 1.0F) : 1);
      ShowTime(left, 2);
      co_await Platform::WaitSeconds(0.5);
    }
  }

  void AskToSpeedUp() {
    const int64_t left = Services().CurrentPlayer()->PlayerMissions().GetTimeLeft(*Item());
    const int32_t price =
        Services().Currencies()->GetGemCostForTime(static_cast<float>(std::max<int64_t>(left, 0)));
    if (!CanPay({price, Model::CurrencyType::Gems}, "T_NOT_ENOUGH_GEMS")) return;
    Model::Localization& texts = *Services().Localization();
    ConfirmationPopup::Config question;
    question.Text = texts.Translate("B_CONFIRMATION_POPUP_MISSION_SKIP_TEXT");
    question.RightButtonText = texts.Translate("B_MISSION_CARD_SPEED_UP", {GemsText(price)});
    question.LeftButtonColor = ConfirmationPopup::ButtonColor::Red;
    question.RightButtonColor = ConfirmationPopup::ButtonColor::Green;
    question.ResultCallback =
        ConfirmationPopup::IfRight({this, [mission = Item()] { Actions().SkipMission(*mission); }});
    Open(std::move(question));
  }

  Platform::Handle<RewardEntryBehaviour> _reward;
  Platform::Handle<Platform::Label> _missionTitle;
  Platform::Handle<TemplateSpawnerHelper> _missionRarity;
  Platform::Handle<Platform::Label> _timerText;
  Platform::Handle<BasicProgressBar> _timerBar;
  Platform::Handle<TextButton> _actionButton;
  Platform::Handle<MultiSwitch> _questLockedSwitch;
  Platform::Handle<MultiSwitch> _stateSwitch;

  // Set at run time, not by layouts.
  Platform::RoutineHandle _timer;
};
using MissionCardSlotGridCollection = CollectionOf<MissionCard>;

// Shows how likely a new mission has a certain number of stars.
class MissionRaritySlotGridCollectionSlot
    : public BasicGridCollectionSlot<Model::MissionRaritySlot> {
 public:
  void Describe(Platform::Fields& fields) override {
    BasicGridCollectionSlot::Describe(fields);
    fields.SpawnerOf<HeroStar>(FIELDS(_stars));
    fields(FIELDS(_probability));
  }

 protected:
  void SetupItem(const ConfigPointer&, const ItemPointer& slot) override {
    _stars->Spawn(slot->Rarity);
    const std::string percent = Base::FixedText(slot->Probability.ToDouble() * 100, 2);
    _probability->SetText(Ostrel::Core::Utils::StringExtensions::SafeFormat(
        Services().Localization()->TryTranslate("T_PERCENT", false).value_or("{0}%"),
        {Services().StringFormatter()->WithSeparator(percent)}));
  }

 private:
  Platform::Handle<TemplateSpawnerHelper> _stars;
  Platform::Handle<Platform::Label> _probability;
};
using MissionRaritySlotGridCollection = CollectionOf<MissionRaritySlotGridCollectionSlot>;

struct MissionChancesTooltipConfig {
  static constexpr auto Screen = PanelType::MissionChancesTooltip;
  std::vector<Model::MissionRaritySlot> Probabilities;
};

class MissionChancesTooltip : public PanelOf<MissionChancesTooltipConfig> {
 public:
  MissionChancesTooltip() : PanelOf({.IsFullScreen = false}) {}
  void Describe(Platform::Fields& fields) override {
    PanelOf::Describe(fields);
    fields(FIELDS(_grid));
    fields.SameObject(FIELDS(_popup));
  }

 protected:
  void CustomAwake() override {
    PanelOf::CustomAwake();
    _popup->IgnoreObject(_grid->Object().Parent());  // a tap in the window doesn't close it
    _popup->SetOnDisableAction({this, [this] { Close(); }});
  }
  void Setup(MissionChancesTooltipConfig& config) override {
    std::ranges::sort(config.Probabilities, {}, &Model::MissionRaritySlot::Rarity);
    MissionRaritySlotGridCollection::Items rows;
    for (const auto& each : config.Probabilities)
      rows.push_back(std::make_shared<Model::MissionRaritySlot>(each));
    _grid->Setup(std::move(rows));
  }

 private:
  Platform::Handle<MissionRaritySlotGridCollection> _grid;
  Platform::Handle<VolatilePopup> _popup;
};

// The player's missions, finished ones first.
class MissionsBuilding : public SceneObject {
 public:
  void Setup() {
    MissionCardSlotGridCollection::Items missions;
    for (const auto& [id, mission] : Services().DataRoot()->PlayerMissionsCache().Data()) {
      const MissionStatus status = mission->Data().Status();
      if (status != MissionStatus::Claimed && status != MissionStatus::None) {
        missions.push_back(mission);
      }
    }
    std::ranges::stable_sort(missions, std::greater(),
                             [](const auto& mission) { return mission->Data().Status(); });
    _allMissionsDoneSwitch->SetState(missions.empty());
    _grid->Setup(std::move(missions));
    _refreshActiveSwitch->SetState(RefreshCost() > 0);
    CountToNextDay();
    Services().SeenBadges()->SetBadgeAsSeen(&Data::SeenBadgesData::SeenMissions, true);
  }

  void OnRefreshButtonPressed() {
    const int32_t cost = RefreshCost();
    if (cost == 0) return Toast("T_MISSIONS_NOTHING_TO_REFRESH");
    Model::Localization& texts = *Services().Localization();
    ConfirmationPopup::Config question;
    question.Title = texts.Translate("L_REFRESH_MISSIONS_CONFIRMATION");
    question.Text = texts.Translate("T_MISSIONS_REFRESH_TIP",
                                    {Services().DataRoot()->GameSettings().GemMissionRefresh()});
    question.LeftButtonText = texts.Translate("B_REFRESH", {GemsText(cost)});
    question.LeftButtonColor = ConfirmationPopup::ButtonColor::Green;
    question.RightButtonText = texts.Translate("B_CANCEL");
    question.ResultCallback = ConfirmationPopup::IfLeft({this, [this, cost] { Refresh(cost); }});
    Open(std::move(question));
  }
  void OnClickAddGems() { Open(NavigateToGemsShopSectionConfig{}); }
  void OnHintButtonPressed() {
    Open(MissionChancesTooltipConfig{
        .Probabilities = Services().CurrentPlayer()->PlayerMissions().GetProbabilities(1)});
  }

  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields(FIELDS(_grid, _refreshTimer, _refreshActiveSwitch, _allMissionsDoneSwitch));
    fields.Press("OnRefreshButtonPressed", &MissionsBuilding::OnRefreshButtonPressed);
    fields.Press("OnClickAddGems", &MissionsBuilding::OnClickAddGems);
    fields.Press("OnHintButtonPressed", &MissionsBuilding::OnHintButtonPressed);
  }

 protected:
  void CustomAwake() override {
    SceneObject::CustomAwake();
    FollowTables<Tables::PlayerMissionRef>(*this, &MissionsBuilding::Setup, true);
    Services().DataRoot()->CurrentPlayer().CurrentPlayerStateChangedEvent.SubscribeOnceAsWeak(
        {this, [this](const auto&) { CountToNextDay(); }}, true);
  }

 private:
  static int32_t RefreshCost() {
    return Services().CurrentPlayer()->PlayerMissions().GetRefreshCost();
  }
  void CountToNextDay() {
    const Tables::Player& player = Services().DataRoot()->CurrentPlayer().Get();
    _refreshTimer->SetTimer(static_cast<double>(player.NextDailyJobsTs()));
  }
  void Refresh(int32_t agreed) {
    if (RefreshCost() > agreed) return AskAgain();
    if (!CanPay({RefreshCost(), Model::CurrencyType::Gems}, "T_NOT_ENOUGH_GEMS")) return;
    Services().CurrentPlayer()->PlayerMissionsActions().RefreshUnlockedMissions();
  }
  // Asks again with the new price. Closes the old question first, so that a second tap can't answer
  // the new one.
  void AskAgain() {
    const auto question =
        Services().PanelsManager()->GetVisiblePanelByType(PanelType::ConfirmationPopup);
    question->PanelBehaviour()->Close(
        {this, [this](const PanelInstance*) { OnRefreshButtonPressed(); }});
  }

  Platform::Handle<MissionCardSlotGridCollection> _grid;
  Platform::Handle<GenericTimerBehaviour> _refreshTimer;
  Platform::Handle<MultiSwitch> _refreshActiveSwitch;
  Platform::Handle<MultiSwitch> _allMissionsDoneSwitch;
};

// The screen with a tab for the missions and one for the rewards that their points give.
class MissionsPanel : public PanelBehaviour {
 public:
  MissionsPanel() : PanelBehaviour(Brannick::PanelType::Missions) {}

  void OpenMissions() { ShowPage(0); }
  void OpenRewards() { ShowPage(1); }
  void Describe(Platform::Fields& fields) override {
    PanelBehaviour::Describe(fields);
    fields(FIELDS(_missions, _page, _missionsTab, _rewardsTab));
    fields.Call("OpenMissions", &MissionsPanel::OpenMissions, _missionsTab, "_onClick");
    fields.Call("OpenRewards", &MissionsPanel::OpenRewards, _rewardsTab, "_onClick");
  }

 protected:
  void Setup() override { ShowPage(0); }
  void OpenTab(int32_t tabIndex) override { ShowPage(std::clamp(tabIndex, 0, 1)); }
  void CleanupPanel() override { _asking.Stop(); }

 private:
  void ShowPage(int page) {
    using Platform::ButtonLook;
    _page->SetState(page);
    _missionsTab->SetLook(page == 0 ? ButtonLook::OpenTab : ButtonLook::Tab);
    _rewardsTab->SetLook(page == 1 ? ButtonLook::OpenTab : ButtonLook::Tab);
    if (page != 0) return _asking.Stop();
    _missions->Setup();  // missions may have changed while the other tab was open
    if (!_asking.IsRunning()) _asking = StartRoutine(AskForResults());
  }

  static bool IsAnyOver() {
    return std::ranges::any_of(
        Services().DataRoot()->PlayerMissionsCache().Data(), [](const auto& entry) {
          const Model::MissionInstance& mission = *entry.second;
          return mission.Data().Status() == MissionStatus::Started &&
                 Services().CurrentPlayer()->PlayerMissions().GetTimeLeft(mission) < 1;
        });
  }
  // Asks the server about missions whose time is up. If it hasn't finished them yet, the pause
  // before the next request lets the player do other things.
  Platform::Routine AskForResults() {
    constexpr double kPause = 2;
    while (true) {
      co_await Platform::WaitUntil(&IsAnyOver);
      _isWaitingForResponse = true;
      Services().CurrentPlayer()->PlayerMissionsActions().UpdateData().For(this).Finally(
          [this] { _isWaitingForResponse = false; });
      co_await Platform::WaitUntil([this] { return !_isWaitingForResponse; });
      if (IsAnyOver()) co_await Platform::WaitSeconds(kPause);
    }
  }

  Platform::Handle<MissionsBuilding> _missions;
  Platform::Handle<MultiSwitch> _page;
  Platform::Handle<TextButton> _missionsTab;
  Platform::Handle<TextButton> _rewardsTab;

  // Set at run time, not by layouts.
  Platform::RoutineHandle _asking;
  bool _isWaitingForResponse = false;
};

const Platform::Registered<MissionCard, MissionRaritySlotGridCollectionSlot, MissionChancesTooltip,
                           MissionsBuilding, MissionsPanel>
    registered;
const Platform::Registered<MissionCardSlotGridCollection> registeredMissions(
    "MissionCardSlotGridCollection");
const Platform::Registered<MissionRaritySlotGridCollection> registeredRarities(
    "MissionRaritySlotGridCollection");

}  // namespace
}  // namespace Brannick::Ui
