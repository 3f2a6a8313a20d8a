#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <vector>

// Calculates what the player gains when he gives up heroes for the level of his team. This is only
// a preview: the server decides.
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
  // Adds as many heroes of `heroesToChoose` as the player can pay for, in their order. The costs
  // include `additionalHeroes`, who are given up as well.
  void FillInWithHeroesPlayerCanAfford(Slots& initiallySelected, const Slots& heroesToChoose,
                                       const Slots& additionalHeroes) const;
  bool HasEnoughResources(int64_t gold, int64_t elixir) const;

 private:
  // Raises the level as far as the experience allows. At the highest level, the experience keeps
  // growing.
  void Climb(LevelUpData& data) const;
  void Add(LevelUpData& data, const Model::IHeroInstance& hero) const;
  LevelUpData Start() const;

  ServiceLocator& _services;
};

}  // namespace Brannick::Ui
