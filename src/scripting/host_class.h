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

// Describes a class of the game for scripts. They can only read, write and call the members that
// are listed here. `HostType` creates the description.
struct HostClass {
  struct Member {
    // The results are left on the stack. `self` is null for static members.
    std::function<void(lua_State*, void* self)> Read;
    std::function<void(lua_State*, void* self, int value)> Write;
    std::function<int(lua_State*, void* self, int firstArgument)> Call;
    bool IsStatic = false;
  };

  std::string Module;
  std::string FullName;
  std::type_index Type;
  std::map<std::string, Member, std::less<>> Members;
  // The base class, or void if there is none. `ToParent` converts a pointer to an object into a
  // pointer to this base class.
  std::type_index Parent = typeid(void);
  void* (*ToParent)(void*) = nullptr;

  std::string ShortName() const { return FullName.substr(FullName.rfind('.') + 1); }
};

// All classes that scripts can use. The server's configuration chooses among them by name.
class Catalogue {
 public:
  static void Add(const HostClass& type);
  static void Remove(const HostClass& type);
  // This function and the next one return null if the class isn't listed.
  static const HostClass* Find(std::string_view module, std::string_view fullName);
  static const HostClass* Find(std::type_index type);
};

// A script's reference to an object of the game.
struct HostReference {
  const HostClass* Class = nullptr;
  void* Target = nullptr;  // has the type of `Class`
  Base::LivenessToken Life;
  bool HasLife = false;  // if false, `Life` is unused and the target counts as alive
  std::shared_ptr<void> Owned;
};

void PushReference(lua_State* lua, HostReference reference);
// Pushes the class itself, with its static members and a call that creates an object.
void PushClass(lua_State* lua, const HostClass& type);
// Returns a pointer to an argument that is an object of the class `type`, or null for nil. Any
// other argument is a script error.
void* ReadReference(lua_State* lua, int index, std::type_index type,
                    std::shared_ptr<void>* owned = nullptr);

// The type of any value that a script has passed. For an object of the game, that is the full name
// of its class.
struct TypeName {
  std::string Text;
};
TypeName ReadTypeName(lua_State* lua, int index);

// A function of a script. It does nothing once its interpreter is closed.
class ScriptFunction {
 public:
  ScriptFunction(lua_State* lua, int index);

  // Returns true if both are the same Lua function in the same interpreter, even if the script has
  // passed it to the game several times.
  bool operator==(const ScriptFunction& other) const;

  // Calls the function with the arguments that `push` pushes. An error is reported to the
  // interpreter and leaves `result` unchanged.
  void Call(const std::function<void(lua_State*)>& push, bool* result = nullptr) const;

 private:
  std::shared_ptr<const int> _reference;
  std::shared_ptr<Interpreter> _interpreter;
};

}  // namespace Brannick::Scripting
