#pragma once

#include <utility>

#include "battle/engine/core/change_health_type.h"
#include "battle/engine/core/element_color.h"
#include "battle/engine/core/pool.h"

namespace Brannick::Core::Battle {

class IElementColorDamageModifiers {
 public:
  // The kind of a hit between two colours and the factor of its damage.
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
    double Modificator;  // 0.5 for half as much again
  };

  explicit ElementColorDamageModifiers(List<Rule> rules) : _rules(std::move(rules)) {}

  std::pair<ChangeHealthType, double> GetElementColorModificator(
      ElementColor source, ElementColor target) const override;

 private:
  List<Rule> _rules;
};

}  // namespace Brannick::Core::Battle
