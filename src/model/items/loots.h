#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "base/ordered_map.h"
#include "data/root/data_cache.h"
#include "data/tables/static/items.h"
#include "model/records/row_wrapper.h"

namespace Brannick::Model {

class HeroTemplate;
class ItemTemplate;

// The possible rewards from one source.
class StaticLoot final : public RowWrapper<StaticLoot, Tables::StaticLootEntity> {
 public:
  using Probabilities = Base::OrderedMap<uint16_t, float>;

  void UpdateData(Data::DataRoot& dataRoot, const Tables::StaticLootEntity& row);

  // By the id of the item's template.
  const Probabilities& ItemsProbabilities() const { return _itemsProbabilities; }
  // In the order of the table, with duplicates.
  std::vector<std::shared_ptr<ItemTemplate>> GetPossibleItems() const;
  std::vector<std::shared_ptr<HeroTemplate>> GetPossibleHeroes() const;
  uint64_t GraphicFileId() const { return Data().File(); }

 private:
  void UpdateItemsProbabilities();

  Probabilities _itemsProbabilities;
};

class LootsCache final
    : public Data::ArrayDataCache<Tables::StaticLoots, StaticLoot, &Tables::StaticLootEntity::Id> {
 public:
  explicit LootsCache(Data::DataRoot& dataRoot) : ArrayDataCache(dataRoot) {}
};

}  // namespace Brannick::Model
