/*
 * Each requirement judges a single hero in ValidateOne, which the subclasses override, while the
 * base class counts the heroes that pass and compares the count with the required amount. The
 * criteria are constant after construction, so the result depends only on the heroes that are
 * passed in.
 */
#pragma once

#include <algorithm>
#include <cstdint>
#include <memory>
#include <vector>

#include "base/decimal.h"
#include "data/tables/static/enumerations.h"
#include "model/heroes/hero_interface.h"

namespace Brannick::Model {

// A condition that a certain number of a mission's heroes must meet.
class MissionRequirement {
 public:
  explicit MissionRequirement(uint16_t amount) : _amount(amount) {}
  // Virtual, so that a requirement can be deleted through a pointer to the base class.
  virtual ~MissionRequirement() = default;

  uint16_t Amount() const { return _amount; }
  virtual bool ValidateOne(const IHeroInstance& hero) const = 0;

  // Dereferences each pointer, so the list must not contain null.
  int CountValid(const std::vector<std::shared_ptr<IHeroInstance>>& heroes) const {
    return static_cast<int>(
        std::ranges::count_if(heroes, [this](const auto& hero) { return ValidateOne(*hero); }));
  }
  // More heroes than needed are fine: with an amount of 2, three matching heroes pass and one
  // doesn't. An amount of 0 is met even by an empty list.
  bool Validate(const std::vector<std::shared_ptr<IHeroInstance>>& heroes) const {
    return CountValid(heroes) >= _amount;
  }

 private:
  const uint16_t _amount;
};

class ColorMissionRequirement final : public MissionRequirement {
 public:
  ColorMissionRequirement(Tables::HeroColor color, uint16_t amount)
      : MissionRequirement(amount), _heroColor(color) {}
  Tables::HeroColor HeroColor() const { return _heroColor; }
  bool ValidateOne(const IHeroInstance& hero) const override;

 private:
  const Tables::HeroColor _heroColor;
};

// The minimum is inclusive: with a minimum of 3, a hero with exactly 3 stars counts.
class StarsMissionRequirement final : public MissionRequirement {
 public:
  StarsMissionRequirement(uint16_t minStars, uint16_t amount)
      : MissionRequirement(amount), _minStars(minStars) {}
  uint16_t MinStars() const { return _minStars; }
  bool ValidateOne(const IHeroInstance& hero) const override { return hero.Stars() >= _minStars; }

 private:
  const uint16_t _minStars;
};

class ClassMissionRequirement final : public MissionRequirement {
 public:
  ClassMissionRequirement(Tables::HeroClass heroClass, uint16_t amount)
      : MissionRequirement(amount), _heroClass(heroClass) {}
  Tables::HeroClass HeroClass() const { return _heroClass; }
  bool ValidateOne(const IHeroInstance& hero) const override;

 private:
  const Tables::HeroClass _heroClass;
};

// The probability that a mission has a certain rarity.
struct MissionRaritySlot {
  uint16_t Rarity = 0;
  Base::Decimal Probability;
};

}  // namespace Brannick::Model
