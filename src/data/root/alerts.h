#pragma once

#include <memory>

#include "app/contract/game_response.h"

namespace Brannick::Data {

class DataRoot;

// Whether the answer's alert stops the game: the client is too old, the servers are closed, or the
// player is at another device. Whatever waited for the answer ends with it.
bool IsGameStopped(const DataRoot& dataRoot,
                   const std::shared_ptr<FlatBuffersNetworkResponse>& response);

}  // namespace Brannick::Data
