#pragma once

#include <cstdint>

#include "battle/engine/core/forward.h"
#include "battle/engine/core/point2int.h"

namespace Brannick::Core::Battle {

class DestroyItemsTracker;
class RevivesTracker;

// The one door through which the player's actions enter a battle. Each answers with the list of
// its records.
class IGameController {
 public:
  virtual IGameConfig& GameConfig() const = 0;
  virtual bool IsGameEnded() const = 0;
  virtual Battle::DestroyItemsTracker& DestroyItemsTracker() = 0;
  virtual Battle::RevivesTracker& RevivesTracker() = 0;
  // The move of auto battle, if it is on.
  virtual Ref<CommandList> OnPlayerDecision() = 0;
  virtual Ref<CommandList> ApplyPlayerMoveOnGrid(Point2Int point) = 0;
  virtual Ref<CommandList> UseHeroSkill(IBattleHero& hero, bool& skillUsed) = 0;
  virtual Ref<CommandList> UseBattleConsumableItem(IBattleConsumableItem& item,
                                                   SkillTargetsList& targets) = 0;
  virtual Ref<CommandList> ReviveAll(float percentOfHealth) = 0;

 protected:
  ~IGameController() = default;
};

class IAutoBattleController {
 public:
  virtual std::int32_t UniqueId() const = 0;
  // Whether the player's own actions are refused meanwhile.
  virtual bool BlockAllActions() const = 0;
  virtual Ref<CommandList> PlayAutoAttack(IGameController& gameController) = 0;

 protected:
  ~IAutoBattleController() = default;
};

class IAutoBattleManager {
 public:
  virtual Ref<CommandList> Disable() = 0;
  virtual Ref<CommandList> Enable(std::int32_t uniqueId) = 0;
  virtual IAutoBattleController* GetAutoBattleController() const = 0;
  virtual bool IsAutoBattleEnabled() const = 0;

 protected:
  ~IAutoBattleManager() = default;
};

}  // namespace Brannick::Core::Battle
