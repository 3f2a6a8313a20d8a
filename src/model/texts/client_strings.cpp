#include "model/texts/client_strings.h"

#include "data/root/language_codes.h"
#include "data/tables/translations.h"

namespace Brannick::Model {
namespace {

const Data::RegisteredObject<ClientStringsCache> registered;

}  // namespace

std::optional<std::string> ClientString::Get(DeviceLanguage language) const {
  return Tables::TextIn(Data(), Data::CodeOf(language));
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
