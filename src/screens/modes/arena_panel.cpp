#include <algorithm>

#include "app/contract/panel_behaviour.h"
#include "app/contract/service_locator.h"
#include "base/number_text.h"
#include "data/root/data_root.h"
#include "data/tables/player/player.h"
#include "data/tables/player/server_state.h"
#include "data/tables/static/game_settings.h"
#include "model/events/arena.h"
#include "model/items/currencies.h"
#include "model/player/current_player.h"
#include "model/player/player_records.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/label.h"
#include "screens/modes/arena_league_slider.h"
#include "screens/modes/arena_rows.h"
#include "ui/cards/screens.h"
#include "ui/toolkit/currencies/price.h"
#include "ui/toolkit/labels/generic_timer_behaviour.h"
#include "ui/toolkit/popups/alert_manager.h"
#include "ui/toolkit/screen/follow_tables.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

// The arena: today's ranking of the player's league. He can beat each opponent once.
class ArenaPanel : public PanelBehaviour {
 public:
  ArenaPanel() : PanelBehaviour(Brannick::PanelType::ArenaRanking) {}

  // Challenges the first opponent whom the player hasn't beaten yet.
  void OnChallengeButtonClicked() {
    if (!CanPay(ArenaPrice(), *_notEnoughCurrencyAlert)) return;
    if (_isUpdating) return;
    if (!_ranking) return Toast("T_ARENA_NO_ANSWER");
    const auto opponent = std::ranges::find_if(
        _ranking->AllPositions(), [this](const auto& position) { return IsOpen(*position); });
    if (opponent == _ranking->AllPositions().end()) return _allEnemiesDefeatedAlert->ShowAlert();
    FightInArena((*opponent)->PvPId());
  }
  void OnApplicationFocus(bool hasFocus) override {
    if (hasFocus && IsVisible()) UpdatePvpData();
  }

  void Describe(Platform::Fields& fields) override {
    PanelBehaviour::Describe(fields);
    fields(FIELDS(_slider, _timer, _energy, _grid, _playerSlot, _loading, _noLadderSwitch,
                  _canChallengeEnemyPlayerSwitch, _notEnoughCurrencyAlert,
                  _allEnemiesDefeatedAlert));
    fields.Press("OnChallengeButtonClicked", &ArenaPanel::OnChallengeButtonClicked);
  }

 protected:
  void CustomAwake() override {
    PanelBehaviour::CustomAwake();
    FollowTables<Tables::WorldState>(*this, &ArenaPanel::FollowDay, true);
  }
  void Setup() override {
    _isUpdating = false;  // may still be true if the player left before the answer came
    if (!_ranking) _slider->SetupAsUnknown();
    _canChallengeEnemyPlayerSwitch->SetState(false);
    UpdatePvpData();
  }

 private:
  static uint32_t Today() { return Services().DataRoot()->WorldState().PvpDay(); }
  // This screen may be kept and stay active while another one covers it.
  static bool IsVisible() {
    return Services().PanelsManager()->IsVisible(Brannick::PanelType::ArenaRanking);
  }

  bool IsOpen(const Model::PlayerRankingSlotData& position) const {
    return !position.IsCurrentPlayer() && position.PvPId() != 0 &&
           !_pvpData->IsEnemyDefeated(position.PvPId());
  }

  void FollowDay() {
    if (IsVisible() && Today() != _currentPvpDay) UpdatePvpData();
  }
  void UpdatePvpData() {
    if (std::exchange(_isUpdating, true)) return;
    _noLadderSwitch->SetState(false);
    _loading->SetState(true);
    Services().DataRoot()->RankingsCache().GetRanking(
        {.Type = Tables::RankingType::PvP}, Services(),
        {this,
         [this](const std::shared_ptr<Model::Ranking>& ranking) {
           _isUpdating = false;
           _loading->SetState(false);
           Show(ranking);
         }},
        true);
  }

  void Show(const std::shared_ptr<Model::Ranking>& ranking) {
    _currentPvpDay = Today();
    Data::DataRoot& data = *Services().DataRoot();
    _pvpData = data.PlayerPvpDataCache().GetOrDefault(_currentPvpDay);
    // Hides the ranking if the player's data for this day is missing, because only this data says
    // whom he has beaten.
    _ranking = _pvpData ? ranking : nullptr;
    _energy->SetText(Base::ToText(
        Services().Currencies()->GetCurrency(Model::CurrencyType::PvpEnergy).CurrentAmount()));
    const bool isAnyOpen =
        _ranking && std::ranges::any_of(_ranking->AllPositions(),
                                        [this](const auto& position) { return IsOpen(*position); });
    _canChallengeEnemyPlayerSwitch->SetState(isAnyOpen && CanPay(ArenaPrice()));
    _noLadderSwitch->SetState(!_ranking);
    if (!_ranking) {
      _grid->Clear();
      return _slider->SetupAsUnknown();
    }
    _timer->SetTimer(static_cast<double>(data.CurrentPlayer().Get().NextDailyJobsTs()));
    const auto league = data.PvpLeagueTemplatesCache().GetOrDefault(ranking->PvpLeague(), true);
    _slider->Setup(LeagueOfNewestReward(league));
    _grid->Setup(Rows(*ranking, league));
    _playerSlot->Setup(ranking, *_grid->Grid());
    // If the player is already in a battle, he sees his rewards when he comes back.
    if (IsVisible()) PresentAwaitingRewards(league);
  }

  // Puts a row with the rewards before each range of places.
  static ArenaRankingGridCollection::Items Rows(const Model::Ranking& ranking,
                                                const ArenaLeagueSlider::League& league) {
    ArenaRankingGridCollection::Items rows;
    const auto& ranges = league->RankingRewardRanges();
    size_t range = 0;
    for (const auto& position : ranking.AllPositions()) {
      for (; range < ranges.size() &&
             ranges[range].PlaceMin() <= static_cast<uint32_t>(position->Index());
           ++range) {
        rows.push_back(std::make_shared<Model::RewardsRankingSlotData>(
            Model::RewardsRankingSlotData::ForRange(league, static_cast<int32_t>(range))));
      }
      rows.push_back(position);
    }
    return rows;
  }

  static std::vector<std::shared_ptr<Model::PlayerAwaitingReward>> AwaitingRewards() {
    auto rewards =
        Services().DataRoot()->AwaitingRewardsCache().GetAll(Model::AwaitingRewardsType::PvP);
    std::ranges::stable_sort(rewards, {}, [](const auto& reward) { return reward->PvpDay(); });
    return rewards;
  }
  // While the player has unclaimed rewards, he sees the league in which he won the newest one.
  static ArenaLeagueSlider::League LeagueOfNewestReward(const ArenaLeagueSlider::League& current) {
    const auto rewards = AwaitingRewards();
    if (rewards.empty()) return current;
    const auto league = Services().DataRoot()->PvpLeagueTemplatesCache().GetOrDefault(
        rewards.back()->PvpLeague(), true);
    return league->Type() == Tables::PvpLeague::None ? current : league;
  }
  // Shows the unclaimed rewards one after the other, the oldest first.
  void PresentAwaitingRewards(const ArenaLeagueSlider::League& league) {
    const auto rewards = AwaitingRewards();
    if (rewards.empty()) return _slider->SlideToTier(league);
    Open({Brannick::PanelType::ArenaAwaitingRewardsPopup,
          AwaitingRewardsPopupConfig{rewards.front(), {this, [this, league](const auto&) {
                                                         PresentAwaitingRewards(league);
                                                       }}}});
  }

  Platform::Handle<ArenaLeagueSlider> _slider;
  Platform::Handle<GenericTimerBehaviour> _timer;
  Platform::Handle<Platform::Label> _energy;
  Platform::Handle<ArenaRankingGridCollection> _grid;
  Platform::Handle<CurrentArenaPlayerSlotBehaviour> _playerSlot;
  Platform::Handle<MultiSwitch> _loading;
  Platform::Handle<MultiSwitch> _noLadderSwitch;
  Platform::Handle<MultiSwitch> _canChallengeEnemyPlayerSwitch;
  Platform::Handle<ShowLocalizedAlertBehaviour> _notEnoughCurrencyAlert;
  Platform::Handle<ShowLocalizedAlertBehaviour> _allEnemiesDefeatedAlert;

  // Set at run time, not by layouts.
  std::shared_ptr<Model::Ranking> _ranking;
  std::shared_ptr<Model::PlayerPvpData> _pvpData;
  uint32_t _currentPvpDay = 0;
  bool _isUpdating = false;
};

const Platform::Registered<ArenaPanel> registered;

}  // namespace
}  // namespace Brannick::Ui
