#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <vector>

// What the player gains when he gives up heroes for the level of his team. The server has the last
// word.
namespace Brannick {
class ServiceLocator;
}
namespace Brannick::Model {
class IHeroInstance;
}

namespace Brannick::Ui {

class HeroSlot;

class TeamLevelUpCalculator {
 public:
  using Heroes = std::vector<std::shared_ptr<Model::IHeroInstance>>;
  using Slots = std::vector<std::shared_ptr<HeroSlot>>;
  struct LevelUpData {
    uint16_t NewLevel = 0;
    int64_t NewExpAmount = 0;
    int64_t LevelUpElixirCost = 0;
    int64_t LevelUpGoldCost = 0;
    bool operator==(const LevelUpData&) const = default;
  };

  explicit TeamLevelUpCalculator(ServiceLocator& services) : _services(services) {}

  LevelUpData RecalculateLevelUp(const Heroes& heroes) const;
  // Adds as many of the candidates, in their order, as the player can pay for. The additional ones
  // are given up as well and count in the costs.
  void FillInWithHeroesPlayerCanAfford(Slots& initiallySelected, const Slots& heroesToChoose,
                                       const Slots& additionalHeroes) const;
  bool HasEnoughResources(int64_t gold, int64_t elixir) const;

 private:
  // Up as many levels as the experience reaches. At the highest one it goes on growing.
  void Climb(LevelUpData& data) const;
  void Add(LevelUpData& data, const Model::IHeroInstance& hero) const;
  LevelUpData Start() const;

  ServiceLocator& _services;
};

}  // namespace Brannick::Ui
