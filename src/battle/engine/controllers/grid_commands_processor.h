#pragma once

#include <cstdint>

#include "battle/engine/controllers/blocking_projectiles_objects.h"
#include "battle/engine/controllers/cache_enemies.h"
#include "battle/engine/controllers/player_damage.h"
#include "battle/engine/core/element_color.h"
#include "battle/engine/core/forward.h"

namespace Brannick::Core::Battle {

struct CommandDestroyItem;
struct CommandMatchColorItems;

// Goes through the recorded events of an action and carries out the player's attacks. Each matched
// group attacks the enemy above its column, and so does each colour tile that was destroyed in
// another way.
class GridCommandsProcessorBase {
 public:
  GridCommandsProcessorBase(const GridCommandsProcessorBase&) = delete;
  GridCommandsProcessorBase& operator=(const GridCommandsProcessorBase&) = delete;

  void ProcessCommandsFromGrid();

 protected:
  GridCommandsProcessorBase(const GridAttackParts& parts, PlayerDamage& damage);
  ~GridCommandsProcessorBase() = default;

 private:
  void ProcessCommandMatchColorItems(const CommandMatchColorItems& command);
  void ProcessCommandDestroyItem(const CommandDestroyItem& command,
                                 const CommandDestroyItem* parent);
  void ProcessCommandUseSkill(const CommandUseSkill& command);
  void ProcessDestroyedItems(const CommandList& commands, const CommandDestroyItem* parent);

  // Attacks the enemies above the column of `position`, and records the attacks in `attacks`.
  void DamageEnemies(Point2Int position, ElementColor color, std::int64_t amountBlocks,
                     CommandList& attacks);
  void DamageEnemy(const PlayerAttack& attack, IBattleEnemyHero& defender, CommandList& commands);
  // Adds up the blows of each kind, and records each sum as one change of health.
  void SendChangeHealthCommands(IBattleEnemyHero& defender, CommandList& commands,
                                const List<PlayerBlow>& blows, std::int64_t health);
  void AddManaGainForAttackers(const PlayerAttack& attack, double factor, CommandList& commands);

  CommandsGatherer& _commandsGatherer;
  BattlePlayerHeroes& _playerHeroes;
  IEnemiesWaves& _enemiesWaves;
  ComboMultiplier& _comboMultiplier;
  MatchesCounter& _matchesCounter;
  GridAttackParameters _parameters;
  PlayerDamage& _damage;

  // State of the current action.
  BlockingProjectilesObjects _blockingProjectilesObjects;
  CacheEnemies _cachedEnemies;
  List<const ItemBase*> _destroyedItemsByMatching;
};

}  // namespace Brannick::Core::Battle
