#include "screens/modes/arena_rows.h"

#include <algorithm>

#include "app/contract/panel_type.h"
#include "app/contract/service_locator.h"
#include "base/number_text.h"
#include "battle/setup/start/battle_data_factory.h"
#include "data/root/data_root.h"
#include "data/tables/player/battle_setup.h"
#include "data/tables/player/server_state.h"
#include "data/tables/player/social_and_shop.h"
#include "data/tables/static/game_settings.h"
#include "framework/core/engine/ostrel_image.h"
#include "model/events/arena.h"
#include "model/heroes/hero_interface.h"
#include "model/heroes/hero_template.h"
#include "model/heroes/heroes_exps.h"
#include "net/requests/event_requests.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/label.h"
#include "ui/cards/heroes/hero_card.h"
#include "ui/cards/rewards/reward_cards.h"
#include "ui/toolkit/assets/show_file.h"
#include "ui/toolkit/currencies/price.h"
#include "ui/toolkit/popups/alert_manager.h"
#include "ui/toolkit/screen/follow_tables.h"
#include "ui/toolkit/switches/multi_switch_text.h"
#include "ui/toolkit/switches/multi_switches.h"

namespace Brannick::Ui {
namespace {

// A hero of another player's team, as the server describes him.
class BattleCharacterHeroInstance final : public Model::IHeroInstance {
 public:
  static constexpr uint8_t HIGHER_QUALITY_STARS = 6;

  BattleCharacterHeroInstance(Tables::BattleCharacter row, Data::DataRoot& dataRoot)
      : _row(std::move(row)), _dataRoot(dataRoot) {}

  std::shared_ptr<Model::HeroTemplate> Template() const override {
    return _dataRoot.HeroesTemplates().GetOrDefault(static_cast<uint16_t>(_row.HeroId()), true);
  }
  uint32_t Power() const override { return _row.Power(); }
  uint32_t Atk() const override { return _row.Atk(); }
  uint32_t Def() const override { return _row.Def(); }
  uint32_t Hp() const override { return _row.Hp(); }
  uint16_t Level() const override { return _row.Level(); }
  uint8_t SkillLevel() const override { return _row.SkillLevel(); }
  bool IsLocked() const override { return false; }
  bool IsMaxAscend() const override { return true; }
  bool IsMaxPromote() const override { return true; }
  bool OnMission() const override { return true; }
  bool CanBeAscended() const override { return false; }
  bool IsInUse() const override { return false; }
  bool IsHigherQuality() const override { return Stars() >= HIGHER_QUALITY_STARS; }
  std::optional<uint64_t> InstanceId() const override { return {}; }
  uint8_t Stars() const override { return _row.Stars(); }
  uint32_t SacrificeExp() const override { return 0; }
  uint32_t SacrificeGold() const override { return 0; }
  bool IsMaxLevel() const override {
    return Level() == _dataRoot.HeroesExpsCache().GetMaxLevelForStars(Stars());
  }
  std::optional<uint8_t> TryGetPositionInTeam(int32_t teamIndex) const override {
    return teamIndex < 1 ? std::optional<uint8_t>(_row.PosX()) : std::nullopt;
  }
  bool IsPossibleAscendCandidate(bool) const override { return false; }
  void SetIsLocked(bool, ServiceLocator&) override {}
  void SetIsInUse(bool) override {}
  bool IsRecommendedToSacrifice() const override { return false; }

 private:
  const Tables::BattleCharacter _row;
  Data::DataRoot& _dataRoot;
};

struct PvpPlayerDetailsPopupConfig {
  static constexpr auto Screen = PanelType::PvpPlayerDetailsPopup;
  PlayerRankingSlotBehaviour::Position PlayerData;
};

// Shows an opponent and his team before a battle.
class PvpPlayerDetailsPopup : public PanelOf<PvpPlayerDetailsPopupConfig> {
 public:
  PvpPlayerDetailsPopup() : PanelOf({.IsFullScreen = false}) {}

  void Describe(Platform::Fields& fields) override {
    PanelOf::Describe(fields);
    fields(FIELDS(_slot, _loadingSwitch));
  }

 protected:
  void CustomAwake() override {
    PanelOf::CustomAwake();
    FollowTables<Tables::PlayerPvpRef>(
        *this, [](auto& popup) { popup.Close(); }, true);
  }
  // Shows the loading sign at first, because the old content belongs to another opponent.
  void Setup(PvpPlayerDetailsPopupConfig& config) override {
    const auto player = config.PlayerData;
    if (!player) {
      GLog::Warning("Incorrect config passed to panel setup, Panel: PvpPlayerDetailsPopup", this);
      return Close();
    }
    _loadingSwitch->SetState(true);
    Send<Net::PvpPreviewRequest>(player->PvPId())
        .Then([this, player](const FlatBuffersNetworkResponse& answer) {
          if (!answer.WasTypeUpdated<Tables::BattleSetup>()) return Close();
          _slot->Setup(player);
          _loadingSwitch->SetState(false);
        })
        .Else([this] { Close(); });
  }

 private:
  Platform::Handle<ArenaPlayerDetailedRankingSlotBehaviour> _slot;
  Platform::Handle<MultiSwitch> _loadingSwitch;
};

const Platform::Registered<ArenaPlayerRankingSlotBehaviour, ArenaPlayerDetailedRankingSlotBehaviour,
                           ArenaRewardsRankingSlotBehaviour, ArenaRankingGridCollectionSlot,
                           PvpPlayerDetailsPopup>
    registered;
const Platform::Registered<ArenaRankingGridCollection> rankings("ArenaRankingGridCollection");
const Platform::Registered<CurrentArenaPlayerSlotBehaviour> ownRow(
    "CurrentArenaPlayerSlotBehaviour");

}  // namespace

void FightInArena(int64_t opponentId) {
  SceneObject::Services().BattleDataFactory()->GoToBattlePanel(Tables::LevelType::PvP, 1, {},
                                                               {Base::ToText(opponentId)});
}

void ArenaPlayerRankingSlotBehaviour::Setup(const Position& position) {
  PlayerRankingSlotBehaviour::Setup(position);
  if (!position) return;
  Data::DataRoot& data = *Services().DataRoot();
  const auto today = data.PlayerPvpDataCache().GetOrDefault(data.WorldState().PvpDay());
  _isEnemyDefeated = today && today->IsEnemyDefeated(position->PvPId());
  _isDefeatedSwitch->SetState(position->IsCurrentPlayer() || _isEnemyDefeated);
  if (_currentPlayerUnrankedSwitch) {
    _currentPlayerUnrankedSwitch->SetState(today && position->IsCurrentPlayer() &&
                                           today->IsPlayerUnranked());
  }
  _hasEnoughCurrencySwitch->SetState(CanPay(ArenaPrice()));
  if (_mightActiveSwitch) _mightActiveSwitch->SetState(Might() > 0);
  _might->SetText(Base::ToText(Might()));
}

int64_t ArenaPlayerRankingSlotBehaviour::Might() const {
  return PlayerRankingSlotData() ? PlayerRankingSlotData()->Data().PvpDefPower() : 0;
}

void ArenaPlayerRankingSlotBehaviour::OnFightButtonClicked() {
  const Position& player = PlayerRankingSlotData();
  if (!player || player->IsCurrentPlayer() || _isEnemyDefeated) return;
  if (!CanPay(ArenaPrice(), *_notEnoughCurrencyAlert)) return;
  if (player->PvPId() != 0) GoToBattlePanel(player->PvPId());
}

void ArenaPlayerRankingSlotBehaviour::OnInfoButtonClicked() {
  const Position& player = PlayerRankingSlotData();
  if (player && !player->IsCurrentPlayer()) Open(PvpPlayerDetailsPopupConfig{player});
}

void ArenaPlayerRankingSlotBehaviour::OnEditButtonClicked() {
  const Position& player = PlayerRankingSlotData();
  if (player && player->IsCurrentPlayer()) Open(PanelType::EditDefenseTeamPanel);
}

void ArenaPlayerRankingSlotBehaviour::Describe(Platform::Fields& fields) {
  PlayerRankingSlotBehaviour::Describe(fields);
  fields(FIELDS(_might, _isDefeatedSwitch, _hasEnoughCurrencySwitch, _notEnoughCurrencyAlert));
  fields.Optional(FIELDS(_mightActiveSwitch, _currentPlayerUnrankedSwitch));
  fields.Press("OnFightButtonClicked", &ArenaPlayerRankingSlotBehaviour::OnFightButtonClicked);
  fields.Press("OnInfoButtonClicked", &ArenaPlayerRankingSlotBehaviour::OnInfoButtonClicked);
  fields.Press("OnEditButtonClicked", &ArenaPlayerRankingSlotBehaviour::OnEditButtonClicked);
}

void ArenaPlayerDetailedRankingSlotBehaviour::Setup(const Position& position) {
  ArenaPlayerRankingSlotBehaviour::Setup(position);
  Data::DataRoot& data = *Services().DataRoot();
  std::vector<HeroSlotPointer> team;
  for (const auto& defender : data.BattleSetup().Defenders()) {
    HeroSlot slot;
    slot.HeroInstance = std::make_shared<BattleCharacterHeroInstance>(defender, data);
    team.push_back(std::make_shared<HeroSlot>(std::move(slot)));
  }
  std::ranges::stable_sort(
      team, {}, [](const auto& slot) { return slot->HeroInstance->TryGetPositionInTeam(0); });
  _defenseTeamGrid->Setup(std::move(team));
}

int64_t ArenaPlayerDetailedRankingSlotBehaviour::Might() const {
  int64_t might = 0;
  for (const auto& defender : Services().DataRoot()->BattleSetup().Defenders())
    might += defender.Power();
  return might;
}

// Closes the popup before the battle opens.
void ArenaPlayerDetailedRankingSlotBehaviour::GoToBattlePanel(int64_t opponentId) {
  if (!_panel) return FightInArena(opponentId);
  _panel->PanelBehaviour::Close([opponentId](PanelInstance*) { FightInArena(opponentId); });
}

void ArenaPlayerDetailedRankingSlotBehaviour::Describe(Platform::Fields& fields) {
  ArenaPlayerRankingSlotBehaviour::Describe(fields);
  fields(FIELDS(_defenseTeamGrid));
  fields.Above(FIELDS(_panel));
}

void ArenaRewardsRankingSlotBehaviour::Setup(const Model::RewardsRankingSlotData& data) {
  const auto [first, last] = data.PlacesRange();
  _placesRange->SetState(data.IsTopInLeague());
  _placesRange->SetText(data.IsTopInLeague() ? TextSetter::Parameters{last}
                                             : TextSetter::Parameters{first, last});
  const auto image = data.ModifiedLeagueImageId();
  _leagueModificationSwitch->SetState(
      static_cast<int32_t>(image ? data.Modifier() : decltype(data.Modifier())::None));
  if (image) ShowFile(*_modifiedLeagueImage, *image);
  std::vector<Model::RewardEntrySlot> rewards = data.Rewards();
  std::ranges::reverse(rewards);  // the first reward is on the right
  ShowAllOnCards(rewards, _rewards);
}

void ArenaRewardsRankingSlotBehaviour::Describe(Platform::Fields& fields) {
  RankingSlotBehaviour::Describe(fields);
  fields(FIELDS(_placesRange, _modifiedLeagueImage, _rewards, _leagueModificationSwitch));
}

void ArenaRankingGridCollectionSlot::SetupItem(const ConfigPointer&, const ItemPointer& item) {
  if (const auto player = std::dynamic_pointer_cast<Model::PlayerRankingSlotData>(item)) {
    _slot->Setup(player);
    _contentSwitch->SetState(Content::Player);
  } else if (const auto rewards = std::dynamic_pointer_cast<Model::RewardsRankingSlotData>(item)) {
    _rewardsSlot->Setup(*rewards);
    _contentSwitch->SetState(Content::Rewards);
  } else {
    _contentSwitch->SetState(Content::None);
  }
}

void ArenaRankingGridCollectionSlot::Describe(Platform::Fields& fields) {
  BasicGridCollectionSlot::Describe(fields);
  fields(FIELDS(_slot, _rewardsSlot, _contentSwitch));
}

}  // namespace Brannick::Ui
