#pragma once

#include <vector>

#include "base/callback.h"
#include "base/ordered_map.h"

namespace Ostrel::Core::Utils {

// A read-only view of another object's dictionary. Calls a function before every access.
template <class Key, class Value>
class NotifyingReadOnlyDictionary {
 public:
  using Dictionary = Base::OrderedMap<Key, Value>;

  NotifyingReadOnlyDictionary(const Dictionary& dictionary,
                              Base::Callback<void()> beforeAccessAction)
      : _dictionary(dictionary), _beforeAccessAction(std::move(beforeAccessAction)) {}

  bool ContainsKey(const Key& key) const { return Access().Contains(key); }
  // Null when the key is missing.
  const Value* TryGetValue(const Key& key) const { return Access().Find(key); }
  // Throws if the key is missing.
  const Value& operator[](const Key& key) const { return Access().Get(key); }
  size_t Count() const { return Access().size(); }

  std::vector<Key> Keys() const {
    std::vector<Key> keys;
    for (const auto& entry : Access())
      keys.push_back(entry.first);
    return keys;
  }
  std::vector<Value> Values() const {
    std::vector<Value> values;
    for (const auto& entry : Access())
      values.push_back(entry.second);
    return values;
  }

  auto begin() const { return Access().begin(); }
  auto end() const { return _dictionary.end(); }

 private:
  const Dictionary& Access() const {
    _beforeAccessAction();
    return _dictionary;
  }

  const Dictionary& _dictionary;
  const Base::Callback<void()> _beforeAccessAction;
};

}  // namespace Ostrel::Core::Utils
