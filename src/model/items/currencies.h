#pragma once

#include <array>
#include <cstdint>

#include "app/contract/forward.h"
#include "base/enum_names.h"
#include "base/liveness.h"
#include "data/root/data_root.h"
#include "data/tables/player/inventory.h"
#include "framework/core/events/weak_event.h"
#include "model/items/currency_type.h"

namespace Brannick::Model {

class ItemsInventory;

// One currency, which is an item. If the player has several stacks of the item, only the last one
// counts.
class BasicCurrency final {
 public:
  // Empty if the player has no such item.
  Tables::PlayerItemRef Item() const;
  uint32_t CurrentAmount() const { return Item().Amount(); }
  uint32_t MaxAmount() const { return _type == CurrencyType::Unknown ? 0 : UINT32_MAX; }
  static constexpr bool HasMax() { return false; }
  static constexpr bool IsAutoRenewable() { return false; }
  static constexpr bool DisplayMaxAmount() { return false; }
  uint16_t ItemTemplateId() const { return _itemTemplateId; }

 private:
  friend class CurrenciesManager;

  CurrencyType _type = CurrencyType::Unknown;
  uint16_t _itemTemplateId = 0;
  ItemsInventory* _inventory = nullptr;
  uint32_t _lastAmount = 0;
};
using ICurrency = BasicCurrency;

// The currencies are items that the player owns. The game's settings say which ones.
class CurrenciesManager final : public Base::Living {
 public:
  explicit CurrenciesManager(ServiceLocator& services);

  // Raised whenever the items or the settings have changed.
  Ostrel::Core::BevitorWeakEvent<Ostrel::Core::EventArgs> CurrenciesUpdatedEvent;

  bool HasEnoughCurrency(int64_t expectedAmount, CurrencyType currencyType) const;
  // Returns an empty currency if the type or the item is unknown.
  const BasicCurrency& GetCurrency(CurrencyType currencyType) const;
  const BasicCurrency& GetCurrency(uint16_t itemTemplateId) const;
  CurrencyType GetCurrencyType(uint16_t itemTemplateId) const {
    return GetCurrency(itemTemplateId)._type;
  }

  // What it costs to skip the rest of a waiting time.
  int32_t GetGemCostForTime(float secondsToEnd) const;

 private:
  void OnItemsUpdated(const Ostrel::Core::EventArgs&) { Setup(); }
  void Setup();
  void PlayUsedCurrencySound(CurrencyType currencyType) const;

  ServiceLocator& _services;
  Data::DataRoot& _dataRoot;
  // All currencies except `Unknown`. If several currencies have the same item, a search by item
  // finds the first one.
  std::array<BasicCurrency, Base::kEnumEntries<CurrencyType>.size() - 1> _currencies;
};

}  // namespace Brannick::Model
