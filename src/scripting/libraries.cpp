/*
 * Sets up a new Lua state with the standard libraries, some functions removed and others replaced.
 * `OpenLibraries` leaves each library's table on top of the stack, and `Remove`, `Put` and
 * `PutAround` change that table before the next library opens. Some replacements check or charge
 * first and then pass on to the standard function, which they keep as an upvalue; others do the
 * whole work themselves. Long loops report their work to `Interpreter::Charge` or go through calls
 * that Lua sees.
 */
#include "scripting/libraries.h"

#include <algorithm>
#include <initializer_list>
#include <string_view>

#include "platform/math/random.h"
#include "scripting/interpreter.h"
#include "scripting/text_search.h"

namespace Brannick::Scripting {

namespace {

// For functions that stand around one of the language, which is their upvalue.
int CallOriginal(lua_State* lua) {
  // Puts the wrapped function below its arguments. After the call the stack holds just the
  // results, so its height is their number.
  lua_pushvalue(lua, lua_upvalueindex(1));
  lua_insert(lua, 1);
  lua_call(lua, lua_gettop(lua) - 1, LUA_MULTRET);
  return lua_gettop(lua);
}

// The interpreter runs finalizers without any limit, so there are none.
int SetMetatable(lua_State* lua) {
  if (lua_istable(lua, 2)) {
    lua_pushliteral(lua, "__gc");
    // Lua looks for `__gc` at the moment a metatable is set, so a field added later marks nothing.
    // The raw read runs no metamethod.
    if (lua_rawget(lua, 2) != LUA_TNIL) return luaL_error(lua, "'__gc' is not available");
    lua_pop(lua, 1);
  }
  return CallOriginal(lua);
}

// The language calls the handler inside of the error, where no limit holds.
int CallWithHandler(lua_State* lua) {
  luaL_checktype(lua, 2, LUA_TFUNCTION);
  lua_pushvalue(lua, 1);
  lua_copy(lua, 2, 1);
  lua_replace(lua, 2);  // now the handler comes first
  const bool isDone = lua_pcall(lua, lua_gettop(lua) - 2, LUA_MULTRET, 0) == LUA_OK;
  lua_pushboolean(lua, isDone);
  if (isDone) {
    lua_replace(lua, 1);
    return lua_gettop(lua);
  }
  lua_insert(lua, 1);
  // The stack is now false, handler, error. If the handler fails too, its own error takes the
  // place of its answer, so there are two values either way.
  lua_pcall(lua, 1, 1, 0);
  return 2;
}

int Print(lua_State* lua) {
  const int count = lua_gettop(lua);
  luaL_Buffer line;
  luaL_buffinit(lua, &line);
  for (int i = 1; i <= count; ++i) {
    if (i > 1) luaL_addchar(&line, '\t');
    luaL_tolstring(lua, i, nullptr);
    luaL_addvalue(&line);
  }
  luaL_pushresult(&line);
  size_t length = 0;
  const char* const text = lua_tolstring(lua, -1, &length);
  Interpreter::Of(lua).Print(lua, {text, length});
  return 0;
}

// Nothing would be added each time.
int RepeatText(lua_State* lua) {
  size_t length = 0;
  size_t separatorLength = 0;
  luaL_checklstring(lua, 1, &length);
  luaL_checkinteger(lua, 2);
  luaL_optlstring(lua, 3, "", &separatorLength);
  // Otherwise the result grows with the count, so the limit for bytes applies. The checks above
  // still reject wrong arguments.
  if (length > 0 || separatorLength > 0) return CallOriginal(lua);
  lua_pushliteral(lua, "");
  return 1;
}

// With a function for the order, each comparison is a call.
int Sort(lua_State* lua) {
  if (lua_isnoneornil(lua, 2)) {
    // Drops an explicit nil, so that the function lands at index 2, where `sort` expects it.
    lua_settop(lua, 1);
    lua_pushcfunction(lua, [](lua_State* to) {
      lua_pushboolean(to, lua_compare(to, 1, 2, LUA_OPLT));
      return 1;
    });
  }
  return CallOriginal(lua);
}

// A table can claim any length.
int Move(lua_State* lua) {
  // As integers, the difference could overflow, for instance from -1 to LUA_MAXINTEGER. An empty
  // range such as 5 to 2 gives -3 and costs nothing.
  const double count = static_cast<double>(luaL_checkinteger(lua, 3)) -
                       static_cast<double>(luaL_checkinteger(lua, 2));
  Interpreter::Of(lua).Charge(lua, std::max(0.0, count));
  return CallOriginal(lua);
}

lua_Integer LengthOf(lua_State* lua) {
  luaL_checktype(lua, 1, LUA_TTABLE);
  const lua_Integer length = luaL_len(lua, 1);
  // Leaves room for the `+ 1` in `Insert`, as `__len` can answer any integer.
  luaL_argcheck(lua, length < LUA_MAXINTEGER, 1, "table too long");
  return length;
}

void MoveOne(lua_State* lua, lua_Integer from, lua_Integer to) {
  Interpreter::Of(lua).Charge(lua, 1);
  lua_geti(lua, 1, from);
  lua_seti(lua, 1, to);
}

int Insert(lua_State* lua) {
  const lua_Integer end = LengthOf(lua) + 1;
  const int count = lua_gettop(lua);
  if (count != 2 && count != 3) return luaL_error(lua, "wrong number of arguments to 'insert'");
  const lua_Integer place = count == 2 ? end : luaL_checkinteger(lua, 2);
  luaL_argcheck(lua, count == 2 || (place >= 1 && place <= end), 2, "position out of bounds");
  // Goes down from the end, so that no element is overwritten before it has moved. Inserting at 2
  // into three elements moves 3 to 4, then 2 to 3.
  for (lua_Integer i = end; i > place; --i)
    MoveOne(lua, i - 1, i);
  lua_seti(lua, 1, place);
  return 0;
}

int RemoveElement(lua_State* lua) {
  const lua_Integer size = LengthOf(lua);
  const lua_Integer place = luaL_optinteger(lua, 2, size);
  luaL_argcheck(lua, place == size || (place >= 1 && place <= size + 1), 2,
                "position out of bounds");
  lua_geti(lua, 1, place);
  for (lua_Integer i = place; i < size; ++i)
    MoveOne(lua, i + 1, i);
  lua_pushnil(lua);
  // The loop leaves the last element doubled: removing 2 of 4 must clear 4. A place of `size + 1`
  // moves nothing and is cleared itself.
  lua_seti(lua, 1, std::max(place, size));
  return 1;
}

// These work on the table on the top of the stack.
void Put(lua_State* lua, const char* name, lua_CFunction function) {
  lua_pushcfunction(lua, function);
  lua_setfield(lua, -2, name);
}
void PutAround(lua_State* lua, const char* name, lua_CFunction function) {
  lua_getfield(lua, -1, name);
  lua_pushcclosure(lua, function, 1);
  lua_setfield(lua, -2, name);
}
void Remove(lua_State* lua, std::initializer_list<const char*> names) {
  for (const char* const name : names) {
    lua_pushnil(lua);
    lua_setfield(lua, -2, name);
  }
}

}  // namespace

void OpenLibraries(lua_State* lua) {
  // A name without its library's other doors.
  const auto open = [lua](const char* name, lua_CFunction library) {
    luaL_requiref(lua, name, library, 1);
  };
  open(LUA_GNAME, luaopen_base);
  Remove(lua, {"load", "loadfile", "dofile", "require"});
  PutAround(lua, "setmetatable", SetMetatable);
  Put(lua, "xpcall", CallWithHandler);
  Put(lua, "print", Print);
  open(LUA_STRLIBNAME, luaopen_string);
  Remove(lua, {"dump"});
  PutAround(lua, "rep", RepeatText);
  // Needs the string table on top, and overwrites the search functions in it.
  OpenTextSearch(lua);
  open(LUA_TABLIBNAME, luaopen_table);
  PutAround(lua, "move", Move);
  PutAround(lua, "sort", Sort);
  Put(lua, "insert", Insert);
  Put(lua, "remove", RemoveElement);
  open(LUA_MATHLIBNAME, luaopen_math);
  lua_getfield(lua, -1, "randomseed");
  lua_pushinteger(lua, Platform::Random().Range(0, 1 << 30));
  lua_call(lua, 1, 0);
  open(LUA_UTF8LIBNAME, luaopen_utf8);
  lua_settop(lua, 0);
}

}  // namespace Brannick::Scripting
