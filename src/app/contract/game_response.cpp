#include "app/contract/game_response.h"

#include "data/tables/binding.h"
#include "data/tables/player/server_state.h"

namespace Brannick {

FlatBuffersNetworkResponse FlatBuffersNetworkResponse::PlainText() {
  FlatBuffersNetworkResponse response;
  response._isPlainText = true;
  return response;
}

bool FlatBuffersNetworkResponse::IsRefusal() const {
  if (_isPlainText || !WasTypeUpdated<Tables::Alert>()) return _isPlainText;
  if (!_answerTable.empty()) return !HasTable(_notifications, _answerTable);
  return std::ranges::all_of(_notifications, [](const auto& each) {
    return each.Name == Tables::Alert::TypeName || each.Name == Tables::WorldState::TypeName;
  });
}

std::optional<Tables::AlertType> FlatBuffersNetworkResponse::AlertType() const {
  // If an answer has several alerts, the last one counts. It is also the one that DataRoot, the
  // store of all game data, keeps.
  const auto alert =
      std::find_if(_notifications.rbegin(), _notifications.rend(),
                   [](const auto& each) { return each.Name == Tables::Alert::TypeName; });
  if (alert == _notifications.rend()) return std::nullopt;
  return Tables::Bind<Tables::Alert>(alert->Buffer).Type();
}

bool FlatBuffersNetworkResponse::IsGameStopped() const {
  using enum Tables::AlertType;
  const auto type = AlertType();
  return type == VersionTooOld || type == Maintenance || type == DeviceConflict;
}

}  // namespace Brannick
