#include "scripting/interpreter.h"

#include <algorithm>
#include <cstdlib>

#include "scripting/libraries.h"

namespace Brannick::Scripting {

namespace {

// For each call from outside. A byte of memory counts as a part of an instruction.
constexpr double kInstructions = 5'000'000;
constexpr double kBytesPerInstruction = 16;
constexpr double kLinesPrinted = 1000;
constexpr double kCallsOfGame = 5000;

constexpr size_t kMostBytes = 8 << 20;
// No text, table or list of arguments is larger, so going through one doesn't take long.
constexpr size_t kMostBytesOfBlock = 1 << 20;
constexpr size_t kMessageBytes = 1 << 10;  // enough for the error that ends a script

constexpr int kWatched = LUA_MASKCALL | LUA_MASKCOUNT;
constexpr int kWatchEach = 100;       // instructions
constexpr size_t kReadAtOnce = 1000;  // bytes of a script

}  // namespace

std::shared_ptr<Interpreter> Interpreter::Create(PrintLine print,
                                                 std::shared_ptr<ScriptTime> time) {
  std::shared_ptr<Interpreter> made(new Interpreter(std::move(print), std::move(time)));
  made->_left = kInstructions;
  made->_lua = lua_newstate(&Allocate, made.get());
  if (!made->_lua) throw std::bad_alloc();
  lua_atpanic(made->_lua, nullptr);
  OpenLibraries(made->_lua);
  return made;
}

Interpreter::Interpreter(PrintLine print, std::shared_ptr<ScriptTime> time)
    : _print(std::move(print)), _time(std::move(time)) {}

Interpreter::~Interpreter() {
  if (_lua) lua_close(_lua);
}

Interpreter& Interpreter::Of(lua_State* lua) {
  void* self = nullptr;
  lua_getallocf(lua, &self);
  return *static_cast<Interpreter*>(self);
}

void* Interpreter::Allocate(void* self, void* block, size_t oldSize, size_t newSize) {
  auto& interpreter = *static_cast<Interpreter*>(self);
  if (!block) oldSize = 0;  // then it is a kind of object
  if (newSize == 0) {
    std::free(block);
    interpreter._bytes -= oldSize;
    return nullptr;
  }
  if (newSize > oldSize) {
    const size_t added = newSize - oldSize;
    // A script that has used up its time would fill large texts until the next look at its limits.
    const bool isOver = interpreter._left < 0 && added > kMessageBytes;
    if (isOver || newSize > kMostBytesOfBlock || interpreter._bytes + added > kMostBytes) {
      // Then the interpreter goes through all its memory for what it could free.
      interpreter._left -= static_cast<double>(interpreter._bytes) / kBytesPerInstruction;
      return nullptr;
    }
    interpreter._left -= static_cast<double>(added) / kBytesPerInstruction;
  }
  void* const moved = std::realloc(block, newSize);
  if (moved) interpreter._bytes += newSize - oldSize;
  return moved;
}

void Interpreter::Watch(lua_State* lua, lua_Debug* event) {
  Of(lua).Charge(lua, event->event == LUA_HOOKCOUNT ? kWatchEach : 0);
}

void Interpreter::Charge(lua_State* lua, double instructions) {
  _left -= instructions;
  if (_left >= 0 && _time->Now() < _deadline) return;
  _left = -1;
  _isClosed = true;
  // Whatever catches this error gets the next one with its first instruction.
  lua_sethook(lua, &Watch, kWatched, 1);
  luaL_error(lua, "the script takes too long");
}

void Interpreter::ChargeCall(lua_State* lua) {
  Charge(lua, kInstructions / kCallsOfGame);
}

void Interpreter::ChargeText(lua_State* lua, size_t length) {
  Charge(lua, static_cast<double>(length));
}

void Interpreter::Print(lua_State* lua, std::string_view line) {
  Charge(lua, kInstructions / kLinesPrinted + static_cast<double>(line.size()));
  if (_print) _print(line);
}

void Interpreter::Do(const std::function<void(lua_State*)>& action) {
  if (_depth == 0) {
    _left = kInstructions;
    _deadline = _time->Begin();
    lua_sethook(_lua, &Watch, kWatched, kWatchEach);
  }
  const int top = lua_gettop(_lua);
  ++_depth;
  // Neither of these needs memory, so nothing fails outside the protected call.
  lua_pushcfunction(_lua, [](lua_State* lua) {
    const auto& run = *static_cast<const std::function<void(lua_State*)>*>(lua_touserdata(lua, 1));
    lua_settop(lua, 0);
    return Guarded(lua, [&] { return run(lua), 0; });
  });
  lua_pushlightuserdata(_lua, const_cast<std::function<void(lua_State*)>*>(&action));
  const int result = lua_pcall(_lua, 1, 0, 0);
  if (--_depth == 0) _time->End();
  if (result == LUA_OK) return;
  size_t length = 0;
  const char* const text =
      lua_type(_lua, -1) == LUA_TSTRING ? lua_tolstring(_lua, -1, &length) : nullptr;
  const std::string error = text ? std::string(text, length) : "an error without a text";
  lua_settop(_lua, top);
  throw ScriptError(error);
}

// It is read in parts, for a long one can take its time, too.
void Interpreter::Run(lua_State* lua, std::string_view code) {
  const auto next = [](lua_State* to, void* data, size_t* size) {
    auto& rest = *static_cast<std::string_view*>(data);
    const std::string_view part = rest.substr(0, kReadAtOnce);
    rest.remove_prefix(part.size());
    Of(to).Charge(to, static_cast<double>(part.size()));
    *size = part.size();
    return part.data();
  };
  if (lua_load(lua, next, &code, "=script", "t") != LUA_OK) lua_error(lua);
  lua_call(lua, 0, 0);
}

void Interpreter::ReportError(const std::string& error) const {
  if (_onError) _onError(error);
}

}  // namespace Brannick::Scripting
