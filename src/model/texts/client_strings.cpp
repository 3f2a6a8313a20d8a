#include "model/texts/client_strings.h"

namespace Brannick::Model {
namespace {

const Data::RegisteredObject<ClientStringsCache> registered;

std::optional<std::string> Translation(const Tables::StaticClientStringEntity& row,
                                       DeviceLanguage language) {
  switch (language) {
    case DeviceLanguage::French:
      return row.ValueFR();
    case DeviceLanguage::German:
      return row.ValueDE();
    case DeviceLanguage::Italian:
      return row.ValueIT();
    case DeviceLanguage::Japanese:
      return row.ValueJP();
    case DeviceLanguage::Polish:
      return row.ValuePL();
    case DeviceLanguage::Portuguese:
      return row.ValuePT();
    case DeviceLanguage::Russian:
      return row.ValueRU();
    case DeviceLanguage::Spanish:
      return row.ValueES();
    default:
      return std::nullopt;
  }
}

}  // namespace

std::optional<std::string> ClientString::Get(DeviceLanguage language) const {
  std::optional<std::string> translation = Translation(Data(), language);
  return translation && !translation->empty() ? translation : Data().Value();
}

std::shared_ptr<ClientString> ClientStringsCache::GetOrDefault(uint32_t id) {
  UpdateCacheIfNecessary();
  const std::shared_ptr<ClientString>* const found = _cache.Find(id);
  return found ? *found : nullptr;
}

void ClientStringsCache::RefreshCache() {
  ArrayDataCache::RefreshCache();
  _cache.Clear();
  for (const auto& [key, text] : Objects())
    _cache.Set(text->Data().Id(), text);
}

}  // namespace Brannick::Model
