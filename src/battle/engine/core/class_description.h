#pragma once

#include <string>
#include <string_view>

#include "base/type_name.h"

namespace Brannick::Core::Battle {

// What a class of the battle is called and what it derives from. There is one for each class, so
// its address stands for the class.
struct ClassDescription {
  std::string_view name;
  const ClassDescription* base = nullptr;

  constexpr bool Is(const ClassDescription& other) const {
    for (const ClassDescription* at = this; at; at = at->base) {
      if (at == &other) return true;
    }
    return false;
  }
  // As log texts and stored data name the class.
  std::string FullName() const { return "Brannick.Core.Battle." + std::string(name); }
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
