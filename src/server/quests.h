#pragma once

#include <cstdint>

#include "server/world.h"

namespace Brannick::Server {

// Counts for all quests that ask for it. Whoever answers a request calls it with what the player
// did.
void CountDeed(PlayerCall& call, Schema::Deed deed, std::uint32_t times = 1);

// After each request: quests that ask how far the player is, and new ones for those that are done.
void UpdateQuests(PlayerCall& call);

// Quests of that type begin anew.
void RestartQuests(const World& world, Account& account, Tables::QuestType type);

}  // namespace Brannick::Server
