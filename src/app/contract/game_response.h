#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "net/contract/network_response.h"

namespace Brannick {

// One table that came with an answer, or was loaded from the device.
struct DataUpdatedNotification {
  std::string Name;
  std::vector<uint8_t> Buffer;  // its bytes; empty when it was loaded from the device
  bool WasLoadedLocally = false;
};

// Whether a batch of tables has one of that name. Batches are short.
inline bool HasTable(const std::vector<DataUpdatedNotification>& batch, std::string_view name) {
  return std::ranges::find(batch, name, &DataUpdatedNotification::Name) != batch.end();
}

// The answer of the game server. Its tables are in the data root before anybody sees it.
class FlatBuffersNetworkResponse final : public Net::INetworkResponse {
 public:
  FlatBuffersNetworkResponse() = default;
  explicit FlatBuffersNetworkResponse(std::vector<DataUpdatedNotification> notifications)
      : _notifications(std::move(notifications)) {}

  const std::vector<DataUpdatedNotification>& Notifications() const { return _notifications; }
  template <class Table>
  bool WasTypeUpdated() const {
    return HasTable(_notifications, Table::TypeName);
  }

 private:
  std::vector<DataUpdatedNotification> _notifications;
};

}  // namespace Brannick
