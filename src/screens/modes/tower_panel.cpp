#include <algorithm>

#include "app/contract/panel_behaviour.h"
#include "app/contract/screen_place.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/tables/player/player.h"
#include "data/tables/player/rewards.h"
#include "data/tables/static/game_settings.h"
#include "model/actions/player_actions.h"
#include "model/events/milestones.h"
#include "model/items/items_inventory.h"
#include "model/levels/levels.h"
#include "model/player/current_player.h"
#include "model/player/seen_badges.h"
#include "model/records/rewards_popup_config.h"
#include "net/requests/progress_requests.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "screens/modes/level_cards.h"
#include "ui/cards/tooltips/tooltip_openers.h"
#include "ui/toolkit/bars/progress_bar.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/screen/follow_tables.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

// Shows the progress to the next chest, which takes a number of keys. Chests that the player has
// reached are claimed automatically.
class TowerMilestones : public SceneObject {
 public:
  // Called when the player opens the screen. Tries again to claim a chest that was refused.
  void Setup() {
    _refused.reset();
    Refresh();
  }

  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields(FIELDS(_progressBar, _progressLabel, _chest, _allTakenSwitch));
  }

 protected:
  void CustomAwake() override {
    SceneObject::CustomAwake();
    Data::DataRoot& data = *Services().DataRoot();
    const auto refresh = [this](const Ostrel::Core::EventArgs&) { Refresh(); };
    data.QuestMilestones().DataUpdatedEvent.SubscribeOnceAsWeak({this, refresh}, true);
    data.CurrentPlayerItemsInventory().DataUpdatedEvent.SubscribeOnceAsWeak({this, refresh}, true);
  }

 private:
  static uint32_t KeysAmount() {
    Data::DataRoot& data = *Services().DataRoot();
    return static_cast<uint32_t>(data.CurrentPlayerItemsInventory().GetTotalItemsAmount(
        data.GameSettings().ItemTowerKeyId()));
  }

  void Refresh() {
    const auto milestones =
        Services().DataRoot()->QuestMilestones().GetMilestones(Tables::MilestoneType::TowerKey);
    const uint32_t keys = KeysAmount();
    auto current = std::ranges::find_if(milestones, [keys](const auto& milestone) {
      return milestone->Data().RequiredPoints() > keys || !milestone->IsCollected();
    });
    if (current == milestones.end() && !milestones.empty()) --current;
    const bool isAny = current != milestones.end();
    const uint32_t begin =
        isAny && current != milestones.begin() ? (*std::prev(current))->Data().RequiredPoints() : 0;
    const uint32_t end = isAny ? (*current)->Data().RequiredPoints() : 0;
    const uint32_t gathered = keys - std::min(begin, keys);
    const uint32_t needed = end - std::min(begin, end);
    _progressBar->SetupValue(isAny ? ProgressFraction(keys, end, begin) : 0, {.IsAnimated = false});
    _progressLabel->SetText({gathered, needed});
    _allTakenSwitch->SetState(isAny && (*current)->IsCollected());
    _chest->SetRewards(isAny ? (*current)->Rewards() : RewardsTooltipOpener::Rewards());
    if (isAny && !(*current)->IsCollected() && keys >= end) ClaimRewards(**current, keys);
  }

  // Claims one chest at a time. The next one follows when the player has seen the rewards. A
  // refused chest is only tried again with another number of keys, or when the screen is opened
  // again. Claims nothing while the screen isn't visible, because the player would miss the
  // rewards.
  void ClaimRewards(const Model::QuestMilestone& milestone, uint32_t keys) {
    const std::pair asked(milestone.Data().No(), keys);
    if (_isClaiming || _refused == asked) return;
    if (!Services().PanelsManager()->IsVisible(PanelType::TowerPanel)) return;
    _isClaiming = true;
    const auto onUnpaid = [this, asked] {
      _refused = asked;
      FinishClaim();
    };
    using Request = Net::CollectMilestonesRequest;
    Send<Request>(Request::Types{milestone.Data().Type()}, Request::Numbers{milestone.Data().No()})
        .Then([this, onUnpaid](const FlatBuffersNetworkResponse& answer) {
          if (!answer.WasTypeUpdated<Tables::Rewards>()) return onUnpaid();
          Model::ShowRewards(Services(), answer,
                             {.OnRewardsClaimed = {this, [this] { FinishClaim(); }}});
        })
        .Else(onUnpaid);
  }
  void FinishClaim() {
    _isClaiming = false;
    Refresh();
  }

  Platform::Handle<DynamicProgressBar> _progressBar;
  Platform::Handle<TextSetter> _progressLabel;  // gathered and required keys for the next chest
  Platform::Handle<RewardsTooltipOpener> _chest;
  Platform::Handle<MultiSwitch> _allTakenSwitch;

  // Set at run time, not by layouts.
  bool _isClaiming = false;
  // The number of the chest that was refused, and the number of keys that the player had then.
  std::optional<std::pair<uint8_t, uint32_t>> _refused;
};

// The screen with the floors around the player's current one, the highest on top.
class TowerPanel : public PanelBehaviour {
 public:
  TowerPanel() : PanelBehaviour(Brannick::PanelType::TowerPanel) {}

  // Fills the screen here, because the rectangles have their sizes by now.
  void OnLateUpdate() override {
    if (!std::exchange(_isFresh, false)) return;
    _milestones->Setup();
    RefreshGrid();
    _grid->ScrollToCurrent();
    SetupBadgesData();
  }

  void Describe(Platform::Fields& fields) override {
    PanelBehaviour::Describe(fields);
    fields(FIELDS(_grid, _milestones, _amountOfUpcomingLevelsToDisplay,
                  _amountOfPreviousLevelsToDisplay, _levelType));
  }

 protected:
  void CustomAwake() override {
    PanelBehaviour::CustomAwake();
    FollowTables<Tables::Player>(*this, &TowerPanel::RefreshGrid, true);
    Services().SeenBadges()->SetBadgeAsSeen(&Data::SeenBadgesData::SeenTower, true);
  }
  void Setup() override { _isFresh = true; }

 private:
  static int32_t LastLevel() { return Services().DataRoot()->GameSettings().TheLastTowerLevel(); }
  int32_t CurrentLevel() const {
    return Services().DataRoot()->CurrentPlayer().GetLevelNo(_levelType);
  }

  // Remembers whether the player has finished all floors. The badge returns when there are new
  // ones.
  void SetupBadgesData() const {
    Services().SeenBadges()->SetBadgeAsSeen(&Data::SeenBadgesData::SeenEndOfTowerLevels,
                                            LastLevel() < CurrentLevel());
  }

  // Whether the screen shows the floor with this number. If the setting for upcoming or previous
  // floors is negative, all of these floors are shown.
  bool IsShown(int32_t number, int32_t current) const {
    const int32_t upcoming = _amountOfUpcomingLevelsToDisplay;
    const int32_t previous = _amountOfPreviousLevelsToDisplay;
    return number <= LastLevel() && (upcoming < 0 || number <= current + upcoming) &&
           (previous < 0 || number >= current - previous);
  }

  void RefreshGrid() const {
    const int32_t current = CurrentLevel();
    std::vector<LevelCard> cards;
    if (const auto levels = Services().DataRoot()->Levels().GetLevelsByType(_levelType)) {
      for (const auto& level : levels->Data()) {
        if (IsShown(level->LevelNo(), current)) {
          cards.emplace_back(level, static_cast<uint16_t>(current));
        }
      }
    }
    const int32_t last = LastLevel();
    if (!cards.empty() && cards.back().StageNumber == last &&
        last - current < _amountOfUpcomingLevelsToDisplay) {
      cards.push_back(ComingSoonDummyLevelCard(static_cast<uint16_t>(last + 1)));
    }
    std::ranges::reverse(cards);
    _grid->Setup(cards);
  }

  Platform::Handle<LevelCardSlotGridCollection> _grid;
  Platform::Handle<TowerMilestones> _milestones;
  int32_t _amountOfUpcomingLevelsToDisplay = 5;
  int32_t _amountOfPreviousLevelsToDisplay = 5;
  Tables::LevelType _levelType = Tables::LevelType::GhostTower;

  // Set at run time, not by layouts.
  bool _isFresh = false;
};

// Shows the player's current level in the tower.
class BattleLevelTracker : public SceneObject {
 public:
  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields(FIELDS(_level, _mode));
  }

 protected:
  void CustomAwake() override {
    SceneObject::CustomAwake();
    FollowTables<Tables::Player>(*this, &BattleLevelTracker::RefreshLevel, true);
  }
  void CustomOnEnable() override {
    SceneObject::CustomOnEnable();
    RefreshLevel();
  }

 private:
  void RefreshLevel() const {
    _level->SetText({Services().DataRoot()->CurrentPlayer().GetLevelNo(_mode)});
  }

  Platform::Handle<TextSetter> _level;
  Tables::LevelType _mode = Tables::LevelType::GhostTower;
};

const Platform::Registered<TowerPanel, TowerMilestones, BattleLevelTracker> registered;
const PlacedOn<BattleLevelTracker> placed("ExploreTower");

}  // namespace
}  // namespace Brannick::Ui
