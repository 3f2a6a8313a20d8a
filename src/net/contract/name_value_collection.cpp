#include "net/contract/name_value_collection.h"

#include "base/text.h"

namespace Brannick::Net {

void NameValueCollection::Add(std::string_view name, std::string_view value) {
  for (Entry& entry : _entries) {
    if (!Base::EqualIgnoringCase(entry.Name, name)) continue;
    entry.Value.append(",").append(value);
    return;
  }
  _entries.push_back({std::string(name), std::string(value)});
}

const std::string* NameValueCollection::Find(std::string_view name) const {
  for (const Entry& entry : _entries) {
    if (Base::EqualIgnoringCase(entry.Name, name)) return &entry.Value;
  }
  return nullptr;
}

}  // namespace Brannick::Net
