#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "net/contract/network_response.h"

namespace Brannick {

namespace Tables {
enum class AlertType : std::int8_t;
}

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
  // With the table that the request names, if any.
  explicit FlatBuffersNetworkResponse(std::vector<DataUpdatedNotification> notifications,
                                      std::string_view answerTable = {})
      : _notifications(std::move(notifications)), _answerTable(answerTable) {}
  // Stands for a mere text, with which a server answers that is in trouble.
  static FlatBuffersNetworkResponse PlainText();
  bool IsPlainText() const { return _isPlainText; }

  const std::vector<DataUpdatedNotification>& Notifications() const { return _notifications; }
  template <class Table>
  bool WasTypeUpdated() const {
    return HasTable(_notifications, Table::TypeName);
  }

  // Whether the server has not done what it was asked for: it sent a mere text, or an alert without
  // the table that the request names. If it names none, an alert beside others only tells
  // something; but the state of the world may come with any answer.
  bool IsRefusal() const;
  // What the alert is about; nothing when there is none. The player has read its text already.
  std::optional<Tables::AlertType> AlertType() const;
  // The client is too old, the servers are closed, or the player is at another device. Whatever
  // waited for the answer ends with it.
  bool IsGameStopped() const;

 private:
  std::vector<DataUpdatedNotification> _notifications;
  std::string _answerTable;
  bool _isPlainText = false;
};

}  // namespace Brannick
