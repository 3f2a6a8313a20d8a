#pragma once

#include <memory>
#include <string>

#include "model/records/reward_entry_slot.h"

namespace Brannick::Model {
class ItemTemplate;
}

namespace Brannick::Ui {

// Shows what is in a chest with some minutes of production as the gold or elixir that it brings.
class IdleResourcesConverter {
 public:
  struct Item {
    std::shared_ptr<Model::ItemTemplate> Template;
    uint32_t Amount = 0;
    std::string Label;  // markup in front of the amount
  };

  explicit IdleResourcesConverter(const Data::DataRoot& dataRoot) : _dataRoot(dataRoot) {}

  // By what that level of the campaign yields. What is no such chest stays as it is.
  Model::RewardEntrySlot ConvertUsableItem(const Item& item, uint32_t levelNo) const;
  // The leading digits of large amounts.
  static uint32_t TrimConvertedAmount(uint32_t amount);

 private:
  const Data::DataRoot& _dataRoot;
};

}  // namespace Brannick::Ui
