#pragma once

#include <memory>
#include <string_view>
#include <type_traits>
#include <vector>

#include "base/type_name.h"
#include "platform/scene/component.h"
#include "platform/scene/transform.h"

namespace Platform {

// Which of these hooks a component class overrides. A hook is a function that the runtime calls on
// components. These ones are skipped if the class doesn't override them.
struct HookSet {
  bool FirstFrame = false;
  bool Update = false;
  bool LateUpdate = false;
  bool AnimationApplied = false;
  bool RectangleChanged = false;
  bool ChildrenChanged = false;
  bool ParentChanged = false;
};

// What the runtime knows about a component class, or an interface that components implement.
class ClassInfo {
 public:
  using Factory = std::unique_ptr<Component> (*)();
  using Caster = void* (*)(Component&);

  template <class T>
  static const ClassInfo& Of();
  // Finds a class by its full name ("Brannick::UI::HeroCard"), or by the last part of it if no
  // other class shares it. Only knows classes that are registered or were already used. Returns
  // null for others.
  static const ClassInfo* Find(std::string_view name);
  // Returns all known classes, sorted by their full names.
  static std::vector<const ClassInfo*> All();

  struct Traits {
    Caster Cast = nullptr;
    Factory Create = nullptr;  // null for abstract classes
    HookSet Hooks = {};
    bool IsTransform = false;
    size_t Size = 0;       // in bytes; 0 for interfaces
    bool IsPanel = false;  // true for classes with a constant `kIsPanel`: the screens of a game
  };
  ClassInfo(std::string_view name, const Traits& traits);
  ClassInfo(const ClassInfo&) = delete;
  ~ClassInfo();

  std::string_view Name() const { return _name; }
  std::string_view ShortName() const;
  const HookSet& Hooks() const { return _traits.Hooks; }

  bool IsTransform() const { return _traits.IsTransform; }
  size_t Size() const { return _traits.Size; }
  bool IsPanel() const { return _traits.IsPanel; }
  bool IsAbstract() const { return _traits.Create == nullptr; }
  // Returns the class to create where this one is requested: that of its DefaultClass, or else this
  // class itself. Null for an abstract class without a DefaultClass.
  const ClassInfo* Default() const { return _default || IsAbstract() ? _default : this; }
  std::unique_ptr<Component> Create() const;

  // Returns the component as this class or interface, or null if it isn't one.
  void* Cast(Component& component) const;
  bool IsInstance(Component& component) const { return Cast(component) != nullptr; }

  // Returns what the class lists in `Describe`. This is read from the first instance that is
  // passed, and then kept.
  const Platform::Description& DescriptionOf(const Component& instance) const;

 private:
  template <class Asked, class Made>
  friend struct DefaultClass;
  template <class... Classes>
  friend struct Registered;
  void Rename(std::string_view shortName) const;

  std::string_view _name;
  mutable std::string_view _alias;
  Traits _traits;
  mutable const ClassInfo* _default = nullptr;
  size_t _index;
  mutable std::vector<ptrdiff_t> _offsets;  // of this class within each component class
  mutable std::unique_ptr<const Platform::Description> _description;
};

// Makes component classes known by name to scenes and templates. Put one beside each component
// class:
//
//   static const Platform::Registered<HeroCard> registered;
//
// An alias such as `using HeroGrid = Grid<Hero>;` needs its name:
//
//   static const Platform::Registered<HeroGrid> registered("HeroGrid");
template <class... Classes>
struct Registered {
  Registered() { (ClassInfo::Of<Classes>(), ...); }
  explicit Registered(std::string_view alias) requires(sizeof...(Classes) == 1) {
    (ClassInfo::Of<Classes>().Rename(alias), ...);
  }
};

// If T overrides the hook, the member pointer has another type, or can't be accessed from here.
#define PLATFORM_OVERRIDES(T, Hook)                                          \
  !requires {                                                                \
    requires std::is_same_v<decltype(&T::Hook), decltype(&Component::Hook)>; \
  }

template <class T>
constexpr HookSet HooksOf() {
  return {.FirstFrame = PLATFORM_OVERRIDES(T, OnFirstFrame),
          .Update = PLATFORM_OVERRIDES(T, OnUpdate),
          .LateUpdate = PLATFORM_OVERRIDES(T, OnLateUpdate),
          .AnimationApplied = PLATFORM_OVERRIDES(T, OnAnimationApplied),
          .RectangleChanged = PLATFORM_OVERRIDES(T, OnRectangleChanged),
          .ChildrenChanged = PLATFORM_OVERRIDES(T, OnChildrenChanged),
          .ParentChanged = PLATFORM_OVERRIDES(T, OnParentChanged)};
}

#undef PLATFORM_OVERRIDES

template <class T>
constexpr ClassInfo::Traits TraitsOf() {
  ClassInfo::Traits traits{
      .Cast = [](Component& component) -> void* { return dynamic_cast<T*>(&component); }};
  if constexpr (std::is_base_of_v<Component, T>) {
    traits.Hooks = HooksOf<T>();
    traits.IsTransform = std::is_base_of_v<Transform, T>;
    traits.Size = sizeof(T);
    traits.IsPanel = requires {
      T::kIsPanel;
    };
    if constexpr (!std::is_abstract_v<T>) {
      traits.Create = [] { return std::unique_ptr<Component>(new T); };
    }
  }
  return traits;
}

// If a component is created automatically for a field of the class `Asked`, its class is `Made`.
// `Asked` is usually abstract. Put this beside the class `Made`:
//
//   static const Platform::DefaultClass<Graphic, Image> defaultGraphic;
template <class Asked, class Made>
struct DefaultClass {
  static_assert(!std::is_abstract_v<Made> && std::is_base_of_v<Asked, Made>);
  DefaultClass() { ClassInfo::Of<Asked>()._default = &ClassInfo::Of<Made>(); }
};

template <class T>
const ClassInfo& ClassInfo::Of() {
  static const ClassInfo info(Base::TypeName<T>(), TraitsOf<T>());
  return info;
}

}  // namespace Platform
