#pragma once

#include <memory>

#include "base/weak.h"
#include "data/root/data_root.h"

namespace Brannick::Model {

// Base of what is made from one row of a table. It goes on reading its last row when that is gone.
template <class Self, class RowType>
class RowWrapper {
 public:
  // With a row in which every field has its default.
  static std::shared_ptr<Self> CreateEmpty(Data::DataRoot& dataRoot) {
    auto empty = std::make_shared<Self>();
    empty->UpdateData(dataRoot, RowType());
    return empty;
  }

  const RowType& Data() const { return _data; }

  // False when it has this very row already.
  bool UpdateData(Data::DataRoot& dataRoot, const RowType& row) {
    if (_dataRoot == &dataRoot && _data.IsSameAs(row)) return false;
    _dataRoot = &dataRoot;
    _data = row;
    return true;
  }

 protected:
  // The one that holds the row: there may be several.
  Data::DataRoot& Root() const { return *_dataRoot; }

 private:
  Base::Weak<Data::DataRoot> _dataRoot;
  RowType _data;
};

}  // namespace Brannick::Model
