#pragma once

#include <algorithm>
#include <array>
#include <cstring>
#include <initializer_list>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "platform/fields/field_type.h"
#include "platform/scene/component.h"

// Passes the names of members together with the members themselves.
// clang-format off
#define FIELDS(...) #__VA_ARGS__, {__VA_ARGS__}
// clang-format on

namespace Platform {

// What a reference is set to if the scene leaves it unset.
enum class Unset : uint8_t {
  Child,       // a new child with a component of the reference's class
  SameObject,  // a component of the reference's class on the same object
  Above,       // the nearest component of the reference's class, on the object or its ancestors
  Template,    // a new inactive child, which looks like the items that are copied from it
  Row,         // a new child that arranges the objects that are put into it
  State,       // in the list of a component with states: a new child for "off" and one for "on"
  None,        // nothing, because null has a meaning
};

struct Field {
  std::string_view Name;
  // In bytes from the component or record. Negative if an earlier base class has the field.
  int32_t Offset = 0;
  const FieldType* Type = nullptr;
  Platform::Unset Unset = Unset::Child;
  // If the field refers to a spawner: the class of the items that the spawner creates.
  std::string_view Item = {};

  void* In(void* owner) const { return static_cast<std::byte*>(owner) + Offset; }
  const void* In(const void* owner) const { return static_cast<const std::byte*>(owner) + Offset; }
};

// Whether a list gets entries if a scene leaves it out. Lists that contain references do, and lists
// with an entry for each state.
bool IsFilledWhenLeftOut(const FieldType& list, Unset unset);

// A number that animation clips can change. Vectors and colours have one for each component, such
// as "_color.A".
struct AnimatedField {
  std::string Name;
  int32_t Offset = 0;
  float (*Read)(const void* member) = nullptr;
  void (*Write)(void* member, float value) = nullptr;

  float Get(const Component& component) const;
  void Set(Component& component, float value) const;
};

// The type in which an argument is stored until the call. Pointers to objects become handles.
template <class T, class Plain = std::remove_cvref_t<T>>
using KeptArgument =
    std::conditional_t<std::is_pointer_v<Plain>, Handle<std::remove_pointer_t<Plain>>, Plain>;

// The argument of an operation that is called by name: a value, a text to read the value from, or
// nothing.
struct Argument {
  const FieldType* Type = nullptr;
  const void* Value = nullptr;
  std::string_view Text = {};

  Argument() = default;
  explicit Argument(std::string_view text) : Text(text) {}
  Argument(const FieldType& type, const void* value) : Type(&type), Value(value) {}

  // Writes the value to `to`. Returns false if it doesn't fit the wanted type.
  bool Read(const FieldType& wanted, void* to) const;
};

struct Operation {
  using Method = std::array<std::uintptr_t, 2>;
  // Who calls the operation if the layout doesn't bind it.
  enum class Caller : uint8_t { Nobody, Button, Event };

  std::string_view Name;
  const FieldType* Parameter = nullptr;  // null if the operation takes none
  Caller By = Caller::Nobody;
  // Offset of the member that refers to the component whose event calls the operation. 0 if there
  // is no such member.
  int32_t PartOffset = 0;
  std::string_view Event = {};
  Method Bytes = {};
  bool (*Invoke)(Component& target, const Method& method, const Argument& argument) = nullptr;

  // Throws std::invalid_argument if the operation can't take the argument.
  void operator()(Component& target, const Argument& argument = {}) const;
};

// The events that a class expects from the animation clip for a cause, in order. If an animator has
// no such clip, it raises these events itself, since other code may wait for them.
struct AnimationCue {
  enum class Cause : uint8_t {
    Trigger,     // a trigger, or a condition on a parameter
    AnyTrigger,  // any trigger, whose name is passed to the events
    Enabling,    // of the animator on the same object
  };

  Cause On = Cause::Trigger;
  // The field that holds the trigger's name, or the name itself. An empty field is set to its class
  // and field name when the component wakes, such as "BumpBehaviour._trigger".
  std::string_view Trigger = {};
  std::vector<std::string_view> Events = {};
  // The name of an animated number that the clip changes to 1.
  std::string_view Progress = {};
  // The class that receives the events, on the animator's object or its ancestors. If empty, the
  // component with this cue.
  std::string_view Receiver = {};
};

// Everything that a class lists in its `Describe`. The entries of base classes come first.
class Description {
 public:
  std::vector<Field> Fields;
  std::vector<AnimatedField> Animated;
  std::vector<Operation> Operations;
  std::vector<AnimationCue> Cues;
  std::string_view Item = {};  // for spawners: the class of the items that they create

  // Return null if there is none. If several have the same name, that of the most derived class
  // counts.
  const Field* FindField(std::string_view name) const;
  const AnimatedField* FindAnimated(std::string_view name) const;
  const Operation* FindOperation(std::string_view name) const;

  // Gives empty trigger fields their default names: see AnimationCue::Trigger.
  void NameTriggers(Component& component) const;
};

// Passed to `Describe`, in which a class lists its fields, operations, animated values and cues:
//
//   void HeroCard::Describe(Fields& fields) {
//     SceneObject::Describe(fields);
//     fields(FIELDS(_powerLabel, _locked, _config, _onSpawned));
//     fields.SameObject(FIELDS(_animator));
//     fields.Animated("_alpha", _alpha);
//     fields.Press("ToggleLock", &HeroCard::ToggleLock);
//     fields.Call("SetAlpha", &HeroCard::SetAlpha);
//     fields.Cue({.Trigger = "_unlockTrigger", .Events = {"OnUnlocked"}});
//   }
class Fields {
 public:
  struct Member {
    template <class T>
    Member(T& member) : Address(&member), Type(&kFieldType<T>) {
      static_assert(kFieldType<T>.Kind != FieldKind::Opaque,
                    "The type needs its own Describe, or ParseField");
    }

    const void* Address;
    const FieldType* Type;
  };
  using Members = std::initializer_list<Member>;

  Fields(Description& into, const void* owner) : _into(into), _owner(owner) {}

  void operator()(std::string_view names, Members members) { Add(names, members, Unset::Child); }
  // By default, a reference that a layout leaves unset becomes a new child. The next functions
  // choose something else instead, which Unset describes.
  void SameObject(std::string_view names, Members members) {
    Add(names, members, Unset::SameObject);
  }
  void Above(std::string_view names, Members members) { Add(names, members, Unset::Above); }
  void Optional(std::string_view names, Members members) { Add(names, members, Unset::None); }
  // Template and Rows are for spawners: the object that they copy, and the parent of the copies.
  void Template(std::string_view names, Members members) { Add(names, members, Unset::Template); }
  void Rows(std::string_view names, Members members) { Add(names, members, Unset::Row); }
  // The class of the objects that a spawner creates. Either the spawner's own class sets it with
  // Items, or a class that refers to a spawner sets it with SpawnerOf.
  template <class Item>
  void Items() {
    _into.Item = TypeName<Item>();
  }
  template <class Item>
  void SpawnerOf(std::string_view names, Members members) {
    Add(names, members, Unset::Child, TypeName<Item>());
  }

  // For a list that has an entry for each state of a switch.
  void PerState(std::string_view names, Members members) { Add(names, members, Unset::State); }
  // A member that animation clips can change, under this name.
  template <class T>
  void Animated(std::string_view name, T& member) {
    if constexpr (std::is_same_v<T, Vector2>) {
      AnimateParts(name, "XY", &member.X);
    } else if constexpr (std::is_same_v<T, Vector3>) {
      AnimateParts(name, "XYZ", &member.X);
    } else if constexpr (std::is_same_v<T, Color>) {
      AnimateParts(name, "RGBA", &member.R);
    } else {
      Animate(
          name, &member,
          [](const void* value) { return static_cast<float>(*static_cast<const T*>(value)); },
          [](void* value, float to) { *static_cast<T*>(value) = static_cast<T>(to); });
    }
  }
  // A property that animation clips can change:
  //   fields.Animated<&Graphic::Alpha, &Graphic::SetAlpha>("alpha");
  template <auto Get, auto Set>
  void Animated(std::string_view name) {
    using Class = ClassOf<decltype(Set)>;
    Animate(
        name, _owner,
        [](const void* owner) {
          const auto& component = *static_cast<const Component*>(owner);
          return static_cast<float>((static_cast<const Class&>(component).*Get)());
        },
        [](void* owner, float to) {
          (static_cast<Class&>(*static_cast<Component*>(owner)).*Set)(to);
        });
  }

  // An operation that buttons, clips and spawners call by name, with one parameter or none.
  template <class Class, class Result, class... Parameters>
  void Call(std::string_view name, Result (Class::*method)(Parameters...)) {
    Add(MakeOperation<Class, Parameters...>(name, method));
  }
  template <class Class, class Result, class... Parameters>
  void Call(std::string_view name, Result (Class::*method)(Parameters...) const) {
    Add(MakeOperation<const Class, Parameters...>(name, method));
  }
  // An operation that an event of another component calls, unless a layout binds it to something
  // else:
  //   fields.Call("OnSpawned", &Shop::OnSpawned, _offers, "_onSpawned");
  template <class Class, class Result, class... Parameters, class T>
  void Call(std::string_view name, Result (Class::*method)(Parameters...), const Handle<T>& part,
            std::string_view event) {
    Operation operation = MakeOperation<Class, Parameters...>(name, method);
    operation.By = Operation::Caller::Event;
    operation.PartOffset = OffsetOf(&part);
    operation.Event = event;
    Add(operation);
  }
  // An operation that the player calls. If a layout binds nothing to it, it gets a button with its
  // name.
  template <class Class, class Result>
  void Press(std::string_view name, Result (Class::*method)()) {
    Operation operation = MakeOperation<Class>(name, method);
    operation.By = Operation::Caller::Button;
    Add(operation);
  }
  // An operation with a button that the class refers to:
  //   fields.Press("Buy", &Shop::Buy, _buyButton);
  template <class Class, class Result, class T>
  void Press(std::string_view name, Result (Class::*method)(), const Handle<T>& button) {
    Press(name, method);
    _into.Operations.back().PartOffset = OffsetOf(&button);
    _into.Operations.back().Event = "_onClick";
  }

  // Replaces a base class's cue for the same cause and trigger.
  void Cue(AnimationCue cue);

 private:
  friend class Component;
  friend class ClassInfo;

  template <class Method>
  struct ClassOfMethod;
  template <class Result, class Class, class... Parameters>
  struct ClassOfMethod<Result (Class::*)(Parameters...)> {
    using Type = Class;
  };
  template <class Method>
  using ClassOf = typename ClassOfMethod<Method>::Type;

  template <class Class, class... Parameters, class Method>
  static Operation MakeOperation(std::string_view name, Method method) {
    static_assert(sizeof...(Parameters) <= 1, "Only one value can be passed by name");
    Operation operation{.Name = name};
    static_assert(sizeof(method) <= sizeof(operation.Bytes));
    std::memcpy(&operation.Bytes, &method, sizeof(method));
    ((operation.Parameter = &kFieldType<KeptArgument<Parameters>>), ...);
    operation.Invoke = [](Component& target, const Operation::Method& bytes,
                          [[maybe_unused]] const Argument& argument) {
      Method called;
      std::memcpy(&called, &bytes, sizeof(called));
      Class& object = static_cast<Class&>(target);
      if constexpr (sizeof...(Parameters) == 0) {
        (object.*called)();
        return true;
      } else {
        return CallWith<Parameters...>(object, called, argument);
      }
    };
    return operation;
  }

  template <class Parameter, class Class, class Method>
  static bool CallWith(Class& object, Method method, const Argument& argument) {
    KeptArgument<Parameter> value{};
    if (!argument.Read(kFieldType<KeptArgument<Parameter>>, &value)) return false;
    if constexpr (std::is_pointer_v<std::remove_cvref_t<Parameter>>) {
      (object.*method)(value.Get());
    } else {
      (object.*method)(static_cast<Parameter>(value));
    }
    return true;
  }

  int32_t OffsetOf(const void* member) const;
  void Add(std::string_view names, Members members, Unset unset, std::string_view item = {});
  void Add(const Operation& operation);
  void Animate(std::string_view name, const void* member, float (*read)(const void*),
               void (*write)(void*, float));
  void AnimateParts(std::string_view name, std::string_view parts, const float* first);

  Description& _into;
  const void* _owner;
  bool _reachedRoot = false;
};

template <class T>
const Description& RecordDescription() {
  static const Description description = [] {
    Description described;
    T record{};
    Fields fields(described, &record);
    record.Describe(fields);
    return described;
  }();
  return description;
}

}  // namespace Platform
