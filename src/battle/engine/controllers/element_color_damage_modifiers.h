#pragma once

#include <utility>

#include "battle/engine/core/change_health_type.h"
#include "battle/engine/core/element_color.h"
#include "battle/engine/core/pool.h"

namespace Brannick::Core::Battle {

class IElementColorDamageModifiers {
 public:
  // Returns the kind of hit when one colour attacks another, and the factor for the damage.
  virtual std::pair<ChangeHealthType, double> GetElementColorModificator(
      ElementColor source, ElementColor target) const = 0;

 protected:
  ~IElementColorDamageModifiers() = default;
};

class ElementColorDamageModifiers final : public IElementColorDamageModifiers {
 public:
  struct Rule {
    ElementColor Source;
    ElementColor Target;
    double Modificator;  // 0.5 means 50% more damage
  };

  explicit ElementColorDamageModifiers(List<Rule> rules) : _rules(std::move(rules)) {}

  std::pair<ChangeHealthType, double> GetElementColorModificator(
      ElementColor source, ElementColor target) const override;

 private:
  List<Rule> _rules;
};

}  // namespace Brannick::Core::Battle
