#pragma once

#include "server/world.h"

namespace Brannick::Server {

// Requests tell how far the running tutorial is. That is saved together with what they do.
void SaveTutorial(PlayerCall& call);

void CompleteTutorial(Account& account, const std::string& type);
void CompleteAllTutorials(const World& world, Account& account);

}  // namespace Brannick::Server
