/*
 * Turns the rows of a loot table into chances by item and into lists of the items and heroes that
 * may drop. The chances are summed up whenever the row is updated, while the lists are built anew
 * on each call.
 */
#include "model/items/loots.h"

#include "base/format.h"
#include "model/heroes/hero_template.h"
#include "model/items/item_template.h"
#include "model/records/missing_rows.h"
#include "services/log/glog.h"

namespace Brannick::Model {
namespace {

const Data::RegisteredObject<LootsCache> registered;

}  // namespace

void StaticLoot::UpdateData(Data::DataRoot& dataRoot, const Tables::StaticLootEntity& row) {
  RowWrapper::UpdateData(dataRoot, row);
  UpdateItemsProbabilities();
}

void StaticLoot::UpdateItemsProbabilities() {
  _itemsProbabilities.Clear();
  for (const Tables::StaticLootRow& each : Data().Collection()) {
    // An item can be in several rows, and its chances add up: 0.25 and 0.5 give 0.75. Rows with
    // item id 0 bring no item.
    if (each.ItemId() != 0) _itemsProbabilities[each.ItemId()] += each.Chance();
  }
}

std::vector<std::shared_ptr<ItemTemplate>> StaticLoot::GetPossibleItems() const {
  std::vector<std::shared_ptr<ItemTemplate>> items;
  for (const Tables::StaticLootRow& each : Data().Collection()) {
    if (each.ItemId() == 0) continue;
    // Unknown items are left out of the list, so it can be shorter than the table.
    if (auto item = Root().ItemsTemplates().Find(each.ItemId())) {
      items.push_back(std::move(item));
    } else if (MissingRows::Of(Root()).IsFirstMiss<ItemTemplate>(each.ItemId())) {
      GLog::Warning("Could not find inventory item with given ID",
                    {Base::Format("ID: {0}", each.ItemId())});
    }
  }
  return items;
}

std::vector<std::shared_ptr<HeroTemplate>> StaticLoot::GetPossibleHeroes() const {
  std::vector<std::shared_ptr<HeroTemplate>> heroes;
  for (const Tables::StaticLootRow& each : Data().Collection()) {
    if (each.HeroId() != 0) {
      // Unlike unknown items, unknown heroes aren't skipped: each row with a hero id adds one
      // element.
      heroes.push_back(Root().HeroesTemplates().GetOrDefault(each.HeroId(), true));
    }
  }
  return heroes;
}

}  // namespace Brannick::Model
