#pragma once

#include <concepts>
#include <optional>
#include <tuple>
#include <type_traits>
#include <utility>
#include <variant>

#include "base/callback.h"
#include "base/enum_names.h"
#include "base/ordered_map.h"
#include "base/weak.h"
#include "platform/scene/handle.h"
#include "scripting/host_class.h"

// Makes a class of the game available to scripts. Each class is listed once, as a constant, in the
// layer that it belongs to:
//
//   const HostType<TutorialHand> hand = HostType<TutorialHand>("Brannick.Vantic",
//   "...TutorialHand")
//                                           .Property("IsShown", &TutorialHand::IsShown)
//                                           .Method("Hide", &TutorialHand::Hide);
namespace Brannick::Scripting {

// Converts a value between the game and a script. There are conversions for numbers, strings,
// booleans, enumerators (as numbers), maps of strings, functions, and objects of listed classes.
template <class T>
struct Passed;
template <class T>
concept Point = requires(T point) {
  point.X;
  point.Y;
};
template <class T>
concept Text = std::same_as<T, std::string> || std::same_as<T, std::string_view>;

template <class T>
using PassedAs = Passed<std::remove_cvref_t<T>>;

template <>
struct Passed<bool> {
  static void Push(lua_State* lua, bool value) { lua_pushboolean(lua, value); }
  static bool Read(lua_State* lua, int index) { return lua_toboolean(lua, index); }
};
template <std::integral T>
struct Passed<T> {
  static void Push(lua_State* lua, T value) {
    lua_pushinteger(lua, static_cast<lua_Integer>(value));
  }
  static T Read(lua_State* lua, int index) {
    const lua_Integer value = luaL_checkinteger(lua, index);
    luaL_argcheck(lua, sizeof(T) == sizeof(value) || std::in_range<T>(value), index,
                  "out of range");
    return static_cast<T>(value);
  }
};
template <std::floating_point T>
struct Passed<T> {
  static void Push(lua_State* lua, T value) { lua_pushnumber(lua, value); }
  static T Read(lua_State* lua, int index) { return static_cast<T>(luaL_checknumber(lua, index)); }
};
template <class T>
requires std::is_enum_v<T>
struct Passed<T> {
  static void Push(lua_State* lua, T value) {
    lua_pushinteger(lua, static_cast<lua_Integer>(value));
  }
  static T Read(lua_State* lua, int index) {
    return static_cast<T>(Passed<std::underlying_type_t<T>>::Read(lua, index));
  }
};
template <Text T>
struct Passed<T> {
  static void Push(lua_State* lua, std::string_view value) {
    lua_pushlstring(lua, value.data(), value.size());
  }
  static T Read(lua_State* lua, int index) {
    size_t length = 0;
    const char* const text = luaL_checklstring(lua, index, &length);
    return T(text, length);
  }
};
// A point is a table: `{X = 3, Y = 4}`.
template <Point T>
struct Passed<T> {
  static void Push(lua_State* lua, T value) {
    lua_createtable(lua, 0, 2);
    PassedAs<decltype(value.X)>::Push(lua, value.X);
    lua_setfield(lua, -2, "X");
    PassedAs<decltype(value.Y)>::Push(lua, value.Y);
    lua_setfield(lua, -2, "Y");
  }
  static T Read(lua_State* lua, int index) {
    luaL_checktype(lua, index, LUA_TTABLE);
    T value;
    lua_getfield(lua, index, "X");
    value.X = PassedAs<decltype(value.X)>::Read(lua, -1);
    lua_getfield(lua, index, "Y");
    value.Y = PassedAs<decltype(value.Y)>::Read(lua, -1);
    lua_pop(lua, 2);
    return value;
  }
};
template <class T>
struct Passed<std::optional<T>> {
  static void Push(lua_State* lua, const std::optional<T>& value) {
    value ? Passed<T>::Push(lua, *value) : lua_pushnil(lua);
  }
  static std::optional<T> Read(lua_State* lua, int index) {
    if (lua_isnoneornil(lua, index)) return std::nullopt;
    return Passed<T>::Read(lua, index);
  }
};
template <>
struct Passed<Base::OrderedMap<std::string, std::string>> {
  static void Push(lua_State* lua, const Base::OrderedMap<std::string, std::string>& values) {
    lua_newtable(lua);
    for (const auto& [key, value] : values) {
      Passed<std::string>::Push(lua, key);
      Passed<std::string>::Push(lua, value);
      lua_rawset(lua, -3);
    }
  }
};

// A function object that calls a function of a script. It makes the script's function usable as a
// `Base::Callback`.
template <class Result, class... Arguments>
struct ScriptCall {
  ScriptFunction Function;

  Result operator()(Arguments... arguments) const {
    const auto push = [&]([[maybe_unused]] lua_State* to) {
      (PassedAs<Arguments>::Push(to, arguments), ...);
    };
    if constexpr (std::is_void_v<Result>) {
      Function.Call(push);
    } else {
      static_assert(std::same_as<Result, bool>, "scripts answer yes or no");
      bool result = false;
      Function.Call(push, &result);
      return result;
    }
  }
};
template <>
struct Passed<ScriptFunction> {
  static ScriptFunction Read(lua_State* lua, int index) { return {lua, index}; }
};

template <>
struct Passed<TypeName> {
  static TypeName Read(lua_State* lua, int index) { return ReadTypeName(lua, index); }
};
template <class Result, class... Arguments>
struct Passed<Base::Callback<Result(Arguments...)>> {
  // Returns an empty callback for nil.
  static Base::Callback<Result(Arguments...)> Read(lua_State* lua, int index) {
    if (lua_isnoneornil(lua, index)) return {};
    return ScriptCall<Result, Arguments...>{ScriptFunction(lua, index)};
  }
};

// Pushes the object with its dynamic type if that is listed, otherwise as a T.
template <class T>
void PushObject(lua_State* lua, T* object, std::shared_ptr<void> owned = {}) {
  if (!object) return lua_pushnil(lua);
  HostReference reference{.Owned = std::move(owned)};
  auto* const plain = const_cast<std::remove_const_t<T>*>(object);
  reference.Class = Catalogue::Find(typeid(T));
  reference.Target = plain;
  if constexpr (std::is_polymorphic_v<T>) {
    if (const HostClass* const real = Catalogue::Find(typeid(*object))) {
      reference.Class = real;
      reference.Target = dynamic_cast<void*>(plain);
    }
    if (const auto* const living = dynamic_cast<const Base::Living*>(object)) {
      reference.Life = living->Liveness();
      reference.HasLife = true;
    }
  }
  if (!reference.Class) throw ScriptError("scripts can't use this object");
  PushReference(lua, std::move(reference));
}

template <class T>
requires std::is_class_v<T>
struct Passed<T*> {
  static void Push(lua_State* lua, T* object) { PushObject(lua, object); }
  static T* Read(lua_State* lua, int index) {
    return static_cast<T*>(ReadReference(lua, index, typeid(T)));
  }
};
template <class T>
struct Passed<Platform::Handle<T>> {
  static void Push(lua_State* lua, const Platform::Handle<T>& handle) {
    PushObject(lua, handle.Get());
  }
  static Platform::Handle<T> Read(lua_State* lua, int index) {
    return Passed<T*>::Read(lua, index);
  }
};
template <class T>
struct Passed<std::shared_ptr<T>> {
  static void Push(lua_State* lua, const std::shared_ptr<T>& object) {
    PushObject(lua, object.get(), std::const_pointer_cast<std::remove_const_t<T>>(object));
  }
  static std::shared_ptr<T> Read(lua_State* lua, int index) {
    std::shared_ptr<void> owned;
    auto* const target = static_cast<T*>(ReadReference(lua, index, typeid(T), &owned));
    luaL_argcheck(lua, !target || owned, index, "this object belongs to the game");
    return {owned, target};
  }
};
// Converts objects for functions that take them by reference or by value. Rejects nil.
template <class T>
requires(std::is_class_v<T> && !Text<T> && !Point<T>) struct Passed<T> {
  static void Push(lua_State* lua, const T& object) { PushObject(lua, &object); }
  static T& Read(lua_State* lua, int index) {
    T* const object = Passed<T*>::Read(lua, index);
    luaL_argcheck(lua, object, index, "nil isn't allowed here");
    return *object;
  }
};

// Converts an argument that can be either a number or an object.
template <std::integral Number, class Object>
struct Passed<std::variant<Number, Object>> {
  static std::variant<Number, Object> Read(lua_State* lua, int index) {
    if (lua_isinteger(lua, index)) return Passed<Number>::Read(lua, index);
    return Passed<Object>::Read(lua, index);
  }
};

template <class T>
class HostType {
 public:
  HostType(std::string module, std::string fullName)
      : _type{.Module = std::move(module), .FullName = std::move(fullName), .Type = typeid(T)} {
    Catalogue::Add(_type);
  }
  HostType(HostType&& other) : _type(std::move(other._type)) { Catalogue::Add(_type); }
  ~HostType() { Catalogue::Remove(_type); }

  // Scripts can also use the members of the parent.
  template <class Parent>
  HostType&& Extends() && {
    _type.Parent = typeid(Parent);
    _type.ToParent = [](void* object) -> void* {
      return static_cast<Parent*>(static_cast<T*>(object));
    };
    return std::move(*this);
  }
  // Scripts can create an object by calling the class.
  HostType&& Makes() && {
    _type.Members[""] = {.Call = [](lua_State* lua, void*, int) {
      Passed<std::shared_ptr<T>>::Push(lua, std::make_shared<T>());
      return 1;
    }};
    return std::move(*this);
  }
  // Like `Makes`, but passes the arguments of the call to `make`.
  template <class... Arguments>
  HostType&& MakesFrom(T (*make)(Arguments...)) && {
    const std::function<std::shared_ptr<T>(Arguments...)> shared = [make](Arguments... arguments) {
      return std::make_shared<T>(make(std::forward<Arguments>(arguments)...));
    };
    _type.Members[""] = {.Call = [call = Callee(shared)](lua_State* lua, void*, int first) {
      return call(lua, first);
    }};
    return std::move(*this);
  }
  // If `reader` is a field, scripts can read and write the property. If it is a function, they can
  // only read the property, unless a `writer` is given too.
  template <class Reader>
  HostType&& Property(std::string name, Reader reader) && {
    HostClass::Member& member = _type.Members[std::move(name)];
    member.Read = [reader](lua_State* lua, void* self) {
      auto&& value = std::invoke(reader, *static_cast<T*>(self));
      PassedAs<decltype(value)>::Push(lua, value);
    };
    if constexpr (std::is_member_object_pointer_v<Reader>) {
      using Value = std::remove_cvref_t<decltype(std::declval<T&>().*reader)>;
      member.Write = [reader](lua_State* lua, void* self, int value) {
        static_cast<T*>(self)->*reader = Passed<Value>::Read(lua, value);
      };
    }
    return std::move(*this);
  }
  template <class Reader, class Writer>
  HostType&& Property(std::string name, Reader reader, Writer writer) && {
    HostType&& self = std::move(*this).Property(name, reader);
    _type.Members[name].Write = [call = Caller(writer)](lua_State* lua, void* target, int value) {
      call(lua, target, value);
    };
    return std::move(self);
  }
  // Adds a method that scripts can call. `function` is a member function, or takes the object as
  // its first parameter.
  template <class Function>
  HostType&& Method(std::string name, Function function) && {
    _type.Members[std::move(name)].Call = Caller(function);
    return std::move(*this);
  }
  // Adds a function of the class itself, which scripts call without an object.
  template <class Function>
  HostType&& Static(std::string name, Function function) && {
    HostClass::Member& member = _type.Members[std::move(name)];
    member.IsStatic = true;
    member.Call = [call = Callee(std::function(function))](lua_State* lua, void*, int first) {
      return call(lua, first);
    };
    return std::move(*this);
  }

 private:
  template <class Result, class... Arguments>
  static auto Callee(std::function<Result(Arguments...)> function) {
    return [function](lua_State* lua, int first) {
      return Invoke<Result, Arguments...>(lua, first, function,
                                          std::index_sequence_for<Arguments...>());
    };
  }
  template <class Result, class... Arguments, class Function, size_t... Index>
  static int Invoke(lua_State* lua, [[maybe_unused]] int first, const Function& function,
                    std::index_sequence<Index...>) {
    // Braces make sure that the arguments are read from left to right.
    std::tuple<decltype(PassedAs<Arguments>::Read(lua, 0))...> arguments{
        PassedAs<Arguments>::Read(lua, first + static_cast<int>(Index))...};
    if constexpr (std::is_void_v<Result>) {
      function(std::get<Index>(arguments)...);
      return 0;
    } else {
      auto&& result = function(std::get<Index>(arguments)...);
      PassedAs<Result>::Push(lua, result);
      return 1;
    }
  }

  template <class Result, class Class, class... Arguments>
  static auto Caller(Result (Class::*method)(Arguments...)) {
    return Bound<Result, Arguments...>(method);
  }
  template <class Result, class Class, class... Arguments>
  static auto Caller(Result (Class::*method)(Arguments...) const) {
    return Bound<Result, Arguments...>(method);
  }
  template <class Result, class... Arguments>
  static auto Caller(Result (*function)(T&, Arguments...)) {
    return Bound<Result, Arguments...>(function);
  }
  // For lambdas without captures, which can be converted to function pointers.
  template <class Lambda>
  requires requires(Lambda lambda) { +lambda; }
  static auto Caller(Lambda lambda) { return Caller(+lambda); }

  template <class Result, class... Arguments, class Method>
  static auto Bound(Method method) {
    return [method](lua_State* lua, void* self, int first) {
      const auto function = [&](auto&&... arguments) -> Result {
        return std::invoke(method, *static_cast<T*>(self), arguments...);
      };
      return Invoke<Result, Arguments...>(lua, first, function,
                                          std::index_sequence_for<Arguments...>());
    };
  }

  HostClass _type;
};

// Makes an enumeration available to scripts, as numbers with names: `PanelType.Settings`.
template <Base::NamedEnum Enum>
class HostEnum {
 public:
  HostEnum(std::string module, std::string fullName)
      : _type{.Module = std::move(module), .FullName = std::move(fullName), .Type = typeid(Enum)} {
    for (const Base::EnumEntry& entry : Base::kEnumEntries<Enum>) {
      HostClass::Member& member = _type.Members[std::string(entry.name)];
      member.IsStatic = true;
      member.Read = [number = entry.number](lua_State* lua, void*) {
        lua_pushinteger(lua, number);
      };
    }
    Catalogue::Add(_type);
  }
  ~HostEnum() { Catalogue::Remove(_type); }
  HostEnum(const HostEnum&) = delete;

 private:
  HostClass _type;
};

}  // namespace Brannick::Scripting
