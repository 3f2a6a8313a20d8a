#pragma once

#include <optional>
#include <string>

#include "server/world.h"

namespace Brannick::Server {

// A version of the static data that only those developers play with who have chosen it: all heroes
// are twice as strong.
inline constexpr const char* kDraft = "strong_heroes";

StaticData MakeDraft(const World& world);
// Nothing for whoever plays with the published data.
std::optional<StaticData> FindDraft(const Call& call);

// The players whom this server knows, as JSON.
std::string ListAccounts(World& world);

}  // namespace Brannick::Server
