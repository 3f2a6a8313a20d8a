#pragma once

#include <cstddef>
#include <cstdint>
#include <span>

#include "battle/engine/bombs/bombs_controller.h"
#include "battle/engine/core/inline_list.h"
#include "battle/engine/grid/items.h"

namespace Brannick::Core::Battle {

class BombsControllerWithoutCombinationsConfig;

// The colour groups that are large enough for a bomb. Which one is settled when the group comes
// about, and stays while the group does.
class BombsIconsCache {
 public:
  class Group {
   public:
    struct ItemConnections {
      Ref<ColorItem> Item;
      // The tiles of its colour next to it, when it was last looked at.
      InlineList<Ref<ColorItem>, 4> connections;
    };

    Group(BombsControllerWithoutCombinationsConfig& config, std::span<Slot* const> slots);

    Battle::BombIconType BombIconType() const { return _bombIconType; }
    // Whether the scene has to draw the icons anew.
    bool RefreshIcon() const { return _refreshIcon; }
    std::size_t GetCount() const { return _items.size(); }
    List<const ColorItem*> GetItems() const;
    bool ContainItem(const ColorItem& item) const;
    bool IsTheSame(const Group& other) const;

    // Follows the board; a group that changed gets a new bomb.
    void ValidateGroup(BombsControllerWithoutCombinationsConfig& config);

   private:
    // Each is true when it found nothing to change.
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
  // The first group of the tile, or none.
  const Group* GetGroup(const ColorItem& item) const;
  bool IsItemInAnyGroup(const ColorItem& item) const { return GetGroup(item) != nullptr; }

 private:
  void ValidateGroups();
  void DeleteGroupDuplicates();
  // Unless it is too small for a bomb.
  void CreateNewGroup(std::span<Slot* const> slots);

  BombsControllerWithoutCombinationsConfig& _config;
  bool _isCached = false;
  List<Group> _groups;
};

}  // namespace Brannick::Core::Battle
