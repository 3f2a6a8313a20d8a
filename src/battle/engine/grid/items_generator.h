#pragma once

#include "battle/engine/core/random.h"
#include "battle/engine/grid/item.h"

namespace Brannick::Core::Battle {

// An item that a generator may create. Probability is a weight; the weights of a generator can have
// any sum.
struct ItemProbability {
  const ItemClass* ItemType = nullptr;
  Battle::ConstructorData ConstructorData;
  std::int32_t Probability = 0;
};

// Creates the new items of its slot. A generator without entries uses the grid's default generator.
class ItemsGenerator final : public ItemBase {
 public:
  static const ItemClass kClass;
  static constexpr ItemTag kTag = ItemTag::ItemsGenerator;

  ItemsGenerator() : ItemsGenerator(List<ItemProbability>()) {}
  explicit ItemsGenerator(List<ItemProbability> entries);

  bool IsOverrideDefaultGenerator() const { return !_entries.empty(); }
  // Chooses an entry by weight, with one random draw. Returns null if the generator has no entries.
  const ItemProbability* TakeOne(IRandom& random) const;
  Ref<ItemBase> GenerateItem(IRandom& random) const;
  List<ElementColor> GetElementColorsPossibleToSpawn() const;

  ConstructorData GetConstructorData() const override { return {&_entries}; }
  bool Destroy(bool addCommand, CommandList* commands) override;

 private:
  List<ItemProbability> _entries;
  List<const ItemProbability*> _lightestFirst;
  std::int32_t _total = 0;
};

}  // namespace Brannick::Core::Battle
