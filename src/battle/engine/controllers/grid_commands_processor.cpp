#include "battle/engine/controllers/grid_commands_processor.h"

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <optional>
#include <utility>

#include "base/arithmetic.h"
#include "battle/combat/heroes/battle_player_heroes.h"
#include "battle/combat/heroes/hero.h"
#include "battle/combat/skills/invoker.h"
#include "battle/engine/controllers/enemies_waves.h"
#include "battle/engine/core/battle_commands.h"
#include "battle/engine/core/combo_multiplier.h"
#include "battle/engine/core/commands_gatherer.h"
#include "battle/engine/core/hero_commands.h"
#include "battle/engine/core/item_commands.h"
#include "battle/engine/core/math_extension.h"
#include "battle/engine/grid/battle_grid.h"
#include "battle/engine/grid/matches_counter.h"

namespace Brannick::Core::Battle {

GridCommandsProcessorBase::GridCommandsProcessorBase(const GridAttackParts& parts,
                                                     PlayerDamage& damage)
    : _commandsGatherer(parts.Grid.CommandsGatherer()),
      _playerHeroes(parts.PlayerHeroes),
      _enemiesWaves(parts.EnemiesWaves),
      _comboMultiplier(parts.ComboMultiplier),
      _matchesCounter(parts.MatchesCounter),
      _parameters(parts.Parameters),
      _damage(damage),
      _blockingProjectilesObjects(parts.Grid) {}

void GridCommandsProcessorBase::ProcessCommandsFromGrid() {
  // This list doesn't change during the loop below, although the attacks add new records to the
  // gatherer.
  const Ref<CommandList> commands = _commandsGatherer.GetCommands();
  _destroyedItemsByMatching.clear();
  _cachedEnemies.Clear();
  _comboMultiplier.ResetComboMultiplier();
  _blockingProjectilesObjects.Rewind(*commands);
  for (const Ref<ICommand>& command : *commands) {
    if (const auto* const match = command->As<CommandMatchColorItems>()) {
      ProcessCommandMatchColorItems(*match);
    } else if (const auto* const destroy = command->As<CommandDestroyItem>()) {
      ProcessCommandDestroyItem(*destroy, nullptr);
    } else if (const auto* const useSkill = command->As<CommandUseSkill>()) {
      ProcessCommandUseSkill(*useSkill);
    } else if (command->Is<CommandEndGridActions>()) {
      _cachedEnemies.AddDieCommands();
    }
  }
}

void GridCommandsProcessorBase::ProcessCommandMatchColorItems(
    const CommandMatchColorItems& command) {
  const Ref<CommandList> attacks = CommandList::New();
  DamageEnemies(command.EndPosition, command.Color, std::ssize(command.Items), *attacks);
  const ICommand* insertPoint = &command;
  for (const Ref<ICommand>& attack : *attacks) {
    _commandsGatherer.InsertCommandAfter(attack, insertPoint);
    insertPoint = attack.get();
  }
  for (const Ref<ColorItem>& item : command.Items)
    _destroyedItemsByMatching.push_back(item.get());
}

void GridCommandsProcessorBase::ProcessCommandDestroyItem(const CommandDestroyItem& command,
                                                          const CommandDestroyItem* parent) {
  const ItemBase& item = *command.ItemToDestroy();
  // A line bomb that turns before it goes off is only counted once, when it turns.
  if (item.Is<BombBase>() && !(parent && parent->Is<CommandRotateDiodeBomb>())) {
    _comboMultiplier.IncrementComboMultiplier();
    command.ChainedCommands->AddFirst(_commandsGatherer.Create<CommandChangeComboMultiplier>(
        _comboMultiplier.GetComboNumber(), _comboMultiplier.GetComboMultiplier()));
  }
  const ColorItem* const tile = item.As<ColorItem>();
  if (tile &&
      std::ranges::find(_destroyedItemsByMatching, tile) == _destroyedItemsByMatching.end()) {
    DamageEnemies(command.Position, tile->Color(), 1, *command.ChainedCommands);
  }
  if (item.Is<IBlockProjectile>()) {
    _blockingProjectilesObjects.DestroyBlockingProjectileItem(item, command.Position);
  }
  ProcessDestroyedItems(*command.ChainedCommands, &command);
}

void GridCommandsProcessorBase::ProcessCommandUseSkill(const CommandUseSkill& command) {
  for (const CommandUseSkill::SkillData& data : command.SkillsData)
    ProcessDestroyedItems(*data.ChainedCommands, nullptr);
}

void GridCommandsProcessorBase::ProcessDestroyedItems(const CommandList& commands,
                                                      const CommandDestroyItem* parent) {
  for (std::size_t i = 0; i < commands.Size(); ++i) {
    if (const auto* const destroy = commands[i].As<CommandDestroyItem>()) {
      ProcessCommandDestroyItem(*destroy, parent);
    }
  }
}

void GridCommandsProcessorBase::DamageEnemies(Point2Int position, ElementColor color,
                                              std::int64_t amountBlocks, CommandList& attacks) {
  if (const std::optional<Point2Int> blocker =
          _blockingProjectilesObjects.FindBlockingProjectileItem(position)) {
    _commandsGatherer.RecordInto<CommandPlayerAttackBlockedByItem>(attacks, position, color,
                                                                   *blocker);
    return;
  }
  const HeroList attackers = _playerHeroes.GetHeroes(color);
  const PlayerAttack attack{color, amountBlocks, attackers};
  const auto defenders = _cachedEnemies.GetDefenders(_enemiesWaves.CurrentWave(), position.X);
  if (defenders.empty()) {
    const Ref<CommandList> commands = CommandList::New();
    AddManaGainForAttackers(attack, 1 + _parameters.ExtraManaGhosting, *commands);
    _commandsGatherer.RecordInto<CommandPlayerAttack>(attacks, position, color, nullptr, commands);
    return;
  }
  for (CacheEnemies::CacheEnemy* const defender : defenders) {
    const Ref<CommandList> commands = CommandList::New();
    defender->CommandsList = commands;
    DamageEnemy(attack, *defender->Hero, *commands);
    _commandsGatherer.RecordInto<CommandPlayerAttack>(attacks, position, color, defender->Hero,
                                                      commands);
  }
}

void GridCommandsProcessorBase::DamageEnemy(const PlayerAttack& attack, IBattleEnemyHero& defender,
                                            CommandList& commands) {
  const List<PlayerBlow> blows = _damage.CalculateDamages(attack, defender);
  const std::int64_t health = defender.Health().CurrentValue();
  std::int64_t dealt = 0;
  for (const PlayerBlow& blow : blows) {
    const Invoker invoker = blow.Attacker ? Invoker(blow.Attacker) : Invoker(this);
    const bool isAccepted = defender.Health().Hit(blow.Value, blow.Type, commands, invoker);
    if (isAccepted) dealt = Base::SaturatingAdd(dealt, blow.Value);
  }
  _matchesCounter.AddMatch(attack.AmountBlocks, attack.Color, dealt);
  if (dealt != 0) SendChangeHealthCommands(defender, commands, blows, health);
  defender.Mana().ChangeManaValue(_parameters.ManaEnemyGainPerDamage, commands, &defender, false);
  AddManaGainForAttackers(attack, 1, commands);
}

void GridCommandsProcessorBase::SendChangeHealthCommands(IBattleEnemyHero& defender,
                                                         CommandList& commands,
                                                         const List<PlayerBlow>& blows,
                                                         std::int64_t health) {
  List<std::pair<ChangeHealthType, std::int64_t>> sums;
  for (const PlayerBlow& blow : blows) {
    auto sum = std::ranges::find(sums, blow.Type, [](const auto& each) { return each.first; });
    if (sum == sums.end()) sum = sums.insert(sum, {blow.Type, 0});
    sum->second = Base::SaturatingAdd(sum->second, blow.Value);
  }
  const Health& bounds = defender.Health();
  for (const auto& each : sums) {
    health = MathExtension::Clamp(Base::SaturatingAdd(health, each.second), bounds.MinValue(),
                                  bounds.MaxValue());
    // The last record contains the actual health instead of the calculated one, because passive
    // skills may have changed the health between the blows.
    if (&each == &sums.back()) health = bounds.CurrentValue();
    defender.CommandsGatherer().RecordInto<CommandChangeHealth>(commands, &defender, each.first,
                                                                each.second, health, this);
  }
}

void GridCommandsProcessorBase::AddManaGainForAttackers(const PlayerAttack& attack, double factor,
                                                        CommandList& commands) {
  const double gain =
      std::pow(static_cast<double>(attack.AmountBlocks) / _parameters.BlockMatchManaBase,
               _parameters.BlockMatchManaCoefficient) *
      factor;
  for (IBattleHero* const attacker : attack.Attackers) {
    if (!attacker->Mana().IsManaFull()) {
      attacker->Mana().ChangeManaValue(gain, commands, attacker, false);
    }
  }
}

}  // namespace Brannick::Core::Battle
