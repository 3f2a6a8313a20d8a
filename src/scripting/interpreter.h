#pragma once

#include <lauxlib.h>
#include <lua.h>
#include <lualib.h>

#include <functional>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>

#include "base/callback.h"

namespace Brannick::Scripting {

// An error in a script, with the interpreter's message.
struct ScriptError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// Runs a part of the game for a script, and turns exceptions into script errors.
template <class Action>
int Guarded(lua_State* lua, Action action) {
  std::string error;
  try {
    return action();
  } catch (const std::exception& e) {
    error = e.what();
  }
  return luaL_error(lua, "%s", error.c_str());
}

// One run of a script that came from a server. It has Lua's basic functions and the libraries for
// strings, tables, numbers and UTF-8, but nothing that reads files, loads code or inspects the
// interpreter. Each call from outside has limits for instructions, seconds and bytes, which no
// `pcall` can escape.
//
// Functions that the script passes to the game keep the interpreter alive, but do nothing once it
// is closed.
class Interpreter : public std::enable_shared_from_this<Interpreter> {
 public:
  using Print = Base::Callback<void(std::string_view)>;

  static std::shared_ptr<Interpreter> Create(Print print);
  ~Interpreter();
  Interpreter(const Interpreter&) = delete;
  Interpreter& operator=(const Interpreter&) = delete;

  // Runs the action within the limits. Throws a ScriptError if anything goes wrong in it.
  void Do(const std::function<void(lua_State*)>& action);
  // Runs source code at the top level. Must only be called by an action that `Do` is running.
  static void Run(lua_State* lua, const std::string& code);

  // After this, functions of the script do nothing.
  void Close() { _isClosed = true; }
  bool IsClosed() const { return _isClosed; }
  // `onError` is called for errors in script functions that the game calls later.
  void SetOnError(Base::Callback<void(const std::string&)> onError) {
    _onError = std::move(onError);
  }
  void ReportError(const std::string& error) const;

  lua_State* State() const { return _lua; }
  static Interpreter& Of(lua_State* lua);

  // Counts executed instructions, or other work converted to instructions. Stops the script if it
  // exceeds a limit.
  void Charge(lua_State* lua, double instructions);

 private:
  explicit Interpreter(Print print);
  static void* Allocate(void* self, void* block, size_t oldSize, size_t newSize);
  static void Watch(lua_State* lua, lua_Debug* event);
  void OpenLibraries();

  const Print _print;
  Base::Callback<void(const std::string&)> _onError;
  lua_State* _lua = nullptr;
  size_t _bytes = 0;
  double _left;  // remaining instructions
  double _deadline = 0;
  int _depth = 0;
  bool _isClosed = false;
};

}  // namespace Brannick::Scripting
