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

// Empty objects that replace rows which are missing in the tables of a data root. They live as long
// as the objects of real rows, so callers needn't know the difference.
class MissingRows {
 public:
  explicit MissingRows(Data::DataRoot& dataRoot) : _dataRoot(&dataRoot) {}

  static MissingRows& Of(Data::DataRoot& dataRoot);

  // Returns an object whose fields all have their default values.
  template <class Wrapper>
  std::shared_ptr<Wrapper> Get() {
    std::shared_ptr<void>& row = _rows[typeid(Wrapper)];
    if (!row) row = Wrapper::CreateEmpty(*_dataRoot);
    return std::static_pointer_cast<Wrapper>(row);
  }
  // Returns true only once for each id, to keep repeated warnings out of the log.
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
