#pragma once

#include <algorithm>
#include <optional>
#include <type_traits>
#include <utility>

#include "base/ordered_map.h"

namespace Ostrel::Core::Utils {

namespace CollectionsExtensions {

// Returns false if the collection already contains the element.
template <class Collection>
bool AddUnique(Collection& collection, typename Collection::value_type element) {
  if (std::ranges::find(collection, element) != collection.end()) return false;
  collection.push_back(std::move(element));
  return true;
}

}  // namespace CollectionsExtensions

namespace DictionaryExtensions {

// Returns a default value if the key is missing.
template <class Key, class Value, Base::Places places>
Value GetValueOrDefault(const Base::OrderedMap<Key, Value, places>& dictionary,
                        const std::type_identity_t<Key>& key) {
  const Value* const value = dictionary.Find(key);
  return value ? *value : Value();
}

}  // namespace DictionaryExtensions

namespace IDictionaryExtensions {

// Removes every entry for which `match(key, value)` returns true. `match` may change the dictionary
// too.
template <class Key, class Value, Base::Places places, class Match>
void RemoveAll(Base::OrderedMap<Key, Value, places>& dictionary, Match match) {
  dictionary.RemoveIf(std::move(match));
}

}  // namespace IDictionaryExtensions

namespace EnumExtensions {

// Returns the enumerator of `To` with the same number, even if it has no name there. Returns
// nullopt if the number doesn't fit into `To`.
template <class To, class From>
std::optional<To> ConvertEnum(From value) {
  using Number = std::underlying_type_t<To>;
  const auto number = static_cast<std::underlying_type_t<From>>(value);
  if (!std::in_range<Number>(number)) return std::nullopt;
  return static_cast<To>(number);
}

}  // namespace EnumExtensions

}  // namespace Ostrel::Core::Utils
