#pragma once

#include <cstdint>

#include "battle/engine/core/forward.h"
#include "battle/engine/core/inline_list.h"

namespace Brannick::Core::Battle {

// Replaces the RandomItem placeholders of a start grid with random items.
class IGridRandomReplace {
 public:
  virtual void ReplaceRandomItems(BattleGrid& grid) = 0;

 protected:
  ~IGridRandomReplace() = default;
};

// Replaces the RandomItem placeholders a single time.
class GridRandomReplaceDefault final : public IGridRandomReplace {
 public:
  void ReplaceRandomItems(BattleGrid& grid) override;
};

// Replaces the RandomItem placeholders repeatedly, until the number of isolated tiles is down to
// the target or the attempts are used up. Keeps the result that is closest to the target.
class GridRandomReplaceSmart final : public IGridRandomReplace {
 public:
  static constexpr std::uint32_t kMaxAttempts = 40;

  GridRandomReplaceSmart(std::uint32_t attempts, std::uint32_t targetOneBlocks);

  bool UseDefaultAlgorithm() const { return _attempts == 0; }
  void ReplaceRandomItems(BattleGrid& grid) override;

 private:
  // The grid before the first attempt or after an attempt.
  struct GridState {
    List<InlineList<Ref<ItemBase>, 3>> GridData;  // the items of each slot, the lowest first
    Ref<CommandList> Commands;
    std::int64_t OneBlocks = 0;
  };

  static GridState Save(const BattleGrid& grid);
  static void Restore(const BattleGrid& grid, const GridState& state);
  static std::int64_t CountOneBlocks(const BattleGrid& grid);

  std::uint32_t _attempts;
  std::int64_t _targetOneBlocks;
};

}  // namespace Brannick::Core::Battle
