#pragma once

#include <cstddef>
#include <cstdint>
#include <span>

#include "battle/engine/bombs/bombs_controller.h"
#include "battle/engine/core/inline_list.h"
#include "battle/engine/grid/items.h"

namespace Brannick::Core::Battle {

class BombsControllerWithoutCombinationsConfig;

// The colour groups that are large enough for a bomb. The kind of bomb is chosen when a group
// forms, and only changes when the group changes.
class BombsIconsCache {
 public:
  class Group {
   public:
    struct ItemConnections {
      Ref<ColorItem> Item;
      // The neighbouring tiles of the same colour, as of the last update.
      InlineList<Ref<ColorItem>, 4> connections;
    };

    Group(BombsControllerWithoutCombinationsConfig& config, std::span<Slot* const> slots);

    Battle::BombIconType BombIconType() const { return _bombIconType; }
    // Whether the scene has to update the icons.
    bool RefreshIcon() const { return _refreshIcon; }
    std::size_t GetCount() const { return _items.size(); }
    List<const ColorItem*> GetItems() const;
    bool ContainItem(const ColorItem& item) const;
    bool IsTheSame(const Group& other) const;

    // Updates the group from the board. If it has changed, a new bomb is chosen.
    void ValidateGroup(BombsControllerWithoutCombinationsConfig& config);

   private:
    // Each of these three functions updates one part of the group, and returns false if this part
    // has changed.
    bool ValidateForDestroyedBlocks();
    bool ValidateMatchData();
    bool ValidateConnections();
    void SetNewIcon(BombsControllerWithoutCombinationsConfig& config);

    List<ItemConnections> _items;
    Battle::BombIconType _bombIconType;
    bool _refreshIcon = true;
  };

  explicit BombsIconsCache(BombsControllerWithoutCombinationsConfig& config) : _config(config) {}

  bool IsCached() const { return _isCached; }
  void RebuildCache(std::span<ColorItem* const> items);
  const List<Group>& GetGroups() const { return _groups; }
  // Returns the first group that contains the tile, or null.
  const Group* GetGroup(const ColorItem& item) const;
  bool IsItemInAnyGroup(const ColorItem& item) const { return GetGroup(item) != nullptr; }

 private:
  void ValidateGroups();
  void DeleteGroupDuplicates();
  // Does nothing if the group is too small for a bomb.
  void CreateNewGroup(std::span<Slot* const> slots);

  BombsControllerWithoutCombinationsConfig& _config;
  bool _isCached = false;
  List<Group> _groups;
};

}  // namespace Brannick::Core::Battle
