#include "battle/scene/outcome/outcome_panels.h"

#include <algorithm>
#include <span>

#include "app/contract/alerts.h"
#include "app/contract/main_screen.h"
#include "app/contract/service_locator.h"
#include "app/contract/sounds.h"
#include "battle/combat/heroes/battle_player_heroes.h"
#include "battle/engine/controllers/enemies_waves.h"
#include "battle/engine/controllers/game_config.h"
#include "battle/scene/collectables/collectables.h"
#include "battle/scene/outcome/outcome_entrance.h"
#include "battle/scene/screen/battle_panel.h"
#include "battle/scene/screen/battle_timer.h"
#include "battle/scene/screen/vantic_game_controller.h"
#include "battle/setup/records/battle_game_config.h"
#include "battle/setup/start/battle_data_factory.h"
#include "data/root/data_root.h"
#include "data/tables/player/inventory.h"
#include "data/tables/player/rankings.h"
#include "data/tables/static/game_settings.h"
#include "framework/core/engine/ostrel_image.h"
#include "model/heroes/collection_manager.h"
#include "model/heroes/hero_template.h"
#include "model/heroes/heroes_teams.h"
#include "model/items/item_template.h"
#include "model/offers/offer_templates.h"
#include "model/player/current_player_services.h"
#include "model/texts/string_formatter.h"
#include "net/requests/battle_requests.h"
#include "platform/animation/tweens.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/frame/runtime.h"
#include "platform/ui/label.h"
#include "platform/ui/rect_transform.h"
#include "ui/cards/rewards/new_hero_rewards.h"
#include "ui/cards/screens.h"
#include "ui/cards/upwards.h"
#include "ui/toolkit/assets/show_file.h"
#include "ui/toolkit/banners/quest_progress_notification_manager.h"
#include "ui/toolkit/heroes/hero_skeleton_graphic_loader.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/lists/loop_grid.h"
#include "ui/toolkit/screen/follow_tables.h"
#include "ui/toolkit/scrolling/scroll_rect_ex.h"
#include "ui/toolkit/switches/multi_switch.h"
#include "ui/toolkit/tutorials/tutorial_tag.h"

namespace Brannick::BattleScene {
namespace {

const Platform::Registered<BattleFigures, VictoryScene, RewardEntryAnimationController,
                           BattleVictoryPanel, EventBestScoreVictoryPanel, BattleDefeatPanel>
    registered;

VanticGameController* ControllerOf(const Setup::BattleOutcomePanelConfig& config) {
  auto* const panel = dynamic_cast<BattlePanel*>(config.BattlePanel.Get());
  return panel && panel->VanticGameController().Config() ? &panel->VanticGameController() : nullptr;
}

template <class Heroes>
std::vector<uint16_t> IdsOf(const VanticGameController& controller, const Heroes& heroes) {
  std::vector<uint16_t> ids;
  for (Battle::IBattleHero* const hero : heroes) {
    const auto* const data = controller.VanticBattleGameConfig().BattleHeroesData.Find(hero);
    if (data) ids.push_back(data->HeroId != 0 ? data->HeroId : data->EnemyId);
  }
  return ids;
}

std::vector<uint16_t> Team(const VanticGameController& controller) {
  return IdsOf(controller, controller.GameConfig().BattlePlayerHeroes().Heroes());
}

}  // namespace

void BattleFigures::Show(const std::vector<uint16_t>& ids, bool areEnemies) {
  _count = std::min(ids.size(), _figures.size());
  float left = 1;
  float right = 0;
  for (size_t i = 0; i < _figures.size(); ++i) {
    const bool isShown = i < ids.size();
    _figures[i]->Object().SetActive(isShown);
    if (!isShown) continue;
    const float x = _figures[i]->Transform().AsRectangle()->AnchorMin().X;
    left = std::min(left, x);
    right = std::max(right, x);
    if (areEnemies) {
      _figures[i]->LoadEnemy(ids[i], nullptr);
    } else {
      _figures[i]->LoadHero(ids[i], nullptr);
    }
  }
  // Centres the visible figures.
  Platform::RectTransform& own = *Transform().AsRectangle();
  const float offset = _count == 0 ? 0 : (1 - left - right) / 2 * own.Width();
  own.SetAnchoredPosition({offset, own.AnchoredPosition().Y});
}

bool BattleFigures::AreThere() const {
  const bool hasLandscape =
      _landscape->Sprite() ? _landscape->Alpha() >= 1 : _landscape->IsVisible();
  const auto figures = std::span(_figures).first(_count);
  return hasLandscape &&
         std::ranges::all_of(figures, [](const auto& figure) { return figure->HasAppeared(); });
}

void BattleFigures::OnLateUpdate() {
  SceneObject::OnLateUpdate();
  if (!_above) return;
  const Platform::RectTransform& own = *Transform().AsRectangle();
  // Uses the height of `_above` without its scale, because `_above` is enlarged while it appears.
  const float edge = own.Parent()->ToLocal(_above->Position()).Y - _above->Height() / 2;
  const float room = edge - own.LocalPosition().Y;
  const float scale = std::clamp(room / own.Height(), 0.5F, 1.0F);
  if (scale != own.LocalScale().X) Transform().SetLocalScale({scale, scale, 1});
}

void BattleFigures::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_figures, _landscape));
}

void VictoryScene::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_team));
}

void RewardEntryAnimationController::StartAnimation(const Ui::RewardEntryGridCollection& grid) {
  Ui::ScrollRectEx& list = grid.Grid()->Scroll();
  list.SetNormalizedPosition(1, Platform::Axis::Vertical);
  Rewards rewards;
  for (Platform::GameObject* const object : grid.Grid()->Elements()) {
    auto* const reward = object->GetInChildren<Ui::RewardEntryBehaviour>();
    if (!reward) continue;
    reward->HoldAnimation();
    reward->Transform().SetLocalScale({0, 0, 1});
    rewards.emplace_back(reward);
  }
  _isPlaying = true;
  _isSkipped = false;
  StopRoutines();
  StartRoutine(PlayRewards(std::move(rewards), &list));
}

void RewardEntryAnimationController::Skip() {
  _isSkipped = true;
}

Platform::Routine RewardEntryAnimationController::PlayRewards(
    Rewards rewards, Platform::Handle<Ui::ScrollRectEx> list) {
  for (const auto& reward : rewards) {
    if (!reward) continue;
    reward->Transform().SetLocalScale({1, 1, 1});
    PlaySound(Sounds::Item);
    _isRewardComing = true;
    reward->PlayAnimation({this, [this] { _isRewardComing = false; }});
    co_await Platform::WaitUntil([this] { return !_isRewardComing || _isSkipped; });
  }
  // Scrolls down to the last rewards, which are the heroes.
  constexpr auto vertical = Platform::Axis::Vertical;
  constexpr float kAtEnd = 0.01F;  // in units; a list hardly ever stops at its exact end
  while (list && !list->IsDragged()) {
    const float hidden = list->ContentBounds().Height - list->ViewBounds().Height;
    const float left = list->NormalizedPosition(vertical) * hidden;
    if (!(left > kAtEnd)) break;
    const float distance = _scrollSpeed * Platform::Runtime::Current().Time().DeltaTime;
    list->SetNormalizedPosition(std::max(left - distance, 0.0F) / hidden, vertical);
    co_await Platform::NextFrame();
  }
  _isPlaying = false;
}

void RewardEntryAnimationController::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_scrollSpeed));
}

void BattleVictoryPanel::Setup(Setup::BattleOutcomePanelConfig& config) {
  _contentShown = false;
  _contentActivationSwitch->SetState(false);
  std::vector<uint16_t> team;
  if (const auto* const controller = ControllerOf(config)) {
    team = Team(*controller);
  } else {
    for (auto& slot : Services().DataRoot()->HeroesTeams().GetTeam(1).Slots())
      if (slot.HasHero()) team.push_back(slot.Hero()->Template()->Data().Id());
  }
  _scene->Team().ShowHeroes(team);
  _rewards = config.RewardedItems;
  // The area for the rewards gets its final size before they are shown, because the figures of the
  // team stand on its upper edge.
  _hasRewardsSwitch->SetState(!_rewards.empty());
  _rewardsItemsGrid->FitFrame(static_cast<int>(_rewards.size()));
  for (const Model::RewardEntrySlot& reward : _rewards) {
    const auto item = Services().DataRoot()->ItemsTemplates().Find(reward.ItemTemplateId);
    if (item) Ui::PreloadFile(item->Data().File());
  }
  StartRoutine(PlayShow());
}

Platform::Routine BattleVictoryPanel::PlayShow() {
  Platform::Routine entrance = _entrance->Play(&_scene->Team(), std::string(Sounds::Victory));
  co_await entrance;
  ShowContent();
}

// Shows the rewards, with the heroes at the end.
void BattleVictoryPanel::ShowContent() {
  _contentShown = true;
  _contentActivationSwitch->SetState(true);
  std::ranges::stable_partition(_rewards,
                                [](const auto& reward) { return reward.HeroTemplateId == 0; });
  const Model::CollectionManager& collection = Services().CurrentPlayer()->CollectionManager();
  _newHeroReward = std::ranges::any_of(_rewards, [&](const auto& reward) {
    return reward.HeroTemplateId != 0 && collection.IsNewHero(reward.HeroTemplateId);
  });
  _rewardsItemsGrid->Setup(Ui::RewardItems(_rewards));
  _rewardsAnimation->StartAnimation(*_rewardsItemsGrid);
}

// While a new hero is still to be revealed, a click doesn't close the screen. It shows him and all
// rewards at once.
void BattleVictoryPanel::OnNextButtonClick() {
  if (!_contentShown || _newHeroRewardsPopupOpener->Opened()) return;
  const bool isHeroToCome = _newHeroReward && _rewardsAnimation->IsPlaying();
  if (isHeroToCome || _newHeroRewardsPopupOpener->IsRevealing()) {
    _rewardsAnimation->Skip();
    _newHeroRewardsPopupOpener->SkipWaiting();
    return;
  }
  const Platform::Handle<PanelBehaviour> battle = OpenedWith().BattlePanel;
  if (_tutorialTag) _tutorialTag->OnClick();
  Close();
  if (battle) battle->Close();
}

void BattleVictoryPanel::Describe(Platform::Fields& fields) {
  PanelOf::Describe(fields);
  fields(FIELDS(_rewardsItemsGrid, _rewardsAnimation, _contentActivationSwitch, _hasRewardsSwitch,
                _scene));
  fields.Optional(FIELDS(_tutorialTag));
  fields.SameObject(FIELDS(_newHeroRewardsPopupOpener, _entrance));
  fields.Press("Next", &BattleVictoryPanel::OnNextButtonClick);
}

void EventBestScoreVictoryPanel::Setup(Setup::BattleOutcomePanelConfig& config) {
  BattleVictoryPanel::Setup(config);
  _stageSetter->SetText({config.LevelNo % 100});
  const auto score = Services().DataRoot()->Table<Tables::BattleBestScoreDetails>();
  const auto show = [](const auto& label, uint64_t value, std::string_view sign) {
    const auto text = Model::StringFormatter::FormatLongNumber(static_cast<int64_t>(value));
    label->SetText(value == 0 ? "-" : std::string(sign) + text);
  };
  show(_winLabel, score.Win(), "");
  show(_timeLabel, score.Time(), "");
  show(_movesLabel, score.Moves(), "");
  show(_healthLabel, score.Health(), "");
  show(_reviveLabel, score.RevivePenalty(), "-");
  const auto total = static_cast<int64_t>(score.Win() + score.Health() + score.Moves() +
                                          score.Time() - score.RevivePenalty());
  _totalScore->SetText(Model::StringFormatter::FormatLongNumber(total));
}

void EventBestScoreVictoryPanel::Describe(Platform::Fields& fields) {
  BattleVictoryPanel::Describe(fields);
  fields(FIELDS(_stageSetter, _winLabel, _timeLabel, _movesLabel, _healthLabel, _reviveLabel,
                _totalScore));
}

VanticGameController* BattleDefeatPanel::BattleController() {
  return ControllerOf(OpenedWith());
}

void BattleDefeatPanel::CustomAwake() {
  PanelOf::CustomAwake();
  // Updates the revive button when the player's items change, because he may buy gems on this
  // screen and then be able to pay.
  Ui::FollowTables<Tables::PlayerItemRef>(*this, &BattleDefeatPanel::ShowWhetherPayable, true);
}

void BattleDefeatPanel::ShowWhetherPayable() {
  _reviveButton->SetLook(Ui::LookOfPrice(RevivePrice()));
}

Ui::Price BattleDefeatPanel::RevivePrice() {
  return {OpenedWith().ReviveCost, Model::CurrencyType::Gems};
}

void BattleDefeatPanel::Setup(Setup::BattleOutcomePanelConfig& config) {
  _isWaiting = false;
  _isDone = false;
  _contentShown = false;
  _contentActivationSwitch->SetState(false);
  _reviveButtonVisibilitySwitch->SetState(config.ShowReviveButton);
  auto* const controller = ControllerOf(config);
  const bool hasFallen = controller && controller->GameConfig().BattlePlayerHeroes().IsAllDied();
  _areMovesOverSwitch->SetState(controller && !hasFallen);
  _areMovesCountedSwitch->SetState(controller && controller->GameConfig().AsGoals());
  const auto& settings = Services().DataRoot()->GameSettings();
  _reviveInformation->SetText(
      {settings.GameSettingsCamapignReviveHpPct(), settings.BattleMovesToAddOnContinue()});
  _reviveText->SetText({config.ReviveCost});
  ShowWhetherPayable();
  if (controller) {
    // Shows the enemies that are still alive, so that the player sees how close he was to victory.
    const auto opponents =
        IdsOf(*controller, controller->GameConfig().EnemiesWaves().CurrentWave().GetAliveHeroes());
    const bool areHeroes = controller->VanticBattleGameConfig().LevelType == Tables::LevelType::PvP;
    areHeroes ? _enemies->ShowHeroes(opponents) : _enemies->ShowEnemies(opponents);
    const auto team = Team(*controller);
    for (size_t i = 0; i < _portraits.size(); ++i) {
      _heroes[i]->SetActive(i < team.size());
      if (i >= team.size()) continue;
      const auto hero = Services().DataRoot()->HeroesTemplates().GetOrDefault(team[i], true);
      _portraits[i]->LoadAssetAsync(*Services().AssetsLoader(), hero->Data().AvatarFile());
    }
  }
  _hasRewardsSwitch->SetState(!config.RewardItems.empty());
  _rewardItemsGrid->Setup(Ui::RewardItems(config.RewardItems));
  StartRoutine(PlayShow());
}

Platform::Routine BattleDefeatPanel::PlayShow() {
  Platform::Routine entrance = _entrance->Play(_enemies, std::string(Sounds::Defeat));
  co_await entrance;
  ShowContent();
}

void BattleDefeatPanel::ShowContent() {
  _contentShown = true;
  _contentActivationSwitch->SetState(true);
}

bool BattleDefeatPanel::CanAffordRevive() {
  return Ui::CanPay(RevivePrice());
}

void BattleDefeatPanel::OnReviveButtonClick() {
  if (_isWaiting || !OpenedWith().ShowReviveButton) return;
  if (!CanAffordRevive()) return OfferGems();
  if (!OpenedWith().LostBattleEndRequestProvider) return Revive();
  _isWaiting = true;
  Ui::SetQuestBannersActive(false);
  // If the server refuses, the player has already been told why, and stays on this screen.
  Send<Net::ReviveAfterCampaignBattleLostRequest>().Then([this] { Revive(); }).Finally([this] {
    _isWaiting = false;
  });
}

void BattleDefeatPanel::OfferGems() {
  auto& data = *Services().DataRoot();
  const uint32_t chainId = data.GameSettings().ReviveOffersChainId();
  if (data.OfferSectionsCache().GetOrDefault(chainId, false)->Data().ID() == 0) {
    return Toast("T_NOT_ENOUGH_GEMS");
  }
  Open(Ui::OffersChainPopupConfig{
      .ChainId = chainId, .OnOfferBoughtOverride = {this, &BattleDefeatPanel::OnGemsBought}});
}

void BattleDefeatPanel::OnGemsBought() {
  if (CanAffordRevive()) OnReviveButtonClick();
}

void BattleDefeatPanel::Revive() {
  auto* const controller = BattleController();
  if (!controller) return Close();
  const auto& settings = Services().DataRoot()->GameSettings();
  const auto battle = controller->Config();
  // The battle's timer continues.
  BattleTimer(*controller).StartTimer({battle, &battle->TimerData});
  controller->ReviveAll(settings.GameSettingsCamapignReviveHpPct());
  Close();
}

void BattleDefeatPanel::OnLeaveButtonClick() {
  if (std::exchange(_isWaiting, true)) return;
  const auto& provider = OpenedWith().LostBattleEndRequestProvider;
  if (!provider) return LeaveBattle();
  Send(provider->GetRequest()).Finally([this] { LeaveBattle(); });
}

void BattleDefeatPanel::LeaveBattle() {
  const Platform::Handle<PanelBehaviour> battle = OpenedWith().BattlePanel;
  _isDone = true;
  Close();
  if (battle) battle->Close();
}

void BattleDefeatPanel::OnSystemBackButtonPressed() {
  if (_contentShown && AcceptsSystemBackButton()) OnLeaveButtonClick();
}

void BattleDefeatPanel::OnCircleClick(int32_t possibility) {
  if (std::exchange(_isWaiting, true)) return;
  _isDone = true;
  switch (static_cast<Possibility>(possibility)) {
    case Possibility::AdjustTeam:
      LeaveBattle();
      return Services().BattleDataFactory()->GoToLastBattlePanel();
    case Possibility::Upgrade:
      return Ui::OpenHeroesInUpgradeMode();
    case Possibility::SummonHeroes:
      return Open(MainScreenTabToOpenSetupConfig{MainScreenType::Summon});
  }
}

void BattleDefeatPanel::Describe(Platform::Fields& fields) {
  PanelOf::Describe(fields);
  fields(FIELDS(_rewardItemsGrid, _reviveText, _reviveButton, _reviveInformation,
                _contentActivationSwitch, _hasRewardsSwitch, _reviveButtonVisibilitySwitch,
                _areMovesOverSwitch, _areMovesCountedSwitch, _enemies, _heroes, _portraits));
  fields.SameObject(FIELDS(_entrance));
  fields.Press("OnReviveButtonClick", &BattleDefeatPanel::OnReviveButtonClick);
  fields.Press("OnLeaveButtonClick", &BattleDefeatPanel::OnLeaveButtonClick);
  fields.Call("OnCircleClick", &BattleDefeatPanel::OnCircleClick);
}

}  // namespace Brannick::BattleScene
