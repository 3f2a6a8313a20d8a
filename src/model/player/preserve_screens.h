#pragma once

#include <vector>

#include "app/contract/forward.h"
#include "data/root/data_root.h"

namespace Brannick::Model {

// The closed screens that stay loaded. They depend on the platform and the device's memory.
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
