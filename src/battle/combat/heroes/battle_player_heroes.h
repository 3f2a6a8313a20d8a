#pragma once

#include <utility>

#include "battle/combat/heroes/hero.h"

namespace Brannick::Core::Battle {

class BattlePlayerHeroes final : public IBattlePlayerHeroes {
 public:
  explicit BattlePlayerHeroes(HeroList heroes) : _heroes(std::move(heroes)) {}

  HeroSpan Heroes() const override { return _heroes; }
  HeroList GetAliveHeroes() const override;
  HeroList GetHeroes(ElementColor color) const override;
  bool IsAllDied() const override;

 private:
  HeroList _heroes;
};

}  // namespace Brannick::Core::Battle
