#pragma once

#include <algorithm>
#include <optional>
#include <type_traits>
#include <utility>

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

// For the maps of the standard library and Base::OrderedMap alike.
namespace DictionaryExtensions {

// The empty value of the type when the key is missing.
template <class Dictionary, class Key>
typename Dictionary::mapped_type GetValueOrDefault(const Dictionary& dictionary, const Key& key) {
  if constexpr (requires { dictionary.Find(key); }) {
    const auto* value = dictionary.Find(key);
    return value ? *value : typename Dictionary::mapped_type();
  } else {
    const auto entry = dictionary.find(key);
    return entry == dictionary.end() ? typename Dictionary::mapped_type() : entry->second;
  }
}

// Removes every entry for which the match, given key and value, holds.
template <class Dictionary, class Match>
void RemoveAll(Dictionary& dictionary, Match match) {
  if constexpr (requires { dictionary.RemoveIf(match); }) {
    dictionary.RemoveIf(match);
  } else {
    std::erase_if(dictionary, [&](const auto& entry) { return match(entry.first, entry.second); });
  }
}

}  // namespace DictionaryExtensions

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
