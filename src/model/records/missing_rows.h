#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <set>
#include <typeindex>
#include <utility>

#include "base/weak.h"
#include "data/root/data_root.h"

namespace Brannick::Model {

// What stands for the rows that the tables of a data root lack. It lives as long as the objects
// made from rows do, so whoever has one needn't know which it is.
class MissingRows {
 public:
  explicit MissingRows(Data::DataRoot& dataRoot) : _dataRoot(&dataRoot) {}

  static MissingRows& Of(Data::DataRoot& dataRoot);

  // With all fields at their defaults.
  template <class Wrapper>
  std::shared_ptr<Wrapper> Get() {
    std::shared_ptr<void>& row = _rows[typeid(Wrapper)];
    if (!row) row = Wrapper::CreateEmpty(*_dataRoot);
    return std::static_pointer_cast<Wrapper>(row);
  }
  // True once for each, for the log: they are asked for again and again.
  template <class Wrapper>
  bool IsFirstMiss(uint64_t id) {
    return _missed.emplace(typeid(Wrapper), id).second;
  }

 private:
  Base::Weak<Data::DataRoot> _dataRoot;
  std::map<std::type_index, std::shared_ptr<void>> _rows;
  std::set<std::pair<std::type_index, uint64_t>> _missed;
};

}  // namespace Brannick::Model
