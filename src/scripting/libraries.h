#pragma once

#include <lua.hpp>

namespace Brannick::Scripting {

// Gives a new interpreter what scripts may use: the basic functions, texts, tables, numbers and
// UTF-8, and nothing that reads files, loads code or looks into the interpreter.
//
// The limits of `Interpreter` are looked at between instructions and calls. So no function here
// takes long by itself: it ends once it has gone through what it was given, or counts its steps.
void OpenLibraries(lua_State* lua);

}  // namespace Brannick::Scripting
