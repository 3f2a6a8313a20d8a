#pragma once

#include <cstdint>

#include "battle/engine/core/forward.h"
#include "battle/engine/core/inline_list.h"

namespace Brannick::Core::Battle {

// Fills the random places of a start grid.
class IGridRandomReplace {
 public:
  virtual void ReplaceRandomItems(IGrid& grid) = 0;

 protected:
  ~IGridRandomReplace() = default;
};

// Fills the random places once.
class GridRandomReplaceDefault final : public IGridRandomReplace {
 public:
  void ReplaceRandomItems(IGrid& grid) override;
};

// Fills them several times and keeps the board whose count of isolated tiles comes closest to a
// target.
class GridRandomReplaceSmart final : public IGridRandomReplace {
 public:
  static constexpr std::uint32_t MaxAttempts = 40;

  GridRandomReplaceSmart(std::uint32_t attempts, std::uint32_t targetOneBlocks);

  bool UseDefaultAlgorithm() const { return _attempts == 0; }
  void ReplaceRandomItems(IGrid& grid) override;

 private:
  // What one attempt came to.
  struct GridState {
    List<InlineList<Ref<IItem>, 3>> GridData;  // the items of each slot, the lowest first
    Ref<CommandList> Commands;
    std::int64_t OneBlocks = 0;
  };

  static GridState Save(const IGrid& grid);
  static void Restore(const IGrid& grid, const GridState& state);
  static GridState Attempt(IGrid& grid);

  std::uint32_t _attempts;
  std::int64_t _targetOneBlocks;
};

}  // namespace Brannick::Core::Battle
