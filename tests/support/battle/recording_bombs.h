#pragma once

#include <string>
#include <vector>

#include "battle/engine/bombs/bombs_controller.h"
#include "battle/engine/grid/item.h"

namespace Brannick::Core::Battle {

// Records calls as text instead of handling bombs:
//
//   4 at (0;1)         4 matched tiles may become a bomb in this slot
//   tap (0;1) with 2   the bomb in this slot was tapped, and 2 bombs touch it
//   icons of 5         the bomb icons of 5 tiles were updated
class RecordingBombs final : public IBombsController, public IBombsControllerConfig {
 public:
  explicit RecordingBombs(std::int64_t matchesCountToSpawnBomb = 4)
      : _matchesCountToSpawnBomb(matchesCountToSpawnBomb) {}

  IBombsControllerConfig& Config() const override { return const_cast<RecordingBombs&>(*this); }
  std::int64_t GetMatchesCountToSpawnBomb() const override { return _matchesCountToSpawnBomb; }
  void TrySpawnBomb(Slot& slot, ColorItem& item, std::int64_t matches) override;
  void ParseClickOnBomb(GridController& gridController, Slot& clickedSlot,
                        std::span<Slot* const> slots, CommandList& commands) override;

  bool RotateDiodeBomb() const override { return false; }
  Ref<ItemBase> GetBomb(ColorItem&, std::int64_t) override { return nullptr; }
  void RebuildBombIconsCache(std::span<ColorItem* const> items, CommandList& commands,
                             CommandsGatherer& commandsGatherer) override;
  BombIconType GetIcon(ColorItem&) override { return BombIconType::NoBomb; }

  std::vector<std::string> calls;

 private:
  std::int64_t _matchesCountToSpawnBomb;
};

}  // namespace Brannick::Core::Battle
