#pragma once

#include <algorithm>
#include <vector>

#include "base/ordered_map.h"
#include "platform/fields/fields.h"

namespace Ostrel::Vantic {

// A dictionary that scenes store as a list of keys and a list of values. To use it as a field of a
// component, derive a class with fixed types from it, and call AfterLoading when the component
// wakes up.
template <class Key, class Value>
class VanticSerializedDictionary : public Base::OrderedMap<Key, Value> {
 public:
  void BeforeSaving() {
    _keyData.clear();
    _valueData.clear();
    for (const auto& [key, value] : *this) {
      _keyData.push_back(key);
      _valueData.push_back(value);
    }
  }
  // If a key occurs more than once, its last value is used. Keys without a value and values without
  // a key are ignored.
  void AfterLoading() {
    this->Clear();
    const size_t count = std::min(_keyData.size(), _valueData.size());
    for (size_t i = 0; i < count; ++i)
      this->Set(_keyData[i], _valueData[i]);
  }

  void Describe(Platform::Fields& fields) { fields(FIELDS(_keyData, _valueData)); }

 private:
  std::vector<Key> _keyData;
  std::vector<Value> _valueData;
};

}  // namespace Ostrel::Vantic
