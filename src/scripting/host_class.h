#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <typeindex>

#include "base/liveness.h"
#include "scripting/interpreter.h"

namespace Brannick::Scripting {

// A class of the game as scripts see it: what it lists can be read, written and called, and nothing
// else. `HostType` writes it.
struct HostClass {
  struct Member {
    // Each leaves its results on the stack; `self` is null for what belongs to the class itself.
    std::function<void(lua_State*, void* self)> Read;
    std::function<void(lua_State*, void* self, int value)> Write;
    std::function<int(lua_State*, void* self, int firstArgument)> Call;
    bool IsStatic = false;
  };

  std::string Module;
  std::string FullName;
  std::type_index Type;
  std::map<std::string, Member, std::less<>> Members;
  // The class that this one extends, and its part of an object.
  std::type_index Parent = typeid(void);
  void* (*ToParent)(void*) = nullptr;

  std::string ShortName() const { return FullName.substr(FullName.rfind('.') + 1); }
};

// All classes that scripts may ever be given; the server chooses among them by name.
class Catalogue {
 public:
  static void Add(const HostClass& type);
  static void Remove(const HostClass& type);
  // Both give null for a class that isn't listed.
  static const HostClass* Find(std::string_view module, std::string_view fullName);
  static const HostClass* Find(std::type_index type);
};

// What a script holds of an object of the game.
struct HostReference {
  const HostClass* Class = nullptr;
  void* Target = nullptr;  // of the type of `Class`
  Base::LivenessToken Life;
  bool HasLife = false;  // without one it lasts as long as the run of the game
  std::shared_ptr<void> Owned;
};

void PushReference(lua_State* lua, HostReference reference);
// The class itself: its own members, and a call that makes an object.
void PushClass(lua_State* lua, const HostClass& type);
// The part of an argument that has the type. Null for nil; anything else is a script error.
void* ReadReference(lua_State* lua, int index, std::type_index type,
                    std::shared_ptr<void>* owned = nullptr);

// What kind of thing a script has passed, whatever it is: a class by its full name.
struct TypeName {
  std::string Text;
};
TypeName ReadTypeName(lua_State* lua, int index);

// A function of a script. It does nothing once its interpreter was closed or has gone.
class ScriptFunction {
 public:
  ScriptFunction(lua_State* lua, int index);

  // The same one of the same run of the script, however often it was passed.
  bool operator==(const ScriptFunction& other) const;

  // Calls it with what is pushed. An error goes to the interpreter and leaves the result as it is.
  void Call(const std::function<void(lua_State*)>& push, bool* result = nullptr) const;

 private:
  std::shared_ptr<const int> _reference;
  std::shared_ptr<Interpreter> _interpreter;
};

}  // namespace Brannick::Scripting
