/*
 * Picks new items by weighted random draw and puts them into slots that have a generator and an
 * empty item layer. GenerateItems walks the open columns, and GenerateItem asks the slot's own
 * generator, or the grid's default one, to draw an entry and build the item from it.
 * GetPossibleColors reads the same entries to tell which colours the grid holds or can get.
 */
#include "battle/engine/grid/items_generator.h"

#include <algorithm>
#include <utility>

#include "base/arithmetic.h"
#include "base/sort.h"
#include "battle/engine/core/commands_gatherer.h"
#include "battle/engine/core/item_commands.h"
#include "battle/engine/grid/battle_grid.h"

namespace Brannick::Core::Battle {

namespace {

// The second form takes a pointer to a list, as GetConstructorData returns it. The list is copied,
// so the new generator doesn't depend on the lifetime of the old one.
constexpr ItemConstructor kConstructors[] = {
    ConstructorOf<ItemsGenerator>(),
    {ItemConstructor::Parameter::Generator, [](const ConstructorData& data) -> Ref<ItemBase> {
       return New<ItemsGenerator>(*std::get<const List<ItemProbability>*>(data[0]));
     }}};

template <typename T>
void AddOnce(List<T>& list, T value) {
  if (std::ranges::find(list, value) == list.end()) list.push_back(value);
}

}  // namespace

constexpr ItemClass ItemsGenerator::kClass{"ItemsGenerator", "IG",          ItemBase::kClass,
                                           TagsOf(kTag),     kConstructors, GridLayers::Generators};

ItemsGenerator::ItemsGenerator(List<ItemProbability> entries)
    : ItemBase(kClass), _entries(std::move(entries)) {
  // These pointers lead into _entries, so that list must not grow or shrink once they are taken.
  _lightestFirst.reserve(_entries.size());
  for (const ItemProbability& entry : _entries) {
    _total = Base::SaturatingAdd(_total, entry.Probability);
    _lightestFirst.push_back(&entry);
  }
  Base::StableSort(_lightestFirst, [](const ItemProbability* a, const ItemProbability* b) {
    return a->Probability < b->Probability;
  });
}

// Walks up from the lightest entry and takes each weight off the draw. With weights 5, 1 and 3 the
// order is 1, 3, 5; a draw of 6 becomes 5, then 2, which is below 5 and picks the entry of weight
// 5.
const ItemProbability* ItemsGenerator::TakeOne(IRandom& random) const {
  std::int32_t draw = random.RangeInt(0, _total);
  for (const ItemProbability* const entry : _lightestFirst) {
    if (draw < entry->Probability) return entry;
    draw -= entry->Probability;
  }
  // Also reached when no weight exceeds the rest of the draw: if all weights are 0, a draw of 0
  // passes them all and the last entry is taken.
  return _lightestFirst.empty() ? nullptr : _lightestFirst.back();
}

Ref<ItemBase> ItemsGenerator::GenerateItem(IRandom& random) const {
  const ItemProbability* const entry = TakeOne(random);
  return entry ? entry->ItemType->Create(entry->ConstructorData) : nullptr;
}

// A colour comes once per matching entry, so it can repeat. GetPossibleColors drops the
// duplicates.
List<ElementColor> ItemsGenerator::GetElementColorsPossibleToSpawn() const {
  List<ElementColor> colors;
  for (const ItemProbability& entry : _entries) {
    if (entry.ItemType != &ColorItem::kClass || entry.Probability == 0) continue;
    if (entry.ConstructorData.size() != 1) continue;
    if (const auto* color = std::get_if<ElementColor>(&entry.ConstructorData.front())) {
      colors.push_back(*color);
    }
  }
  return colors;
}

// A generator can't be destroyed.
bool ItemsGenerator::Destroy(bool, CommandList*) {
  return false;
}

bool BattleGrid::GenerateItems(CommandList& commands) {
  bool generated = false;
  for (const std::int32_t x : GetOpenColumns()) {
    for (std::int32_t y = 0; y < _size.Y; ++y)
      generated |= GenerateItem(*GetSlot({x, y}), commands);
  }
  return generated;
}

bool BattleGrid::GenerateItem(Slot& slot, CommandList& commands) {
  const ItemsGenerator* const own = slot.GetItem<ItemsGenerator>();
  if (!own || slot.GetItem(GridLayers::Items)) return false;
  const ItemsGenerator& generator =
      own->IsOverrideDefaultGenerator() ? *own : *_defaultItemsGenerator;
  const Ref<ItemBase> item = generator.GenerateItem(_random);
  if (!item) return false;
  if (AddItem(slot.Position(), *item)) {
    _commandsGatherer.RecordInto<CommandCreateItem>(commands, item, slot.Position(), true, false);
  }
  return true;
}

// Lists colours in the order they are first met: tiles, slot generators, then the default
// generator, which counts even if no slot falls back on it.
List<ElementColor> BattleGrid::GetPossibleColors() const {
  List<ElementColor> colors;
  const auto add = [&](const ItemsGenerator& generator) {
    for (const ElementColor color : generator.GetElementColorsPossibleToSpawn())
      AddOnce(colors, color);
  };
  for (const Slot* const slot : _slots) {
    if (const ColorItem* const item = slot->GetItem<ColorItem>()) AddOnce(colors, item->Color());
  }
  for (const Slot* const slot : _slots) {
    if (const ItemsGenerator* const generator = slot->GetItem<ItemsGenerator>()) add(*generator);
  }
  add(*_defaultItemsGenerator);
  return colors;
}

}  // namespace Brannick::Core::Battle
