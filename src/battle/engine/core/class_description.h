#pragma once

#include <array>
#include <cstddef>
#include <string>
#include <string_view>

#include "base/type_name.h"

namespace Brannick::Core::Battle {

// The name and the base classes of a class of the battle. Each class has exactly one description,
// so classes are compared by its address.
struct ClassDescription {
  constexpr explicit ClassDescription(std::string_view name) : name(name) {}
  constexpr ClassDescription(std::string_view name, const ClassDescription* base)
      : name(name), base(base), depth(base->depth + 1), _bases(base->_bases) {
    _bases[base->depth] = base;
  }

  constexpr bool Is(const ClassDescription& other) const {
    return this == &other || (other.depth < depth && _bases[other.depth] == &other);
  }
  // The name of the class in logs and stored data.
  std::string FullName() const { return "Brannick.Core.Battle." + std::string(name); }

  std::string_view name;
  const ClassDescription* base = nullptr;
  std::size_t depth = 0;  // number of base classes

 private:
  std::array<const ClassDescription*, 8> _bases = {};  // all base classes, the root first
};

// Defines the description of a class, with the name of the class and its parent:
//   class Burn final : public Described<Burn, StatusBase> {
// In its constructors, such a class calls the parent's constructor by the name Described.
template <typename Self, typename Parent>
class Described : public Parent {
  static_assert(Parent::kClass.name == Base::ShortTypeName<Parent>(),
                "the parent needs a description, too");

 public:
  static constexpr ClassDescription kClass{Base::ShortTypeName<Self>(), &Parent::kClass};
  const ClassDescription& Class() const override { return kClass; }

 protected:
  using Parent::Parent;
};

}  // namespace Brannick::Core::Battle
