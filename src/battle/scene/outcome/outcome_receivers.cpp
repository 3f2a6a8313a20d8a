#include <algorithm>
#include <memory>

#include "app/contract/panel_type.h"
#include "app/contract/service_locator.h"
#include "battle/engine/core/battle_commands.h"
#include "battle/scene/collectables/collectables.h"
#include "battle/scene/enemies/enemies_heroes.h"
#include "battle/scene/grid/grid_projectiles.h"
#include "battle/scene/playback/command_receiver.h"
#include "battle/scene/players/player_heroes.h"
#include "battle/scene/screen/battle_part.h"
#include "battle/scene/screen/battle_timer.h"
#include "battle/scene/screen/vantic_game_controller.h"
#include "battle/scene/skills/vantic_skills_manager.h"
#include "battle/setup/records/battle_game_config.h"
#include "battle/setup/records/outcome_config.h"
#include "data/root/data_root.h"
#include "data/tables/player/rewards.h"
#include "data/tables/static/game_settings.h"
#include "model/levels/levels.h"
#include "model/player/current_player.h"
#include "platform/fields/class_info.h"
#include "ui/toolkit/banners/quest_progress_notification_manager.h"

namespace Brannick::BattleScene {
namespace {

// Ends the battle on the screen. Disables the buttons, stops the timer, and opens the outcome
// screen when the whole battle has been played back.
template <class TCommand>
class VanticBattleOutcomeCommandReceiver : public VanticCommandReceiverBase<TCommand>,
                                           public IBattlePart {
 public:
  void Init(BattleScene::VanticGameController& controller) override;
  void ReturnToPool() override;
  void Describe(Platform::Fields& fields) override;

 protected:
  using ConfigPointer = std::shared_ptr<Setup::BattleOutcomePanelConfig>;

  bool IsInterestedInCommand(const TCommand& /*command*/) const override { return true; }
  void DoAfterCommandExecutionConfirmed(const TCommand& command) override;
  // Whether all animations of both sides have ended.
  bool IsAtRest() const;
  void FreezeBattle() const;
  ConfigPointer GetConfig() const;
  // Whether this is a campaign battle without rewards. Campaign levels only give them for the first
  // victory.
  bool BroughtNoReward() const;
  virtual PanelType GetPanelType() const = 0;

  BattleScene::VanticGameController& Controller() const { return *_controller; }
  void SetConfig(ConfigPointer config) { _config = std::move(config); }

 private:
  Platform::Routine ShowPanel();

  float _delayBeforeShowPanel = 0.5F;

  // Set at run time, not by layouts.
  BattleScene::VanticGameController* _controller = nullptr;
  ConfigPointer _config;
  // the highest campaign level that had been rewarded when the battle began
  uint16_t _lastRewardNo = 0;
};

// Reports a victory at once. The victory screen shows the rewards in the server's answer.
class VanticWinCommandReceiver : public VanticBattleOutcomeCommandReceiver<Battle::CommandWin> {
 protected:
  Platform::Routine DoCommand(Battle::Ref<const Battle::CommandWin> command) override;
  PanelType GetPanelType() const override;

 private:
  void AddRewards(Setup::BattleOutcomePanelConfig& config) const;

  // Set at run time, not by layouts.
  bool _awaitingServerResponse = false;
  bool _hasRewards = false;
};

// A defeat is only reported when the player leaves, because he may revive his team.
class VanticLoseCommandReceiver : public VanticBattleOutcomeCommandReceiver<Battle::CommandLose> {
 public:
  void Init(BattleScene::VanticGameController& controller) override;

 protected:
  Platform::Routine DoCommand(Battle::Ref<const Battle::CommandLose> command) override;
  PanelType GetPanelType() const override { return PanelType::BattleDefeat; }

 private:
  // The first revive has a fixed price. After that, the server sets the price.
  void SetReviveCost(Setup::BattleOutcomePanelConfig& config);

  // Set at run time, not by layouts.
  bool _isFirstDefeat = true;
};

const Platform::Registered<VanticWinCommandReceiver, VanticLoseCommandReceiver> registered;

}  // namespace

template <class TCommand>
void VanticBattleOutcomeCommandReceiver<TCommand>::Describe(Platform::Fields& fields) {
  VanticCommandReceiverBase<TCommand>::Describe(fields);
  fields(FIELDS(_delayBeforeShowPanel));
}

template <class TCommand>
void VanticBattleOutcomeCommandReceiver<TCommand>::Init(
    BattleScene::VanticGameController& controller) {
  _controller = &controller;
  _config = nullptr;
  _lastRewardNo = this->Services().DataRoot()->CurrentPlayer().Get().NoCampaignReward();
  VanticCommandReceiverBase<TCommand>::Init(controller.VanticCommandsManager());
}

template <class TCommand>
void VanticBattleOutcomeCommandReceiver<TCommand>::ReturnToPool() {
  this->StopRoutines();
  _controller = nullptr;
}

template <class TCommand>
void VanticBattleOutcomeCommandReceiver<TCommand>::FreezeBattle() const {
  _controller->SetButtonsActive(false);
  BattleTimer(*_controller).StopTimer();
}

template <class TCommand>
bool VanticBattleOutcomeCommandReceiver<TCommand>::IsAtRest() const {
  return !_controller->GridProjectiles().AreAnyFlying() &&
         !_controller->SkillsManager().IsPlayingSkills() &&
         !_controller->VanticCommandsManager().IsPlayingInternalCommands() &&
         !_controller->VanticEnemiesHeroes().IsAnyHeroPlayingDeathAnimation() &&
         !_controller->VanticPlayerHeroes().IsAnyHeroPlayingDeathAnimation();
}

template <class TCommand>
bool VanticBattleOutcomeCommandReceiver<TCommand>::BroughtNoReward() const {
  return _controller->VanticBattleGameConfig().LevelType == Tables::LevelType::Campaign &&
         this->Services().DataRoot()->CurrentPlayer().Get().NoCampaignReward() == _lastRewardNo;
}

// Returns the configuration of the outcome screen, with the rewards that the level offers.
template <class TCommand>
typename VanticBattleOutcomeCommandReceiver<TCommand>::ConfigPointer
VanticBattleOutcomeCommandReceiver<TCommand>::GetConfig() const {
  const auto& battle = _controller->VanticBattleGameConfig();
  Data::DataRoot& data = *this->Services().DataRoot();
  auto config = std::make_shared<Setup::BattleOutcomePanelConfig>();
  config->BattlePanel = _controller->BattlePanel();
  config->LevelNo = battle.LevelNo;
  const auto level = data.Levels().TryGetLevel(battle.LevelType, battle.LevelNo);
  if (level && level->HasGuaranteedRewards()) {
    config->RewardItems = level->GetGuaranteedRewards();
    config->ForceCacheRewards = true;
  } else if (level) {
    const auto items = level->GetPossibleItems();
    for (auto item = items.rbegin(); item != items.rend(); ++item)
      config->RewardItems.push_back(Model::RewardEntrySlot::From(*item));
  }
  std::erase_if(config->RewardItems, [](const auto& reward) { return !reward.HasReward(); });
  if (BroughtNoReward()) config->RewardItems.clear();
  return config;
}

template <class TCommand>
void VanticBattleOutcomeCommandReceiver<TCommand>::DoAfterCommandExecutionConfirmed(
    const TCommand&) {
  this->StartRoutine(ShowPanel());
}

template <class TCommand>
Platform::Routine VanticBattleOutcomeCommandReceiver<TCommand>::ShowPanel() {
  co_await Platform::WaitWhile(
      [this] { return _controller->VanticCommandsManager().IsPlayingCommands() || !IsAtRest(); });
  co_await Platform::WaitSeconds(_delayBeforeShowPanel);
  this->Open({GetPanelType(), *_config},
             {.OnLoaded = [](PanelInstance*) { Ui::SetQuestBannersActive(true); }});
}

Platform::Routine VanticWinCommandReceiver::DoCommand(
    Battle::Ref<const Battle::CommandWin> /*command*/) {
  FreezeBattle();
  co_await Platform::NextFrame();
  // Shots and skills that are still flying may kill enemies. Waits for them, because the report to
  // the server includes these deaths.
  co_await Platform::WaitWhile([this] { return !IsAtRest(); });
  const auto& request = Controller().VanticBattleGameConfig().BattleEndWinProviderRequest;
  _hasRewards = false;
  if (request) {
    _awaitingServerResponse = true;
    Send(request->GetRequest())
        .Then([this](const FlatBuffersNetworkResponse& answer) {
          _hasRewards = answer.WasTypeUpdated<Tables::Rewards>();
        })
        .Finally([this] { _awaitingServerResponse = false; });
    co_await Platform::WaitWhile([this] { return _awaitingServerResponse; });
  }
  auto config = GetConfig();
  AddRewards(*config);
  SetConfig(std::move(config));
}

PanelType VanticWinCommandReceiver::GetPanelType() const {
  const auto type = Controller().VanticBattleGameConfig().LevelType;
  const bool isBestScore =
      type == Tables::LevelType::EventBestScore || type == Tables::LevelType::NewbieEventBestScore;
  return isBestScore ? PanelType::BestScoreEventVictory : PanelType::BattleVictory;
}

// Adds the rewards that the server has sent for this victory. If it has sent none, the data root
// may still have the rewards of an earlier answer, which are ignored.
void VanticWinCommandReceiver::AddRewards(Setup::BattleOutcomePanelConfig& config) const {
  auto& data = *Services().DataRoot();
  if (_hasRewards && (!config.RewardItems.empty() || config.ForceCacheRewards)) {
    for (const auto& entry : data.Table<Tables::Rewards>().Collection()) {
      auto reward = Model::RewardEntrySlot::From(entry, data);
      if (reward.HasReward() && reward.TruncatedHeroId == 0) {
        config.RewardedItems.push_back(std::move(reward));
      }
    }
  }
  for (auto& reward : CustomRewards(Controller()))
    if (reward.HasReward()) config.RewardedItems.push_back(std::move(reward));
}

void VanticLoseCommandReceiver::Init(BattleScene::VanticGameController& controller) {
  VanticBattleOutcomeCommandReceiver::Init(controller);
  _isFirstDefeat = true;
}

Platform::Routine VanticLoseCommandReceiver::DoCommand(
    Battle::Ref<const Battle::CommandLose> /*command*/) {
  FreezeBattle();
  co_await Platform::NextFrame();
  auto config = GetConfig();
  for (auto& reward : CustomRewards(Controller()))
    config->RewardItems.push_back(std::move(reward));
  const auto& battle = Controller().Config();
  config->ShowReviveButton = battle->CanUseReviveAfterDefeat;
  if (battle->BattleEndLoseProviderRequest) {
    config->LostBattleEndRequestProvider = std::shared_ptr<Setup::IBattleNetworkRequestProvider>(
        battle, battle->BattleEndLoseProviderRequest.get());
  }
  SetReviveCost(*config);
  SetConfig(std::move(config));
}

void VanticLoseCommandReceiver::SetReviveCost(Setup::BattleOutcomePanelConfig& config) {
  auto& data = *Services().DataRoot();
  config.ReviveCost = std::exchange(_isFirstDefeat, false)
                          ? data.GameSettings().GameSettingsCampaignReviveCost()
                          : data.Table<Tables::NextReviveCost>().Cost();
}

}  // namespace Brannick::BattleScene
