/*
 * Looks at the stored alert only if this response has updated the alert table, so that an alert
 * from an earlier answer doesn't count again.
 */
#include "data/root/alerts.h"

#include "data/root/data_root.h"
#include "data/tables/player/server_state.h"

namespace Brannick::Data {

bool IsGameStopped(const DataRoot& dataRoot,
                   const std::shared_ptr<FlatBuffersNetworkResponse>& response) {
  using enum Tables::AlertType;
  if (!response || !response->WasTypeUpdated<Tables::Alert>()) return false;
  const Tables::AlertType type = dataRoot.Alert().Type();
  return type == VersionTooOld || type == Maintenance || type == DeviceConflict;
}

}  // namespace Brannick::Data
