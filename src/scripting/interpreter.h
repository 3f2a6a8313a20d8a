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

// What went wrong in a script, as the interpreter words it.
struct ScriptError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// Runs a part of the game for a script: its errors become errors of the script.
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

// One run of a script that came from a server. It has the basic functions, texts, tables, numbers
// and UTF-8, and nothing that reads files, loads code or looks into the interpreter. Each call from
// outside may take only so many instructions, seconds and bytes; no `pcall` escapes that.
//
// Functions that the script hands out keep it alive, and do nothing once it was closed.
class Interpreter : public std::enable_shared_from_this<Interpreter> {
 public:
  using Print = Base::Callback<void(std::string_view)>;

  static std::shared_ptr<Interpreter> Create(Print print);
  ~Interpreter();
  Interpreter(const Interpreter&) = delete;
  Interpreter& operator=(const Interpreter&) = delete;

  // Lets the action use the interpreter within the limits. Throws a ScriptError for whatever goes
  // wrong in it.
  void Do(const std::function<void(lua_State*)>& action);
  // Runs a text at the top level; for use in an action.
  static void Run(lua_State* lua, const std::string& code);

  // From then on functions of the script do nothing.
  void Close() { _isClosed = true; }
  bool IsClosed() const { return _isClosed; }
  // Hears of errors in functions that the game calls later.
  void SetOnError(Base::Callback<void(const std::string&)> onError) {
    _onError = std::move(onError);
  }
  void ReportError(const std::string& error) const;

  lua_State* State() const { return _lua; }
  static Interpreter& Of(lua_State* lua);

  // Counts work that the interpreter does without instructions. Ends the script when it is too
  // much.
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
  double _left;  // instructions
  double _deadline = 0;
  int _depth = 0;
  bool _isClosed = false;
};

}  // namespace Brannick::Scripting
