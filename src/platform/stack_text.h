#pragma once

#include <string>

namespace Platform {

// The functions that are running on this thread, innermost first, one a line with file and line
// number. Leaves out itself and `skip` more.
std::string StackText(int skip = 0);

}  // namespace Platform
