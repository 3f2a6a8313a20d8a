/*
 * Carries out a tap on a colour tile: finds its group, destroys the free tiles, lets the grid
 * react, tries to spawn a bomb, and finally hits the chains. The two subclasses differ only in
 * DestroyMatch, which records either one match for the whole group or each tile by itself.
 */
#include "battle/engine/grid/projectiles.h"

#include <algorithm>
#include <functional>
#include <ranges>

#include "battle/engine/core/commands_gatherer.h"
#include "battle/engine/core/item_commands.h"
#include "battle/engine/grid/battle_grid.h"

namespace Brannick::Core::Battle {

// A group of fewer than two tiles is recorded as a wrong click and leaves the grid as it is.
bool BaseProjectilesController::ParseClickOnColorItem(Slot& clickedSlot, ColorItem& colorItem) {
  SlotsList group = BattleGrid::GetColorGroup(colorItem);
  if (group.size() < 2) {
    _commandsGatherer.Record<CommandWrongClickOnGrid>(&colorItem, clickedSlot.Position());
    return false;
  }

  MatchedItems matched;
  matched.reserve(group.size());
  ItemList chains;  // Chains are hit last. Until then, they pin their tiles.
  for (const Slot* const slot : group | std::views::reverse) {
    if (ItemBase* const pin = slot->GetItem<IUnblockOnMatch>()) {
      chains.push_back(pin);
    } else {
      matched.push_back(slot->GetItem<ColorItem>());
    }
  }
  // From here on the group has only the slots of the matched tiles. With 5 tiles, one of them
  // pinned, the reaction gets 4 slots and the bomb is judged by 4.
  std::erase_if(group, [](const Slot* slot) { return slot->Has<IUnblockOnMatch>(); });

  // DestroyMatch may take the tapped tile off the grid, yet its colour and the tile itself are
  // needed afterwards. This Ref keeps it alive.
  const Ref<ColorItem> tapped(&colorItem);
  DestroyMatch(clickedSlot, tapped->Color(), matched);
  _grid.MatchReaction(tapped->Color(), group, nullptr);
  _bombsController.TrySpawnBomb(clickedSlot, *tapped, static_cast<std::int64_t>(matched.size()));
  for (const Ref<ItemBase>& pin : chains)
    pin->Destroy(true, nullptr);
  return true;
}

void OneProjectileController::DestroyMatch(const Slot& clickedSlot, ElementColor color,
                                           const MatchedItems& matched) {
  // The push is recorded ahead of the match, while the matched tiles are still on the grid and
  // have to be filtered out.
  if (std::cmp_greater_equal(matched.size(), _bombsController.GetMatchesCountToSpawnBomb())) {
    RecordMergePush(clickedSlot, matched);
  }
  _commandsGatherer.Record<CommandMatchColorItems>(matched, color, clickedSlot.Position());
  // The match command above already covers these tiles, so they are destroyed with addCommand
  // false. MultipleProjectilesController has no such command and passes true.
  for (const Ref<ColorItem>& item : matched)
    item->Destroy(false, nullptr);
}

void OneProjectileController::RecordMergePush(const Slot& clickedSlot,
                                              const MatchedItems& matched) {
  List<const ItemBase*> matchedItems;
  matchedItems.reserve(matched.size());
  for (const Ref<ColorItem>& item : matched)
    matchedItems.push_back(item.get());
  // Only for the binary search below: the order of addresses has no meaning.
  std::ranges::sort(matchedItems, std::less<>());
  List<ItemBase*> pushed = _grid.GetItems<ItemBase>();
  std::erase_if(pushed, [&](const ItemBase* item) {
    return std::ranges::binary_search(matchedItems, item, std::less<>());
  });
  _commandsGatherer.Record<CommandImpulseItem>(pushed, clickedSlot.Position(),
                                               ImpulseType::MergeImpulse);
}

void MultipleProjectilesController::DestroyMatch(const Slot&, ElementColor,
                                                 const MatchedItems& matched) {
  for (const Ref<ColorItem>& item : matched)
    item->Destroy(true, nullptr);
}

}  // namespace Brannick::Core::Battle
