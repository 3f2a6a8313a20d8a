#pragma once

#include <cstddef>

#include "battle/engine/bombs/bomb_destroy_behaviour.h"
#include "battle/engine/bombs/bombs_controller_config.h"
#include "battle/engine/core/commands_gatherer.h"
#include "battle/engine/core/random.h"
#include "battle/engine/grid/battle_grid.h"
#include "battle/engine/grid/gravity.h"
#include "battle/engine/grid/grid_controller.h"
#include "battle/engine/grid/grid_random_replace.h"
#include "battle/engine/grid/poison_controller.h"
#include "battle/engine/grid/projectiles.h"

namespace Bench {

namespace Battle = Brannick::Core::Battle;

// The size of the largest board in the game's levels.
inline constexpr Battle::Point2Int kLargestBoard{8, 7};

// A grid of tiles in all colours. A generator on top of each column creates new tiles.
class Board {
 public:
  Board();

  // Returns the position of the next bomb or group. The positions are spread over the whole board.
  Battle::Point2Int NextTap();

  Battle::Random Random{1};
  Battle::CommandsGatherer Gatherer;
  Battle::BattleGrid Grid;

 private:
  std::size_t _next = 0;
};

// A board on which each call of `Tap` makes the next move. `Bombs` and `Config` are the classes
// that define how its bombs work.
template <typename Bombs, typename Config>
class PlayedBoard {
 public:
  explicit PlayedBoard(const Battle::BombsParameters& bombs) : _config(_board.Random, bombs) {
    _controller.ApplyGravityAndGenerateItems(*Battle::CommandList::New());
  }

  std::size_t Tap() { return _controller.ApplyPlayerMove(_board.NextTap())->Size(); }

 private:
  Board _board;
  Config _config;
  Battle::GravityDownController _gravity{_board.Grid};
  Battle::BombDestroyBehaviourWithoutGravityController _chains{_config};
  Bombs _bombs{_board.Grid, _config, _chains};
  Battle::OneProjectileController _projectiles{_board.Grid, _board.Gatherer, _bombs};
  Battle::PoisonController _poison{_board.Grid, _board.Random};
  Battle::GridRandomReplaceDefault _replace;
  Battle::GridController _controller{_board.Grid,  _gravity, _bombs,
                                     _projectiles, _poison,  _replace};
};

}  // namespace Bench
