#pragma once

#include "server/world.h"

namespace Brannick::Server {

// Saves how far the running tutorial is. Clients send this with their requests.
void SaveTutorial(PlayerCall& call);

void CompleteTutorial(Account& account, const std::string& type);
void CompleteAllTutorials(const World& world, Account& account);

}  // namespace Brannick::Server
