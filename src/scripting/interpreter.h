#pragma once

#include <functional>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>

#include <lua.hpp>

#include "base/callback.h"
#include "scripting/script_time.h"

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

// One run of a script that came from a server, with the functions of `libraries.h`. Each call from
// outside may take only so much work, time and memory, whatever it calls; no `pcall` escapes that.
// The limits are looked at between instructions and with each call.
//
// Functions that the script hands out keep it alive, and do nothing once it was closed. That is
// also what becomes of a script that takes too long.
class Interpreter : public std::enable_shared_from_this<Interpreter> {
 public:
  using PrintLine = Base::Callback<void(std::string_view)>;

  static std::shared_ptr<Interpreter> Create(PrintLine print, std::shared_ptr<ScriptTime> time);
  ~Interpreter();
  Interpreter(const Interpreter&) = delete;
  Interpreter& operator=(const Interpreter&) = delete;

  // Lets the action use the interpreter within the limits. Throws a ScriptError for whatever goes
  // wrong in it.
  void Do(const std::function<void(lua_State*)>& action);
  // Runs a text at the top level; for use in an action.
  static void Run(lua_State* lua, std::string_view code);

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
  // The same for what the game does and keeps for a script, outside of its memory.
  void ChargeCall(lua_State* lua);
  void ChargeText(lua_State* lua, size_t length);
  void Print(lua_State* lua, std::string_view line);

 private:
  Interpreter(PrintLine print, std::shared_ptr<ScriptTime> time);
  static void* Allocate(void* self, void* block, size_t oldSize, size_t newSize);
  static void Watch(lua_State* lua, lua_Debug* event);

  const PrintLine _print;
  const std::shared_ptr<ScriptTime> _time;
  Base::Callback<void(const std::string&)> _onError;
  lua_State* _lua = nullptr;
  size_t _bytes = 0;
  double _left = 0;  // instructions
  double _deadline = 0;
  int _depth = 0;
  bool _isClosed = false;
};

}  // namespace Brannick::Scripting
