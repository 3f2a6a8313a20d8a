#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "data/root/data_cache.h"
#include "data/root/local_data_types.h"
#include "data/tables/static/texts.h"
#include "model/records/row_wrapper.h"

namespace Brannick::Model {

using Data::DeviceLanguage;

// One text of the client in all languages.
class ClientString final : public RowWrapper<ClientString, Tables::StaticClientStringEntity> {
 public:
  // English if there is no translation. Returns nullopt if that is missing, too.
  std::optional<std::string> Get(DeviceLanguage language) const;
};

inline std::string KeyOfClientString(const Tables::StaticClientStringEntity& row) {
  return row.Key().value_or("");
}

class ClientStringsCache final
    : public Data::ArrayDataCache<Tables::StaticClientStrings, ClientString, KeyOfClientString> {
 public:
  explicit ClientStringsCache(Data::DataRoot& dataRoot) : ArrayDataCache(dataRoot) {}

  // This function and the next return null if there is no such text.
  std::shared_ptr<ClientString> GetOrDefault(std::string_view key) { return Find(key); }
  std::shared_ptr<ClientString> GetOrDefault(uint32_t id);
  // Whether the texts have been loaded.
  bool IsValid() { return !Data().empty(); }

 private:
  void RefreshCache() override;

  Base::OrderedMap<uint32_t, std::shared_ptr<ClientString>> _cache;  // by id
};

}  // namespace Brannick::Model
