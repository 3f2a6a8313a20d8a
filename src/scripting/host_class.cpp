/*
 * Gives Lua scripts access to listed C++ classes and objects, and lets the game hold and call
 * script functions. Class descriptions register in one shared list, which lookups by name or type
 * and walks to parent classes consult. Objects and classes reach Lua as user data whose
 * metamethods find the described member, then read it, write it or return a closure that calls it.
 * An object's liveness is checked before its members are used.
 */
#include "scripting/host_class.h"

#include <algorithm>
#include <vector>

namespace Brannick::Scripting {

namespace {

constexpr const char* kReference = "reference";
constexpr const char* kClass = "class";

// Created on first use, so constants in different source files can register in whatever order they
// are initialized.
std::vector<const HostClass*>& Classes() {
  static std::vector<const HostClass*> classes;
  return classes;
}

// Finds a member in the class or its parents, and moves `target` to the part of the object that has
// it.
const HostClass::Member* FindMember(const HostClass* type, std::string_view name, void*& target) {
  while (type) {
    if (const auto found = type->Members.find(name); found != type->Members.end()) {
      return &found->second;
    }
    // An unlisted parent ends the search, even if a class further up is listed. The conversion
    // must come before `type` moves on, since `ToParent` belongs to the class being left.
    const HostClass* const parent = Catalogue::Find(type->Parent);
    if (parent && target) target = type->ToParent(target);
    type = parent;
  }
  return nullptr;
}

const HostClass::Member& Expect(lua_State* lua, const HostClass& type, void*& target) {
  const char* const name = luaL_checkstring(lua, 2);
  const HostClass::Member* const member = FindMember(&type, name, target);
  if (!member || (!target && !member->IsStatic)) {
    luaL_error(lua, "%s has no '%s'", type.ShortName().c_str(), name);
  }
  return *member;
}

void* Target(lua_State* lua, const HostReference& reference) {
  if (reference.HasLife && !reference.Life.IsAlive()) {
    luaL_error(lua, "this %s no longer exists", reference.Class->ShortName().c_str());
  }
  return reference.Target;
}

// `a.B(x)` and `a:B(x)` are the same call.
int CallMember(lua_State* lua) {
  const bool passesSelf = lua_rawequal(lua, 1, lua_upvalueindex(1));
  const auto& member =
      *static_cast<const HostClass::Member*>(lua_touserdata(lua, lua_upvalueindex(2)));
  void* self = nullptr;
  if (const auto* const reference =
          static_cast<HostReference*>(luaL_testudata(lua, lua_upvalueindex(1), kReference))) {
    // A script can keep the function and call it much later, so liveness is checked again. The
    // second search only serves to move `self` to the part that has the member. For a class,
    // `self` stays null.
    self = Target(lua, *reference);
    FindMember(reference->Class, luaL_checkstring(lua, lua_upvalueindex(3)), self);
  }
  // `a:B(5)` arrives as a and 5, so the arguments start at 2. `a.B(5)` arrives as 5 alone, so they
  // start at 1.
  return Guarded(lua, [&] { return member.Call(lua, self, passesSelf ? 2 : 1); });
}

int Read(lua_State* lua, const HostClass& type, void* target) {
  const HostClass::Member& member = Expect(lua, type, target);
  if (member.Call) {
    // The closure keeps the user data from being collected, but holds just a plain pointer to the
    // member, so the class description must outlive it. CallMember needs the name to repeat the
    // search.
    lua_pushvalue(lua, 1);
    lua_pushlightuserdata(lua, const_cast<HostClass::Member*>(&member));
    lua_pushvalue(lua, 2);
    lua_pushcclosure(lua, CallMember, 3);
    return 1;
  }
  if (!member.Read) return luaL_error(lua, "'%s' can only be written", lua_tostring(lua, 2));
  return Guarded(lua, [&] { return member.Read(lua, target), 1; });
}

int Write(lua_State* lua, const HostClass& type, void* target) {
  const HostClass::Member& member = Expect(lua, type, target);
  if (!member.Write) return luaL_error(lua, "'%s' can only be read", lua_tostring(lua, 2));
  return Guarded(lua, [&] { return member.Write(lua, target, 3), 0; });
}

HostReference& ReferenceAt(lua_State* lua, int index) {
  return *static_cast<HostReference*>(luaL_checkudata(lua, index, kReference));
}
const HostClass& ClassAt(lua_State* lua, int index) {
  return **static_cast<const HostClass**>(luaL_checkudata(lua, index, kClass));
}

const luaL_Reg kReferenceMethods[] = {
    {"__index",
     [](lua_State* lua) {
       const HostReference& reference = ReferenceAt(lua, 1);
       return Read(lua, *reference.Class, Target(lua, reference));
     }},
    {"__newindex",
     [](lua_State* lua) {
       const HostReference& reference = ReferenceAt(lua, 1);
       return Write(lua, *reference.Class, Target(lua, reference));
     }},
    {"__eq",
     [](lua_State* lua) {
       // Lua also calls this if only one side is a reference, so a mismatch must give false, not
       // an error.
       const auto* const a = static_cast<HostReference*>(luaL_testudata(lua, 1, kReference));
       const auto* const b = static_cast<HostReference*>(luaL_testudata(lua, 2, kReference));
       lua_pushboolean(lua, a && b && a->Target == b->Target);
       return 1;
     }},
    {"__tostring",
     [](lua_State* lua) {
       lua_pushstring(lua, ReferenceAt(lua, 1).Class->FullName.c_str());
       return 1;
     }},
    {"__gc",
     [](lua_State* lua) {
       std::destroy_at(&ReferenceAt(lua, 1));
       return 0;
     }},
    {nullptr, nullptr}};

const luaL_Reg kClassMethods[] = {
    {"__index", [](lua_State* lua) { return Read(lua, ClassAt(lua, 1), nullptr); }},
    {"__newindex", [](lua_State* lua) { return Write(lua, ClassAt(lua, 1), nullptr); }},
    {"__call",
     [](lua_State* lua) {
       const HostClass& type = ClassAt(lua, 1);
       // The empty name holds the function that creates objects. Parents aren't searched, so a
       // class doesn't inherit the way to create one.
       const auto made = type.Members.find("");
       if (made == type.Members.end()) {
         return luaL_error(lua, "scripts can't create a %s", type.ShortName().c_str());
       }
       return Guarded(lua, [&] { return made->second.Call(lua, nullptr, 2); });
     }},
    {nullptr, nullptr}};

// Pushes a C++ value as Lua user data. All values of the same `kind` share a metatable with these
// `methods`.
template <class T>
void PushUserData(lua_State* lua, T value, const char* kind, const luaL_Reg* methods) {
  if (luaL_newmetatable(lua, kind)) {
    luaL_setfuncs(lua, methods, 0);
    lua_pushboolean(lua, false);  // scripts can't read or change the metatable
    lua_setfield(lua, -2, "__metatable");
  }
  new (lua_newuserdatauv(lua, sizeof(T), 0)) T(std::move(value));
  lua_insert(lua, -2);
  // Lua marks a value for finalization only if `__gc` is in the metatable when it is attached. The
  // value must be built by then, because `__gc` destroys it.
  lua_setmetatable(lua, -2);
}

}  // namespace

// Stores the address, not a copy, so a description must stay in place until it is removed.
void Catalogue::Add(const HostClass& type) {
  Classes().push_back(&type);
}

void Catalogue::Remove(const HostClass& type) {
  std::erase(Classes(), &type);
}

const HostClass* Catalogue::Find(std::string_view module, std::string_view fullName) {
  const auto found = std::ranges::find_if(Classes(), [&](const HostClass* type) {
    return type->Module == module && type->FullName == fullName;
  });
  return found == Classes().end() ? nullptr : *found;
}

const HostClass* Catalogue::Find(std::type_index type) {
  const auto found = std::ranges::find(Classes(), type, &HostClass::Type);
  return found == Classes().end() ? nullptr : *found;
}

void PushReference(lua_State* lua, HostReference reference) {
  PushUserData(lua, std::move(reference), kReference, kReferenceMethods);
}

void PushClass(lua_State* lua, const HostClass& type) {
  PushUserData(lua, &type, kClass, kClassMethods);
}

void* ReadReference(lua_State* lua, int index, std::type_index type, std::shared_ptr<void>* owned) {
  if (lua_isnoneornil(lua, index)) return nullptr;
  HostReference& reference = ReferenceAt(lua, index);
  void* target = Target(lua, reference);
  for (const HostClass* each = reference.Class; each; each = Catalogue::Find(each->Parent)) {
    // Here, `target` has the type of `each`. If a C with the parent B is passed where B is wanted,
    // the first round converts the pointer to B and the second one matches.
    if (each->Type == type) {
      if (owned) *owned = reference.Owned;
      return target;
    }
    if (!each->ToParent) break;
    target = each->ToParent(target);
  }
  luaL_argerror(lua, index, ("not a " + reference.Class->ShortName()).c_str());
  return nullptr;
}

TypeName ReadTypeName(lua_State* lua, int index) {
  const auto* const reference = static_cast<HostReference*>(luaL_testudata(lua, index, kReference));
  return {reference ? reference->Class->FullName : luaL_typename(lua, index)};
}

ScriptFunction::ScriptFunction(lua_State* lua, int index)
    : _interpreter(Interpreter::Of(lua).shared_from_this()) {
  luaL_checktype(lua, index, LUA_TFUNCTION);
  lua_pushvalue(lua, index);
  const auto interpreter = _interpreter;
  // Copies share this registry slot, and the last one frees it. The deleter has its own pointer to
  // the interpreter, because `_interpreter` is destroyed before `_reference` and the Lua state is
  // still needed then.
  _reference = std::shared_ptr<const int>(
      new int(luaL_ref(lua, LUA_REGISTRYINDEX)), [interpreter](const int* reference) {
        luaL_unref(interpreter->State(), LUA_REGISTRYINDEX, *reference);
        delete reference;
      });
}

bool ScriptFunction::operator==(const ScriptFunction& other) const {
  if (_interpreter != other._interpreter) return false;
  lua_State* const lua = _interpreter->State();
  // Each registration gets its own slot, so one function passed twice could have the numbers 5 and
  // 6. Only the values behind them tell whether it is the same.
  lua_rawgeti(lua, LUA_REGISTRYINDEX, *_reference);
  lua_rawgeti(lua, LUA_REGISTRYINDEX, *other._reference);
  const bool isSame = lua_rawequal(lua, -1, -2);
  lua_pop(lua, 2);
  return isSame;
}

void ScriptFunction::Call(const std::function<void(lua_State*)>& push, bool* result) const {
  if (_interpreter->IsClosed()) return;
  const ScriptFunction kept = *this;  // the call may destroy this object
  try {
    kept._interpreter->Do([&](lua_State* lua) {
      lua_rawgeti(lua, LUA_REGISTRYINDEX, *kept._reference);
      push(lua);
      // `Do` starts with an empty stack, so with two arguments pushed, the height is 3 and the
      // count is 2. A function that returns nothing yields nil, which reads as false.
      lua_call(lua, lua_gettop(lua) - 1, 1);
      if (result) *result = lua_toboolean(lua, -1);
    });
  } catch (const ScriptError& error) {
    kept._interpreter->ReportError(error.what());
  }
}

}  // namespace Brannick::Scripting
