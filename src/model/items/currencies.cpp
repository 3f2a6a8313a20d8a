/*
 * Ties currencies to the items that represent them and reads their amounts from the player's item
 * inventory. Setup takes the item ids from the game settings, compares each amount with the one it
 * remembered, plays a sound for those that fell and then raises CurrenciesUpdatedEvent. Lookups
 * that find nothing return a shared empty currency, so callers always get a valid reference.
 */
#include "model/items/currencies.h"

#include <algorithm>
#include <array>
#include <tuple>
#include <utility>

#include "app/contract/audio.h"
#include "app/contract/client_configs.h"
#include "app/contract/service_locator.h"
#include "data/root/follow_tables.h"
#include "data/tables/formulas.h"
#include "data/tables/static/game_settings.h"
#include "model/items/currency_used_sounds_config.h"
#include "model/items/items_inventory.h"

namespace Brannick::Model {
namespace {

// Pairs a currency with the getter of its item id. Storing the getter and not the id lets Setup
// read the id again when the settings change.
struct Binding {
  CurrencyType Type;
  uint16_t (Tables::GameSettings::*ItemId)() const;
};

using Settings = Tables::GameSettings;
// The entry at index i belongs to `_currencies[i]`, both in the constructor and in Setup.
constexpr auto kBindings = std::to_array<Binding>({
    {CurrencyType::Energy, &Settings::ItemEnergyId},
    {CurrencyType::Gold, &Settings::ItemGoldId},
    {CurrencyType::Gems, &Settings::ItemGemsId},
    {CurrencyType::Brew, &Settings::ItemBeerId},
    {CurrencyType::Elixir, &Settings::ItemElixirId},
    {CurrencyType::Exp, &Settings::ItemExpId},
    {CurrencyType::AutoLootTicket, &Settings::ItemAutoLootId},
    {CurrencyType::DailySummonToken, &Settings::ItemDailySummonTokenId},
    {CurrencyType::EpicSummonToken, &Settings::ItemEpicSummonTokenId},
    {CurrencyType::ElementalSummonToken, &Settings::ItemElementalSummonTokenId},
    {CurrencyType::PvpReRollCurrency, &Settings::ItemPvpRerollCurrencyId},
    {CurrencyType::ExpeditionSkipTicket, &Settings::ItemExpeditionSkipTicketId},
    {CurrencyType::PvpEnergy, &Settings::PvPCurrencyItemId},
});
// A currency that is missing here or listed twice stops the build. Unknown is exempt because it
// has no item.
static_assert(std::ranges::all_of(Base::kEnumEntries<CurrencyType>,
                                  [](const Base::EnumEntry& entry) {
                                    const auto type = static_cast<CurrencyType>(entry.number);
                                    return type == CurrencyType::Unknown ||
                                           std::ranges::count(kBindings, type, &Binding::Type) == 1;
                                  }),
              "each currency has its item here");

const BasicCurrency _emptyCurrency;

}  // namespace

Tables::PlayerItemRef BasicCurrency::Item() const {
  // Id 0 means that no item is assigned, so the inventory isn't asked. The result is then a
  // default row, the same as when the player has no stack of the item.
  if (_itemTemplateId == 0) return {};
  const auto stack = _inventory->GetLastStack(_itemTemplateId);
  return stack ? stack->Data() : Tables::PlayerItemRef();
}

CurrenciesManager::CurrenciesManager(ServiceLocator& services)
    : _services(services), _dataRoot(*services.DataRoot()) {
  // The loops over `kBindings` also index `_currencies`, so equal sizes keep them in bounds.
  static_assert(kBindings.size() == std::tuple_size_v<decltype(_currencies)>,
                "one for each name of CurrencyType");
  // Only the type and the inventory are fixed here. The item ids come from Setup, which needs the
  // inventory to be set before it reads amounts.
  for (size_t i = 0; i < kBindings.size(); ++i) {
    _currencies[i]._type = kBindings[i].Type;
    _currencies[i]._inventory = &_dataRoot.CurrentPlayerItemsInventory();
  }
  _dataRoot.CurrentPlayerItemsInventory().DataUpdatedEvent.SubscribeOnceAsWeak(
      {this, &CurrenciesManager::OnItemsUpdated});
  Data::FollowTables<Tables::GameSettings>(_dataRoot, *this, &CurrenciesManager::Setup);
}

bool CurrenciesManager::HasEnoughCurrency(int64_t expectedAmount, CurrencyType currencyType) const {
  return GetCurrency(currencyType).CurrentAmount() >= expectedAmount;
}

const BasicCurrency& CurrenciesManager::GetCurrency(CurrencyType currencyType) const {
  const auto* const found = std::ranges::find(_currencies, currencyType, &BasicCurrency::_type);
  return found == _currencies.end() ? _emptyCurrency : *found;
}

const BasicCurrency& CurrenciesManager::GetCurrency(uint16_t itemTemplateId) const {
  // The first match wins, so if the settings gave two currencies the same item, the one listed
  // earlier in `kBindings` would be returned.
  const auto* const found =
      std::ranges::find(_currencies, itemTemplateId, &BasicCurrency::_itemTemplateId);
  return found == _currencies.end() ? _emptyCurrency : *found;
}

int32_t CurrenciesManager::GetGemCostForTime(float secondsToEnd) const {
  return Tables::GemCostForTime(secondsToEnd, _dataRoot.GameSettings());
}

void CurrenciesManager::Setup() {
  // All ids are assigned before the next loop, which reads the amounts and passes the ids to
  // GetCurrencyType.
  for (size_t i = 0; i < kBindings.size(); ++i)
    _currencies[i]._itemTemplateId = (_dataRoot.GameSettings().*kBindings[i].ItemId)();
  for (BasicCurrency& currency : _currencies) {
    // Stores the new amount and returns the old one in a single step. If gold drops from 100 to
    // 80, `before` is 100 and `_lastAmount` is 80, so the sound plays. An equal or higher amount
    // stays silent.
    const uint32_t before = std::exchange(currency._lastAmount, currency.CurrentAmount());
    if (currency._lastAmount < before) {
      PlayUsedCurrencySound(GetCurrencyType(currency._itemTemplateId));
    }
  }
  // Raised once after all amounts are stored, even if none of them has changed.
  CurrenciesUpdatedEvent.Invoke({});
}

void CurrenciesManager::PlayUsedCurrencySound(CurrencyType currencyType) const {
  const ClientConfigs* const configs = _services.ClientConfigs();
  IAudioManager* const audio = _services.AudioManager();
  // Sounds are optional: without the configs or the audio manager, Setup still finishes its
  // update.
  if (!configs || !configs->CurrencyUsedSoundsConfig() || !audio) return;
  const std::string sound = configs->CurrencyUsedSoundsConfig()->GetSound(currencyType);
  if (!sound.empty()) audio->PlaySound(AudioResource(sound));
}

}  // namespace Brannick::Model
