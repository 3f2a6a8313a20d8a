#include "ui/cards/teams/team_level_up_calculator.h"

#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/tables/player/player.h"
#include "model/heroes/hero_interface.h"
#include "model/heroes/heroes_exps.h"
#include "model/items/currencies.h"
#include "model/player/current_player.h"
#include "ui/cards/heroes/hero_slots.h"

namespace Brannick::Ui {

TeamLevelUpCalculator::LevelUpData TeamLevelUpCalculator::Start() const {
  const Tables::Player& player = _services.DataRoot()->CurrentPlayer().Get();
  return {.NewLevel = player.TeamLevel(), .NewExpAmount = player.TeamExp()};
}

void TeamLevelUpCalculator::Climb(LevelUpData& data) const {
  Model::HeroesExpsCache& levels = _services.DataRoot()->HeroesExpsCache();
  while (const auto next = levels.Find(static_cast<uint16_t>(data.NewLevel + 1))) {
    if (data.NewExpAmount < next->Data().Exp()) return;
    ++data.NewLevel;
    data.NewExpAmount -= next->Data().Exp();
    data.LevelUpElixirCost += next->Data().PromoteElixirCost();
  }
}

void TeamLevelUpCalculator::Add(LevelUpData& data, const Model::IHeroInstance& hero) const {
  data.NewExpAmount += hero.SacrificeExp();
  data.LevelUpGoldCost += hero.SacrificeGold();
  Climb(data);
}

TeamLevelUpCalculator::LevelUpData TeamLevelUpCalculator::RecalculateLevelUp(
    const Heroes& heroes) const {
  LevelUpData data = Start();
  Climb(data);
  for (const auto& hero : heroes)
    if (hero) Add(data, *hero);
  return data;
}

void TeamLevelUpCalculator::FillInWithHeroesPlayerCanAfford(Slots& initiallySelected,
                                                            const Slots& heroesToChoose,
                                                            const Slots& additionalHeroes) const {
  Heroes heroes;
  for (const Slots& slots : {std::cref(initiallySelected), std::cref(additionalHeroes)})
    for (const auto& slot : slots)
      if (slot) heroes.push_back(slot->HeroInstance);
  LevelUpData total = RecalculateLevelUp(heroes);
  if (!HasEnoughResources(total.LevelUpGoldCost, total.LevelUpElixirCost)) return;
  Model::HeroesExpsCache& levels = _services.DataRoot()->HeroesExpsCache();
  for (const auto& slot : heroesToChoose) {
    if (!slot || !slot->HeroInstance) continue;
    if (!levels.Find(static_cast<uint16_t>(total.NewLevel + 1))) return;
    LevelUpData with = total;
    Add(with, *slot->HeroInstance);
    if (!HasEnoughResources(with.LevelUpGoldCost, with.LevelUpElixirCost)) continue;
    initiallySelected.push_back(slot);
    total = with;
  }
}

bool TeamLevelUpCalculator::HasEnoughResources(int64_t gold, int64_t elixir) const {
  const Model::CurrenciesManager& currencies = *_services.Currencies();
  return currencies.HasEnoughCurrency(gold, Model::CurrencyType::Gold) &&
         currencies.HasEnoughCurrency(elixir, Model::CurrencyType::Elixir);
}

}  // namespace Brannick::Ui
