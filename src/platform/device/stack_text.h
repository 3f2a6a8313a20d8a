#pragma once

#include <string>

namespace Platform {

// The functions that are running on this thread, innermost first, one a line with file and line
// number. Leaves out itself and `skip` more.
std::string StackText(int skip = 0);

// What the compiler calls a function or type, as it is written in the code.
std::string Demangle(const char* name);

}  // namespace Platform
