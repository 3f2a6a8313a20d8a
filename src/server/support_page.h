#pragma once

#include <string>

#include "server/world.h"

namespace Brannick::Server {

// Returns the support page for a path, as HTML:
// - "support/question" takes the question that a player sends
// - "support/unread" is only the number of replies that the player hasn't read
// - "support/privacy" says what the sample game stores
// - any other path shows common questions with answers, new replies, and a form for a question
std::string SupportPage(World& world, const Request& request);

}  // namespace Brannick::Server
