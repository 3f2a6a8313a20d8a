#pragma once

#include <array>
#include <cstddef>
#include <string>
#include <string_view>

#include "base/type_name.h"

namespace Brannick::Core::Battle {

// What a class of the battle is called and what it derives from. There is one for each class, so
// its address stands for the class.
struct ClassDescription {
  constexpr explicit ClassDescription(std::string_view name) : name(name) {}
  constexpr ClassDescription(std::string_view name, const ClassDescription* base)
      : name(name), base(base), depth(base->depth + 1), _bases(base->_bases) {
    _bases[base->depth] = base;
  }

  constexpr bool Is(const ClassDescription& other) const {
    return this == &other || (other.depth < depth && _bases[other.depth] == &other);
  }
  // As log texts and stored data name the class.
  std::string FullName() const { return "Brannick.Core.Battle." + std::string(name); }

  std::string_view name;
  const ClassDescription* base = nullptr;
  std::size_t depth = 0;  // how many classes it derives from

 private:
  std::array<const ClassDescription*, 8> _bases = {};  // these, the first of all in front
};

// Gives a class its description: name and parent are those of the class.
//   class Burn final : public Described<Burn, StatusBase> {
// Its constructors call those of the parent by the name Described.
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
