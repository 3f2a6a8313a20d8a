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

// A table that came with an answer of the server, or was loaded from the device.
struct DataUpdatedNotification {
  std::string Name;
  std::vector<uint8_t> Buffer;  // its bytes; empty if it was loaded from the device
  bool WasLoadedLocally = false;
};

// Whether the batch contains a table of this name. Batches are short, so a linear search is enough.
inline bool HasTable(const std::vector<DataUpdatedNotification>& batch, std::string_view name) {
  return std::ranges::find(batch, name, &DataUpdatedNotification::Name) != batch.end();
}

// An answer of the game server. Its tables are already in DataRoot, the store of all game data,
// when game code receives the answer.
class FlatBuffersNetworkResponse final : public Net::INetworkResponse {
 public:
  FlatBuffersNetworkResponse() = default;
  // `answerTable` is the table that the request expects, or empty.
  explicit FlatBuffersNetworkResponse(std::vector<DataUpdatedNotification> notifications,
                                      std::string_view answerTable = {})
      : _notifications(std::move(notifications)), _answerTable(answerTable) {}
  // Creates an answer that is only plain text, which servers send when they have problems.
  static FlatBuffersNetworkResponse PlainText();
  bool IsPlainText() const { return _isPlainText; }

  const std::vector<DataUpdatedNotification>& Notifications() const { return _notifications; }
  template <class Table>
  bool WasTypeUpdated() const {
    return HasTable(_notifications, Table::TypeName);
  }

  // Returns true if the server refused the request. It then sent plain text, or an alert without
  // the table that the request expects. If the request expects no table, an alert is a refusal if
  // it came alone or only with the world state, which any answer may contain.
  bool IsRefusal() const;
  // The type of the alert, if there is one. The player has already seen its text.
  std::optional<Tables::AlertType> AlertType() const;
  // Whether the game can't continue because the client is too old, the servers are closed, or the
  // player is using another device. Everything that waited for the answer must then end, too.
  bool IsGameStopped() const;

 private:
  std::vector<DataUpdatedNotification> _notifications;
  std::string _answerTable;
  bool _isPlainText = false;
};

}  // namespace Brannick
