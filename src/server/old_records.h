#pragma once

#include <cstdint>

#include "server/world.h"

// What keeps the file of a player small, however long they play.
namespace Brannick::Server {

// Drops what is over and what no client asks for any more. Call it only when the client has been
// told of all changes, or knows nothing yet.
void ForgetOldRecords(const World& world, Account& account, std::int64_t now);

// Makes room in a full mailbox, if there is a message that the player is done with.
bool HasRoomForMessage(Account& account);

}  // namespace Brannick::Server
