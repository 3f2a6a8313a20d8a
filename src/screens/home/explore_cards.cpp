// Components for the cards of the explore tab.
#include <string>

#include "app/contract/main_screen.h"
#include "app/contract/scene_object.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/root/projected_server_time.h"
#include "data/tables/player/server_state.h"
#include "framework/core/engine/ostrel_image.h"
#include "model/actions/offer_actions.h"
#include "model/events/arena.h"
#include "model/events/rankings.h"
#include "model/player/current_player.h"
#include "model/player/current_player_services.h"
#include "model/player/seen_badges.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "ui/toolkit/assets/show_file.h"
#include "ui/toolkit/badges/badge_actions.h"
#include "ui/toolkit/badges/collect_badge.h"
#include "ui/toolkit/items/item_displays.h"
#include "ui/toolkit/labels/generic_timer_behaviour.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/screen/follow_tables.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

// Covers the tab while it is locked, and shows which level the player has to win first.
class ExploreStageBlocker : public SceneObject {
 public:
  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields(FIELDS(_isLockedSwitch, _stageText));
  }

 protected:
  void CustomAwake() override {
    SceneObject::CustomAwake();
    const auto& services = Services();
    const auto refresh = [this](const auto&) { Refresh(); };
    services.PanelsManager()->PanelsOpenGuard().FlagsUpdated.SubscribeOnceAsWeak({this, refresh},
                                                                                 true);
    services.DataRoot()->CurrentPlayer().CurrentPlayerStateChangedEvent.SubscribeOnceAsWeak(
        {this, refresh}, true);
  }
  void CustomOnEnable() override {
    SceneObject::CustomOnEnable();
    Refresh();
  }

 private:
  void Refresh() const {
    IPanelsOpenGuard& guard = Services().PanelsManager()->PanelsOpenGuard();
    const PanelTab tab = MainScreenType::Explore;
    _isLockedSwitch->SetState(guard.IsPanelTabLocked(PanelType::MainScreen, tab));
    const auto level = guard.GetUnlockLevel(PanelType::MainScreen, tab);
    if (level && *level > 0) _stageText->SetText({*level - 1});
  }

  Platform::Handle<MultiSwitch> _isLockedSwitch;
  Platform::Handle<TextSetter> _stageText;
};

// The button that opens the arena, with the player's league and the time until the next arena day.
class GoToPvPButton : public SceneObject {
 public:
  void OnClick() {
    if (Services().PanelsManager()->PanelsOpenGuard().IsPanelLocked(PanelType::Arena, true)) return;
    Open(PanelType::ArenaRanking);
  }
  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields(FIELDS(_timer, _leagueImage, _leagueFoundSwitch));
    fields.Press("OnClick", &GoToPvPButton::OnClick);
  }

 protected:
  void CustomAwake() override {
    SceneObject::CustomAwake();
    FollowTables<Tables::WorldState>(*this, &GoToPvPButton::FollowDay, true);
  }
  void CustomOnEnable() override {
    SceneObject::CustomOnEnable();
    Setup();
  }

 private:
  void FollowDay() {
    if (Services().DataRoot()->WorldState().PvpDay() != _currentPvpDay) Setup();
  }
  void Setup() {
    const auto& services = Services();
    if (services.PanelsManager()->PanelsOpenGuard().IsPanelLocked(PanelType::Arena, false)) return;
    if (std::exchange(_isUpdating, true)) return;
    services.DataRoot()->RankingsCache().GetRanking(
        {.Type = Tables::RankingType::PvP}, Services(),
        {this, [this](const std::shared_ptr<Model::Ranking>& ranking) { Show(ranking.get()); }},
        true);
  }
  // Shows the player's league. If there is no ranking, `_currentPvpDay` keeps its old value, so
  // that the next world state from the server causes a new request.
  void Show(const Model::Ranking* ranking) {
    _isUpdating = false;
    if (!ranking) return _leagueFoundSwitch->SetState(false);
    _currentPvpDay = ranking->PvpDay();
    Data::DataRoot& data = *Services().DataRoot();
    const Tables::PvpLeague league = ranking->PvpLeague();
    _leagueFoundSwitch->SetState(league != Tables::PvpLeague::None);
    if (league == Tables::PvpLeague::None) return;
    ShowFile(*_leagueImage, data.PvpLeagueTemplatesCache().GetOrDefault(league, false)->ImageId());
    _timer->SetTimer(static_cast<double>(data.CurrentPlayer().Get().NextDailyJobsTs()));
  }

  Platform::Handle<GenericTimerBehaviour> _timer;
  Platform::Handle<Ostrel::Vantic::OstrelImage> _leagueImage;
  Platform::Handle<MultiSwitch> _leagueFoundSwitch;

  // Set at run time, not by layouts.
  uint32_t _currentPvpDay = 0;
  bool _isUpdating = false;
};

// Shows the player's progress in the missions, including the mission pass if he has it.
class MissionsMilestoneProgressBarInitializer : public SceneObject {
 public:
  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields(FIELDS(_milestoneProgressBarSetter));
  }

 protected:
  void CustomOnEnable() override {
    SceneObject::CustomOnEnable();
    using Tables::MilestoneType;
    MilestoneProgressBarSetter::Types types = {MilestoneType::Mission};
    if (Services().CurrentPlayer()->PlayerGamePasses().GetGamePassStatus(
            MilestoneType::MissionPass)) {
      types.push_back(MilestoneType::MissionPass);
    }
    _milestoneProgressBarSetter->Setup(std::move(types));
  }

 private:
  Platform::Handle<MilestoneProgressBarSetter> _milestoneProgressBarSetter;
};

// The badge of a card, which shows that something new waits behind it.
class ExploreBadge : public SceneObject {
 public:
  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields(FIELDS(_badge));
  }

 protected:
  void CustomAwake() override {
    SceneObject::CustomAwake();
    _badge->Setup(ConfigOf(*Services().BadgeActions()));
  }
  virtual CollectBadge::Config ConfigOf(const BadgeActions& actions) const = 0;

 private:
  Platform::Handle<CollectBadge> _badge;
};

class TowerBadge : public ExploreBadge {
 protected:
  CollectBadge::Config ConfigOf(const BadgeActions& actions) const override {
    return {.Events = actions.TowerEvents(),
            .DoneDelegate = {&actions, &BadgeActions::CanTowerMilestoneBeCollected},
            .ExclamationDelegate = {&actions, &BadgeActions::TowerExclamationDelegate}};
  }
};

class PortalBadge : public ExploreBadge {
 protected:
  CollectBadge::Config ConfigOf(const BadgeActions& actions) const override {
    return {.Events = actions.PortalExpeditionEvents(),
            .ExclamationDelegate = {&actions, &BadgeActions::PortalExclamationDelegate}};
  }
};

class MissionsBadge : public ExploreBadge {
 protected:
  CollectBadge::Config ConfigOf(const BadgeActions& actions) const override {
    return {.Events = actions.MissionsEvents(),
            .DoneDelegate = {&actions, &BadgeActions::MissionDoneDelegate},
            .ExclamationDelegate = {&actions,
                                    [] { return !Services().SeenBadges()->Data().SeenMissions; }},
            .CounterDelegate = {&actions, &BadgeActions::MissionCounterDelegate}};
  }
};

const Platform::Registered<ExploreStageBlocker, GoToPvPButton,
                           MissionsMilestoneProgressBarInitializer, TowerBadge, PortalBadge,
                           MissionsBadge>
    registered;

}  // namespace
}  // namespace Brannick::Ui
