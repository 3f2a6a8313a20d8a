#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "base/ordered_map.h"
#include "battle/engine/controllers/consumables.h"
#include "battle/setup/forward.h"
#include "model/items/item_template.h"

namespace Brannick::Setup {

// An item that can be used in the battle: its data for the scene, and how often it was used since
// the last report.
class VanticBattleConsumableData {
 public:
  struct Texts {
    std::string Name;
    std::string Description;
  };

  VanticBattleConsumableData(uint64_t referenceId, const Battle::BattleConsumableInfo& info,
                             std::shared_ptr<Model::ItemTemplate> itemTemplate, Texts texts)
      : _referenceId(referenceId),
        _battleConsumableInfo(info),
        _originalCount(info.Count()),
        _itemTemplate(std::move(itemTemplate)),
        _texts(std::move(texts)) {}

  // The id of the player's item stack.
  uint64_t ReferenceId() const { return _referenceId; }
  uint64_t IconFileId() const { return _itemTemplate->Data().File(); }
  const std::string& Name() const { return _texts.Name; }
  const std::string& Description() const { return _texts.Description; }
  int64_t MaxStack() const { return _itemTemplate->Data().BatleStackSize(); }
  const std::shared_ptr<Model::ItemTemplate>& ItemTemplate() const { return _itemTemplate; }

  uint32_t UsedCount() const { return _originalCount - _battleConsumableInfo.Count(); }
  void ResetCounter() { _originalCount = _battleConsumableInfo.Count(); }

 private:
  uint64_t _referenceId;
  const Battle::BattleConsumableInfo& _battleConsumableInfo;
  uint32_t _originalCount;
  std::shared_ptr<Model::ItemTemplate> _itemTemplate;
  Texts _texts;
};

using ConsumablesDisplayData =
    Base::OrderedMap<const Battle::BattleConsumableInfo*, VanticBattleConsumableData>;

}  // namespace Brannick::Setup
