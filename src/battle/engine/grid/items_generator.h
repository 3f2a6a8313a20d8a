#pragma once

#include "battle/engine/core/random.h"
#include "battle/engine/grid/item.h"

namespace Brannick::Core::Battle {

// One thing that a generator may create; the weights of a generator need not add up to anything.
struct ItemProbability {
  const ItemClass* ItemType = nullptr;
  Battle::ConstructorData ConstructorData;
  std::int32_t Probability = 0;
};

// Creates the new items of its slot. Without entries of its own it uses the grid's default one.
class ItemsGenerator final : public ItemBase {
 public:
  static const ItemClass kClass;
  static constexpr ItemTag kTag = ItemTag::ItemsGenerator;

  ItemsGenerator() : ItemsGenerator(List<ItemProbability>()) {}
  explicit ItemsGenerator(List<ItemProbability> entries);

  bool IsOverrideDefaultGenerator() const { return !_entries.empty(); }
  // An entry by weight, with one draw; none from an empty generator.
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
