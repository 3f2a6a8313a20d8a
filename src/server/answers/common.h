#pragma once

#include "server/world.h"

// What several answers have.
namespace Brannick::Server {

// By these clients see that they lack data or pictures.
void AddVersions(Call& call);
void AddWorldState(Call& call);
void AddLogin(const Account& account, Answer& answer);
void AddUnreadMessages(const Account& account, Answer& answer);

}  // namespace Brannick::Server
