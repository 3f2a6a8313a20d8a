#pragma once

#include <cstdint>

#include "server/world.h"

namespace Brannick::Server {

// Counts a deed for all quests that ask for it. Functions that answer requests call this with what
// the player did.
void CountDeed(PlayerCall& call, Schema::Deed deed, std::uint32_t times = 1);

// Called after each request. Updates quests that ask how far the player has come, and replaces
// those that are done.
void UpdateQuests(PlayerCall& call);

// Restarts all quests of this type.
void RestartQuests(const World& world, Account& account, Tables::QuestType type);

}  // namespace Brannick::Server
