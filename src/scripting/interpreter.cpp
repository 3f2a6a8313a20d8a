#include "scripting/interpreter.h"

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <initializer_list>

#include "platform/math/random.h"

namespace Brannick::Scripting {

namespace {

// The limits for each call from the game into a script.
constexpr double kInstructions = 5'000'000;
constexpr double kSeconds = 10;  // the longest run time, even on slow phones
constexpr size_t kBytes = 8 << 20;

// Lua's own functions count towards the limit, too. Copying or searching this many bytes, or moving
// this many elements, counts as one instruction.
constexpr double kStepsPerInstruction = 16;
constexpr double kLinesPrinted = 1000;

constexpr int kWatched = LUA_MASKCALL | LUA_MASKCOUNT;
constexpr int kWatchEach = 1000;           // instructions between two checks of the limits
constexpr size_t kMessageBytes = 1 << 10;  // enough memory for the error message that ends a script

double Now() {
  return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

// Calls the original Lua function, which its wrapper stores as an upvalue. Before that, charges the
// script for the steps that the function will take.
int CallOriginal(lua_State* lua, double steps = 0) {
  Interpreter::Of(lua).Charge(lua, std::max(0.0, steps) / kStepsPerInstruction);
  lua_pushvalue(lua, lua_upvalueindex(1));
  lua_insert(lua, 1);
  lua_call(lua, lua_gettop(lua) - 1, LUA_MULTRET);
  return lua_gettop(lua);
}

// Charges the script for the worst case, in which the search tries all the ways in which
// repetitions in the pattern, such as `*`, can match the text.
int Search(lua_State* lua) {
  size_t length = 0;
  size_t patternLength = 0;
  luaL_checklstring(lua, 1, &length);
  const char* const pattern = luaL_checklstring(lua, 2, &patternLength);
  double ways = static_cast<double>(length) + 1;
  int places = 1;
  for (size_t i = 0; i < patternLength; ++i) {
    const bool isEscaped = pattern[i] == '%';
    if (isEscaped) ++i;
    const std::string_view repetitions = isEscaped ? "b" : "*+-?";
    if (repetitions.find(pattern[i]) == repetitions.npos) continue;
    ++places;
    ways *= (static_cast<double>(length) + places) / places;
  }
  // `gsub` has the replacement as its third argument. Its length counts, too.
  return CallOriginal(lua, ways * static_cast<double>(patternLength + lua_rawlen(lua, 3)));
}

int Repeat(lua_State* lua) {
  return CallOriginal(lua, static_cast<double>(luaL_checkinteger(lua, 2)));
}

// This function and the next one charge for as many elements as the script claims to move. The
// table may have far fewer.
int Move(lua_State* lua) {
  return CallOriginal(lua, static_cast<double>(luaL_checkinteger(lua, 3)) -
                               static_cast<double>(luaL_checkinteger(lua, 2)));
}
int Shift(lua_State* lua) {
  luaL_checktype(lua, 1, LUA_TTABLE);
  return CallOriginal(lua, static_cast<double>(luaL_len(lua, 1)));
}

// Charges for each comparison, since long strings take long to compare. With a comparison function,
// each comparison is a call, which counts anyway.
int Sort(lua_State* lua) {
  if (lua_isnoneornil(lua, 2)) {
    lua_settop(lua, 1);
    lua_pushcfunction(lua, [](lua_State* to) {
      Interpreter::Of(to).Charge(to, static_cast<double>(lua_rawlen(to, 1)) / kStepsPerInstruction);
      lua_pushboolean(to, lua_compare(to, 1, 2, LUA_OPLT));
      return 1;
    });
  }
  return CallOriginal(lua);
}

// Rejects finalizers, because the interpreter would run them without any limit.
int SetMetatable(lua_State* lua) {
  if (lua_istable(lua, 2)) {
    lua_pushliteral(lua, "__gc");
    if (lua_rawget(lua, 2) != LUA_TNIL) return luaL_error(lua, "'__gc' is not available");
    lua_pop(lua, 1);
  }
  return CallOriginal(lua);
}

// Replaces the function `name` in the table on top of the stack with the wrapper `around`.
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

std::shared_ptr<Interpreter> Interpreter::Create(Print print) {
  std::shared_ptr<Interpreter> made(new Interpreter(std::move(print)));
  made->OpenLibraries();
  return made;
}

Interpreter::Interpreter(Print print) : _print(std::move(print)), _left(kInstructions) {}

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
  if (!block) oldSize = 0;  // for a new block, Lua passes the type of the object as `oldSize`
  if (newSize == 0) {
    std::free(block);
    interpreter._bytes -= oldSize;
    return nullptr;
  }
  if (newSize > oldSize) {
    const size_t added = newSize - oldSize;
    if (interpreter._bytes + added > kBytes) return nullptr;
    // Once a script has used up its instructions, it gets no more large blocks. Otherwise, it could
    // still fill large strings until the next check of the limits.
    if (interpreter._left < 0 && added > kMessageBytes) return nullptr;
    interpreter._left -= static_cast<double>(added) / kStepsPerInstruction;
  }
  void* const moved = std::realloc(block, newSize);
  if (moved) interpreter._bytes += newSize - oldSize;
  return moved;
}

void Interpreter::OpenLibraries() {
  _lua = lua_newstate(&Allocate, this);
  if (!_lua) throw std::bad_alloc();
  lua_atpanic(_lua, nullptr);
  // Makes a library available under its name.
  const auto open = [this](const char* name, lua_CFunction library) {
    luaL_requiref(_lua, name, library, 1);
  };
  open(LUA_GNAME, luaopen_base);
  // `xpcall` would run its handler while the error is raised, where no limit applies.
  Remove(_lua, {"collectgarbage", "dofile", "load", "loadfile", "require", "xpcall"});
  Wrap(_lua, "setmetatable", SetMetatable);
  lua_pushcfunction(_lua, [](lua_State* lua) {
    Interpreter& interpreter = Of(lua);
    interpreter.Charge(lua, kInstructions / kLinesPrinted);
    std::string line;
    for (int i = 1; i <= lua_gettop(lua); ++i) {
      size_t length = 0;
      const char* const text = luaL_tolstring(lua, i, &length);
      interpreter.Charge(lua, static_cast<double>(length));
      if (i > 1) line += '\t';
      line.append(text, length);
      lua_pop(lua, 1);
    }
    if (interpreter._print) interpreter._print(line);
    return 0;
  });
  lua_setfield(_lua, -2, "print");
  open(LUA_STRLIBNAME, luaopen_string);
  Remove(_lua, {"dump"});
  Wrap(_lua, "rep", Repeat);
  for (const char* const search : {"find", "match", "gmatch", "gsub"})
    Wrap(_lua, search, Search);
  open(LUA_TABLIBNAME, luaopen_table);
  Wrap(_lua, "move", Move);
  Wrap(_lua, "insert", Shift);
  Wrap(_lua, "remove", Shift);
  Wrap(_lua, "sort", Sort);
  open(LUA_MATHLIBNAME, luaopen_math);
  lua_getfield(_lua, -1, "randomseed");
  lua_pushinteger(_lua, Platform::Random().Range(0, 1 << 30));
  lua_call(_lua, 1, 0);
  open(LUA_UTF8LIBNAME, luaopen_utf8);
  lua_settop(_lua, 0);
}

void Interpreter::Watch(lua_State* lua, lua_Debug* event) {
  Of(lua).Charge(lua, event->event == LUA_HOOKCOUNT ? kWatchEach : 1);
}

void Interpreter::Charge(lua_State* lua, double instructions) {
  _left -= instructions;
  if (_left >= 0 && Now() < _deadline) return;
  _left = -1;
  // If the script catches this error, its next instruction raises another one.
  lua_sethook(lua, &Watch, kWatched, 1);
  luaL_error(lua, "the script takes too long");
}

void Interpreter::Do(const std::function<void(lua_State*)>& action) {
  if (_depth == 0) {
    _left = kInstructions;
    _deadline = Now() + kSeconds;
    lua_sethook(_lua, &Watch, kWatched, kWatchEach);
  }
  const int top = lua_gettop(_lua);
  ++_depth;
  // The next two pushes need no memory, so they can't raise an error. Only errors inside lua_pcall
  // are caught.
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
  const std::string error = text ? std::string(text, length) : "an error without a message";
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
