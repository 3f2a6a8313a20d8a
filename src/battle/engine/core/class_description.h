#pragma once

#include <string>
#include <string_view>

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

}  // namespace Brannick::Core::Battle
