#include "scripting/interpreter.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdlib>
#include <initializer_list>

#include "platform/math/random.h"

namespace Brannick::Scripting {

namespace {

constexpr int kWatchEach = 1000;  // instructions
constexpr double kBytesPerInstruction = 16;
constexpr double kLinesPrinted = 1000;
constexpr size_t kMessageBytes = 1 << 10;  // enough for the error that ends a script

double Now() {
  return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

// A search in a text can take steps by a power of its length, one for each repetition.
int SearchWithinLimits(lua_State* lua) {
  if (lua_type(lua, 1) == LUA_TSTRING && lua_type(lua, 2) == LUA_TSTRING) {
    size_t length = 0;
    size_t patternLength = 0;
    lua_tolstring(lua, 1, &length);
    const char* const pattern = lua_tolstring(lua, 2, &patternLength);
    const auto repetitions = std::count_if(pattern, pattern + patternLength, [](char sign) {
      return sign == '*' || sign == '+' || sign == '-' || sign == '?';
    });
    const double steps = std::pow(static_cast<double>(length) + 1, 1 + repetitions);
    Interpreter::Of(lua).Charge(lua, steps / kBytesPerInstruction);
  }
  lua_pushvalue(lua, lua_upvalueindex(1));
  lua_insert(lua, 1);
  lua_call(lua, lua_gettop(lua) - 1, LUA_MULTRET);
  return lua_gettop(lua);
}

// These walk a table of whatever length it claims to have.
int MoveWithinLimits(lua_State* lua) {
  const double count = static_cast<double>(luaL_checkinteger(lua, 3)) -
                       static_cast<double>(luaL_checkinteger(lua, 2));
  Interpreter::Of(lua).Charge(lua, std::max(0.0, count));
  lua_pushvalue(lua, lua_upvalueindex(1));
  lua_insert(lua, 1);
  lua_call(lua, lua_gettop(lua) - 1, LUA_MULTRET);
  return lua_gettop(lua);
}
int ShiftWithinLimits(lua_State* lua) {
  luaL_checktype(lua, 1, LUA_TTABLE);
  Interpreter::Of(lua).Charge(lua, std::max(0.0, static_cast<double>(luaL_len(lua, 1))));
  lua_pushvalue(lua, lua_upvalueindex(1));
  lua_insert(lua, 1);
  lua_call(lua, lua_gettop(lua) - 1, LUA_MULTRET);
  return lua_gettop(lua);
}

// The interpreter runs finalizers without any limit, so there are none.
int SetMetatableWithoutFinalizer(lua_State* lua) {
  if (lua_istable(lua, 2)) {
    lua_pushliteral(lua, "__gc");
    if (lua_rawget(lua, 2) != LUA_TNIL) return luaL_error(lua, "'__gc' is not available");
    lua_pop(lua, 1);
  }
  lua_pushvalue(lua, lua_upvalueindex(1));
  lua_insert(lua, 1);
  lua_call(lua, lua_gettop(lua) - 1, LUA_MULTRET);
  return lua_gettop(lua);
}

// Puts the function around one that the table on the top of the stack has.
void Wrap(lua_State* lua, const char* name, lua_CFunction around) {
  lua_getfield(lua, -1, name);
  lua_pushcclosure(lua, around, 1);
  lua_setfield(lua, -2, name);
}

void Remove(lua_State* lua, std::initializer_list<const char*> names) {
  for (const char* const name : names) {
    lua_pushnil(lua);
    lua_setfield(lua, -2, name);
  }
}

}  // namespace

std::shared_ptr<Interpreter> Interpreter::Create(Print print, const Limits& limits) {
  std::shared_ptr<Interpreter> made(new Interpreter(std::move(print), limits));
  made->OpenLibraries();
  return made;
}

Interpreter::Interpreter(Print print, const Limits& limits)
    : _limits(limits), _print(std::move(print)), _left(static_cast<double>(limits.Instructions)) {}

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
    if (interpreter._bytes + added > interpreter._limits.Bytes) return nullptr;
    // A script that has used up its time would fill large texts until the next look at its limits.
    if (interpreter._left < 0 && added > kMessageBytes) return nullptr;
    interpreter._left -= static_cast<double>(added) / kBytesPerInstruction;
  }
  void* const moved = std::realloc(block, newSize);
  if (moved) interpreter._bytes += newSize - oldSize;
  return moved;
}

void Interpreter::OpenLibraries() {
  _lua = lua_newstate(&Allocate, this);
  if (!_lua) throw std::bad_alloc();
  lua_atpanic(_lua, nullptr);
  // A name without its library's other doors.
  const auto open = [this](const char* name, lua_CFunction library) {
    luaL_requiref(_lua, name, library, 1);
  };
  open(LUA_GNAME, luaopen_base);
  Remove(_lua, {"load", "loadfile", "dofile", "require"});
  Wrap(_lua, "setmetatable", SetMetatableWithoutFinalizer);
  lua_pushcfunction(_lua, [](lua_State* lua) {
    std::string line;
    for (int i = 1; i <= lua_gettop(lua); ++i) {
      size_t length = 0;
      const char* const text = luaL_tolstring(lua, i, &length);
      if (i > 1) line += '\t';
      line.append(text, length);
      lua_pop(lua, 1);
    }
    Interpreter& interpreter = Of(lua);
    interpreter.Charge(lua, static_cast<double>(interpreter._limits.Instructions) / kLinesPrinted);
    if (interpreter._print) interpreter._print(line);
    return 0;
  });
  lua_setfield(_lua, -2, "print");
  open(LUA_STRLIBNAME, luaopen_string);
  Remove(_lua, {"dump"});
  for (const char* const search : {"find", "match", "gmatch", "gsub"}) {
    Wrap(_lua, search, SearchWithinLimits);
  }
  open(LUA_TABLIBNAME, luaopen_table);
  Wrap(_lua, "move", MoveWithinLimits);
  Wrap(_lua, "insert", ShiftWithinLimits);
  Wrap(_lua, "remove", ShiftWithinLimits);
  open(LUA_MATHLIBNAME, luaopen_math);
  lua_getfield(_lua, -1, "randomseed");
  lua_pushinteger(_lua, Platform::Random().Range(0, 1 << 30));
  lua_call(_lua, 1, 0);
  open(LUA_UTF8LIBNAME, luaopen_utf8);
  lua_settop(_lua, 0);
  lua_sethook(_lua, &Watch, LUA_MASKCOUNT, kWatchEach);
}

void Interpreter::Watch(lua_State* lua, lua_Debug*) {
  Of(lua).Charge(lua, kWatchEach);
}

void Interpreter::Charge(lua_State* lua, double instructions) {
  _left -= instructions;
  if (_left >= 0 && Now() < _deadline) return;
  _left = -1;
  // Whatever catches this error gets the next one with its first instruction.
  lua_sethook(lua, &Watch, LUA_MASKCOUNT, 1);
  luaL_error(lua, "the script takes too long");
}

void Interpreter::Do(const std::function<void(lua_State*)>& action) {
  if (_depth == 0) {
    _left = static_cast<double>(_limits.Instructions);
    _deadline = Now() + _limits.Seconds;
    lua_sethook(_lua, &Watch, LUA_MASKCOUNT, kWatchEach);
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
  --_depth;
  if (result == LUA_OK) return;
  size_t length = 0;
  const char* const text =
      lua_type(_lua, -1) == LUA_TSTRING ? lua_tolstring(_lua, -1, &length) : nullptr;
  const std::string error = text ? std::string(text, length) : "an error without a text";
  lua_settop(_lua, top);
  throw ScriptError(error);
}

void Interpreter::Run(lua_State* lua, const std::string& code) {
  if (luaL_loadbufferx(lua, code.data(), code.size(), "=script", "t") != LUA_OK) lua_error(lua);
  lua_call(lua, 0, 0);
}

void Interpreter::ReportError(const std::string& error) const {
  if (_onError) _onError(error);
}

}  // namespace Brannick::Scripting
