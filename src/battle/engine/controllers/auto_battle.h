#pragma once

#include <cstdint>
#include <utility>

#include "battle/engine/core/forward.h"

namespace Brannick::Core::Battle {

class IAutoBattleController {
 public:
  virtual std::int32_t UniqueId() const = 0;
  // Whether the player can't act while this controller is in use.
  virtual bool BlockAllActions() const = 0;
  virtual Ref<CommandList> PlayAutoAttack(GameControllerBase& gameController) = 0;

 protected:
  ~IAutoBattleController() = default;
};

// Makes all moves of the player: the skills that are ready, then taps.
class AutoBattleController final : public IAutoBattleController {
 public:
  AutoBattleController(BattleGrid& grid, BattlePlayerHeroes& playerHeroes)
      : _grid(grid), _playerHeroes(playerHeroes) {}

  std::int32_t UniqueId() const override { return 0; }
  bool BlockAllActions() const override { return true; }
  Ref<CommandList> PlayAutoAttack(GameControllerBase& gameController) override;

 private:
  Ref<CommandList> UseGridAttack(GameControllerBase& gameController) const;
  // Returns the slot of the first bomb with the highest priority, or null if no bomb can be tapped.
  const Slot* FindBestBomb() const;
  // Returns the first slot that can be tapped in the largest colour group, or null.
  const Slot* FindLargestGroup() const;

  BattleGrid& _grid;
  BattlePlayerHeroes& _playerHeroes;
};

// Uses skills as soon as they are ready and leaves the taps to the player.
class AutoUseSkillsController final : public IAutoBattleController {
 public:
  explicit AutoUseSkillsController(BattlePlayerHeroes& playerHeroes)
      : _playerHeroes(playerHeroes) {}

  std::int32_t UniqueId() const override { return 1; }
  bool BlockAllActions() const override { return false; }
  Ref<CommandList> PlayAutoAttack(GameControllerBase& gameController) override;

 private:
  BattlePlayerHeroes& _playerHeroes;
};

// Switches auto battle on and off. Enable and Disable return records of the change, but don't add
// them to the CommandsGatherer.
class AutoBattleManager final {
 public:
  AutoBattleManager(List<IAutoBattleController*> autoBattleControllers,
                    CommandsGatherer& commandsGatherer)
      : _autoBattleControllers(std::move(autoBattleControllers)),
        _commandsGatherer(commandsGatherer) {}

  Ref<CommandList> Disable();
  Ref<CommandList> Enable(std::int32_t uniqueId);
  IAutoBattleController* GetAutoBattleController() const { return _currentAutoBattleController; }
  bool IsAutoBattleEnabled() const { return _currentAutoBattleController; }

 private:
  List<IAutoBattleController*> _autoBattleControllers;
  CommandsGatherer& _commandsGatherer;
  IAutoBattleController* _currentAutoBattleController = nullptr;
};

}  // namespace Brannick::Core::Battle
