#pragma once

#include <cstdint>

#include "server/world.h"

// Keeps the files of players small, however long they play.
namespace Brannick::Server {

// Removes records that are over and that no client asks for any more. Call this only when the
// client has received all changes, or has no records yet.
void ForgetOldRecords(const World& world, Account& account, std::int64_t now);

// Whether the mailbox has room for another message. If it is full, deletes a message that is read
// and has no rewards left.
bool HasRoomForMessage(Account& account);

}  // namespace Brannick::Server
