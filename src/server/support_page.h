#pragma once

#include <string>

#include "server/request.h"

namespace Brannick::Server {

// The page of the support desk, as HTML: questions with their answers, and a form for one's own.
// Below "support/question" it takes what the form sends.
std::string SupportPage(const Request& request);

}  // namespace Brannick::Server
