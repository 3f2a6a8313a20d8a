#pragma once

#include <vector>

#include "app/contract/forward.h"
#include "data/root/data_root.h"

namespace Brannick::Model {

// Which closed screens stay loaded, by platform and by how much memory the device has.
class PreserveScreensCache final {
 public:
  explicit PreserveScreensCache(const Data::DataRoot& dataRoot) : _dataRoot(dataRoot) {}

  std::vector<PanelType> KeepScreensAndroidHD() const;
  std::vector<PanelType> KeepScreensAndroidSD() const;
  std::vector<PanelType> KeepScreensIosHD() const;
  std::vector<PanelType> KeepScreensIosSD() const;

 private:
  const Data::DataRoot& _dataRoot;
};

}  // namespace Brannick::Model
