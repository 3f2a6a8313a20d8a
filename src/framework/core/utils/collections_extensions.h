#pragma once

#include <algorithm>
#include <optional>
#include <type_traits>
#include <utility>

#include "base/ordered_map.h"

namespace Ostrel::Core::Utils {

namespace CollectionsExtensions {

// False when the element is there already.
template <class Collection>
bool AddUnique(Collection& collection, typename Collection::value_type element) {
  if (std::ranges::find(collection, element) != collection.end()) return false;
  collection.push_back(std::move(element));
  return true;
}

}  // namespace CollectionsExtensions

namespace DictionaryExtensions {

// The empty value of the type when the key is missing.
template <class Key, class Value, Base::Places places>
Value GetValueOrDefault(const Base::OrderedMap<Key, Value, places>& dictionary,
                        const std::type_identity_t<Key>& key) {
  const Value* const value = dictionary.Find(key);
  return value ? *value : Value();
}

}  // namespace DictionaryExtensions

namespace IDictionaryExtensions {

// Removes every entry for which the match, given key and value, holds. The match may change the
// dictionary, too.
template <class Key, class Value, Base::Places places, class Match>
void RemoveAll(Base::OrderedMap<Key, Value, places>& dictionary, Match match) {
  dictionary.RemoveIf(std::move(match));
}

}  // namespace IDictionaryExtensions

namespace EnumExtensions {

// The enumerator of another enumeration with the same number, whether it has a name there or not.
// Nothing when the number does not fit.
template <class To, class From>
std::optional<To> ConvertEnum(From value) {
  using Number = std::underlying_type_t<To>;
  const auto number = static_cast<std::underlying_type_t<From>>(value);
  if (!std::in_range<Number>(number)) return std::nullopt;
  return static_cast<To>(number);
}

}  // namespace EnumExtensions

}  // namespace Ostrel::Core::Utils
