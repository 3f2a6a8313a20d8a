#pragma once

#include <optional>
#include <string>

#include "server/world.h"

namespace Brannick::Server {

// A version of the static data in which all heroes are twice as strong. Only developers who have
// chosen it play with it.
inline constexpr const char* kDraft = "strong_heroes";

StaticData MakeDraft(const World& world);
// Returns nothing if the client uses the published data.
std::optional<StaticData> FindDraft(const Call& call);

// Returns all players that this server knows, as JSON.
std::string ListAccounts(World& world);

}  // namespace Brannick::Server
