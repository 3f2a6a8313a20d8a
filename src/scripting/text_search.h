#pragma once

#include <lua.hpp>

namespace Brannick::Scripting {

// Puts `find`, `match`, `gmatch` and `gsub` into the table on the top of the stack. They do what
// the language's own functions do, and count each step: one call of those can take years.
void OpenTextSearch(lua_State* lua);

}  // namespace Brannick::Scripting
