#pragma once

#include "server/world.h"

namespace Brannick::Server {

// Saves the progress of the running tutorial, which clients send with their requests.
void SaveTutorial(PlayerCall& call);

void CompleteTutorial(Account& account, const std::string& type);
void CompleteAllTutorials(const World& world, Account& account);

}  // namespace Brannick::Server
