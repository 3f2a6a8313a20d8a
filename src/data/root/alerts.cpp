#include "data/root/alerts.h"

#include "data/root/data_root.h"
#include "data/tables/player/server_state.h"

namespace Brannick::Data {

bool IsGameStopped(const DataRoot& dataRoot, const std::vector<DataUpdatedNotification>& batch) {
  using enum Tables::AlertType;
  if (!HasTable(batch, Tables::Alert::TypeName)) return false;
  const Tables::AlertType type = dataRoot.Alert().Type();
  return type == VersionTooOld || type == Maintenance || type == DeviceConflict;
}

}  // namespace Brannick::Data
