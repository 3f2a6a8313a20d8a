#include "tests/support/battle/bombs_board.h"

#include "battle/engine/core/battle_commands.h"
#include "battle/engine/core/item_commands.h"

namespace Brannick::Core::Battle {

namespace {

std::string Write(const ICommand& command) {
  const auto at = [](const auto& record) {
    return record.Items.front()->GetItemStateAsString() + record.Position.ToString();
  };
  const std::string name(command.Class().name.substr(std::string_view("Command").size()));
  if (const auto* const destroy = command.As<CommandDestroyItem>()) {
    const std::string chained = Story(*destroy->ChainedCommands);
    return (name == "DestroyItem" ? "Destroy " : "Rotate ") + at(*destroy) +
           (chained.empty() ? "" : " {" + chained + "}");
  }
  if (const auto* const create = command.As<CommandCreateItem>()) return "Create " + at(*create);
  if (const auto* const remove = command.As<CommandRemoveItem>()) return "Remove " + at(*remove);
  if (const auto* const merge = command.As<CommandMergeBombs>()) {
    return "Merge " + std::to_string(merge->Items.size()) + " to " + merge->EndPosition.ToString();
  }
  if (command.Is<CommandImpulseItem>()) return "Impulse";
  if (command.Is<CommandGroupCreateAndMove>()) return "Settle";
  return name;
}

}  // namespace

BombsOfGrid::BombsOfGrid(BattleGrid& grid, BombRules rules)
    : _grid(grid),
      _mergingConfig(grid.Random(), {.RotateDiodeBomb = rules.rotation,
                                     .DiodeBomb = {5, 6},
                                     .RadialBomb = {7, 8},
                                     .ColorBomb = {9, 100}}),
      _singleConfig(grid.Random(), {.RotateDiodeBomb = rules.rotation,
                                    .SmallCrossBombCreateProjectile = true,
                                    .DiodeBomb = {5, 6},
                                    .RadialBomb = {7, 8},
                                    .ColorBomb = {10, 100},
                                    .SmallCrossBomb = {4, 4},
                                    .CrossBomb = {9, 9}}),
      config(rules.combinations ? static_cast<IBombsControllerConfig&>(_mergingConfig)
                                : _singleConfig),
      _standing(config),
      _falling(config),
      _destroyBehaviour(rules.gravity ? static_cast<IBombDestroyBehaviourController&>(_falling)
                                      : _standing),
      _merging(grid, config, _destroyBehaviour),
      _single(grid, config, _destroyBehaviour),
      _gravity(grid),
      bombs(rules.combinations ? static_cast<IBombsController&>(_merging) : _single),
      _projectiles(grid, grid.CommandsGatherer(), bombs),
      _poison(grid, grid.Random()),
      controller(grid, _gravity, bombs, _projectiles, _poison, _replace) {
  grid.SetGameConfig(this);
}

std::string BombsBoard::Tap(std::int32_t x, std::int32_t y) {
  SlotsList touching;
  grid.GetMatchedItems<BombBase>(touching, At(x, y), Top<BombBase>(x, y), true);
  const Ref<CommandList> commands = CommandList::New();
  battle.bombs.ParseClickOnBomb(battle.controller, At(x, y), touching, *commands);
  return Story(*commands);
}

std::string Story(const CommandList& commands) {
  std::string story;
  for (const Ref<ICommand>& command : commands)
    story += (story.empty() ? "" : ", ") + Write(*command);
  return story;
}

}  // namespace Brannick::Core::Battle
