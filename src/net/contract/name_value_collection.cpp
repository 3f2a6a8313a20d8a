#include "net/contract/name_value_collection.h"

#include <algorithm>

namespace Brannick::Net {
namespace {

char Lower(char letter) {
  return letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter - 'A' + 'a') : letter;
}

bool IsSameName(std::string_view a, std::string_view b) {
  return std::ranges::equal(a, b, {}, Lower, Lower);
}

}  // namespace

void NameValueCollection::Add(std::string_view name, std::string_view value) {
  for (Entry& entry : _entries) {
    if (!IsSameName(entry.Name, name)) continue;
    entry.Value.append(",").append(value);
    return;
  }
  _entries.push_back({std::string(name), std::string(value)});
}

const std::string* NameValueCollection::Find(std::string_view name) const {
  for (const Entry& entry : _entries) {
    if (IsSameName(entry.Name, name)) return &entry.Value;
  }
  return nullptr;
}

}  // namespace Brannick::Net
