#include "app/contract/game_response.h"

#include "data/tables/binding.h"
#include "data/tables/player/rewards.h"
#include "data/tables/player/server_state.h"

namespace Brannick {

FlatBuffersNetworkResponse FlatBuffersNetworkResponse::MereText() {
  FlatBuffersNetworkResponse response;
  response._isMereText = true;
  return response;
}

bool FlatBuffersNetworkResponse::IsRefusal() const {
  return _isMereText || (WasTypeUpdated<Tables::Alert>() && !WasTypeUpdated<Tables::Rewards>());
}

std::optional<Tables::AlertType> FlatBuffersNetworkResponse::AlertType() const {
  const auto alert =
      std::ranges::find(_notifications, Tables::Alert::TypeName, &DataUpdatedNotification::Name);
  if (alert == _notifications.end()) return std::nullopt;
  return Tables::Bind<Tables::Alert>(alert->Buffer).Type();
}

bool FlatBuffersNetworkResponse::IsGameStopped() const {
  using enum Tables::AlertType;
  const auto type = AlertType();
  return type == VersionTooOld || type == Maintenance || type == DeviceConflict;
}

}  // namespace Brannick
