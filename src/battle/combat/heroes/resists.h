#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "battle/engine/core/class_description.h"
#include "battle/engine/core/math_extension.h"
#include "battle/engine/core/random.h"

namespace Brannick::Core::Battle {

template <typename Thing>
class IResists {
 public:
  virtual ~IResists() = default;
  virtual bool CanResist(const Thing& thing) const = 0;
};

// Resists each thing for which IsMatch returns true, with a chance in percent.
template <typename Thing>
class ResistBase {
 public:
  virtual ~ResistBase() = default;
  virtual bool IsMatch(const Thing& thing) const = 0;
  // Draws a random number if `thing` matches.
  bool CanResist(const Thing& thing) const {
    if (!IsMatch(thing)) return false;
    const double draw = _random.RangeDouble(0, 100);
    return draw < _chance || MathExtension::Approximately(draw, _chance);
  }

 protected:
  ResistBase(IRandom& random, double chance) : _random(random), _chance(chance) {}

 private:
  IRandom& _random;
  double _chance;
};
template <typename Thing>
using IResist = ResistBase<Thing>;

template <typename Thing>
class ResistAllTypes final : public ResistBase<Thing> {
 public:
  ResistAllTypes(IRandom& random, double chance) : ResistBase<Thing>(random, chance) {}

  bool IsMatch(const Thing&) const override { return true; }
};

// Matches one class, but not the classes that derive from it.
template <typename Thing>
class ResistType final : public ResistBase<Thing> {
 public:
  ResistType(IRandom& random, double chance, const ClassDescription& type)
      : ResistBase<Thing>(random, chance), _type(type) {}

  bool IsMatch(const Thing& thing) const override { return &thing.Class() == &_type; }

 private:
  const ClassDescription& _type;
};

// A list of resists. Only the first one that matches a thing decides whether the thing is resisted.
template <typename Thing>
class Resists final : public IResists<Thing> {
 public:
  using ResistsList = std::vector<std::unique_ptr<ResistBase<Thing>>>;

  explicit Resists(ResistsList resists) : _resists(std::move(resists)) {}

  bool CanResist(const Thing& thing) const override {
    for (const std::unique_ptr<ResistBase<Thing>>& resist : _resists) {
      if (resist->IsMatch(thing)) return resist->CanResist(thing);
    }
    return false;
  }

 private:
  ResistsList _resists;
};

}  // namespace Brannick::Core::Battle
