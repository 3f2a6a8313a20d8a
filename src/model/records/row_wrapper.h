#pragma once

#include <memory>

#include "base/weak.h"
#include "data/root/data_root.h"

namespace Brannick::Model {

// The base class of objects that are made from one row of a table. If the row disappears from the
// table, the object keeps it.
template <class Self, class RowType>
class RowWrapper {
 public:
  // Creates an object with a row whose fields all have their default values.
  static std::shared_ptr<Self> CreateEmpty(Data::DataRoot& dataRoot) {
    auto empty = std::make_shared<Self>();
    empty->UpdateData(dataRoot, RowType());
    return empty;
  }

  const RowType& Data() const { return _data; }

  // Returns false if the object already has exactly this row.
  bool UpdateData(Data::DataRoot& dataRoot, const RowType& row) {
    if (_dataRoot == &dataRoot && _data.IsSameAs(row)) return false;
    _dataRoot = &dataRoot;
    _data = row;
    return true;
  }

 protected:
  // The data root that contains the row. There may be several data roots.
  Data::DataRoot& Root() const { return *_dataRoot; }

 private:
  Base::Weak<Data::DataRoot> _dataRoot;
  RowType _data;
};

}  // namespace Brannick::Model
