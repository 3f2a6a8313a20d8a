#pragma once

#include <memory>

#include "battle/engine/core/battle_commands.h"
#include "battle/scene/playback/command_receiver.h"
#include "battle/scene/screen/battle_part.h"
#include "battle/setup/records/outcome_config.h"

namespace Brannick::BattleScene {

// Ends the battle on the screen: nothing can be pressed any more, the timer stands still, and when
// all has been played the outcome's screen opens.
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
  // Nothing moves on either side any more.
  bool IsAtRest() const;
  void FreezeBattle() const;
  ConfigPointer GetConfig() const;
  // Levels of the campaign pay once, when they are won.
  bool HasPaidBefore() const;
  virtual PanelType GetPanelType() const = 0;

  BattleScene::VanticGameController& Controller() const { return *_controller; }
  void SetConfig(ConfigPointer config) { _config = std::move(config); }

 private:
  Platform::Routine ShowPanel();

  float _delayBeforeShowPanel = 0.5F;

  // At run time.
  BattleScene::VanticGameController* _controller = nullptr;
  ConfigPointer _config;
  uint16_t _lastRewardNo = 0;  // the last campaign level that has paid
};

// A victory is reported at once; its screen shows what the answer brought.
class VanticWinCommandReceiver : public VanticBattleOutcomeCommandReceiver<Battle::CommandWin> {
 protected:
  Platform::Routine DoCommand(Battle::Ref<const Battle::CommandWin> command) override;
  PanelType GetPanelType() const override;

 private:
  void AddRewards(Setup::BattleOutcomePanelConfig& config) const;

  // At run time.
  bool _awaitingServerResponse = false;
  bool _hasRewards = false;
};

// A defeat is only reported when the player leaves: he may revive his team.
class VanticLoseCommandReceiver : public VanticBattleOutcomeCommandReceiver<Battle::CommandLose> {
 public:
  void Init(BattleScene::VanticGameController& controller) override;

 protected:
  Platform::Routine DoCommand(Battle::Ref<const Battle::CommandLose> command) override;
  PanelType GetPanelType() const override { return PanelType::BattleDefeat; }

 private:
  // The first defeat has its own price; then the server says it.
  void SetReviveCost(Setup::BattleOutcomePanelConfig& config);

  // At run time.
  bool _isFirstDefeat = true;
};

}  // namespace Brannick::BattleScene
