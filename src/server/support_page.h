#pragma once

#include <string>

#include "server/world.h"

namespace Brannick::Server {

// The page of the support desk, as HTML: questions with their answers, the replies to whoever has
// asked, and a form for one's own question. Below "support/question" it takes what the form sends,
// below "support/unread" it tells how many replies wait for a player, and "support/privacy" says
// what the sample game stores.
std::string SupportPage(World& world, const Request& request);

}  // namespace Brannick::Server
