#pragma once

#include <string>

namespace Platform {

// Returns the functions that are running on this thread, innermost first, one per line, with file
// and line number. Leaves out itself and the next `skip` functions.
std::string StackText(int skip = 0);

// Turns the compiler's name of a function or type into the name in the code.
std::string Demangle(const char* name);

}  // namespace Platform
