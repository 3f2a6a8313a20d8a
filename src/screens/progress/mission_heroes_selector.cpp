#include <algorithm>
#include <tuple>

#include "model/records/mission_requirements.h"
#include "screens/progress/mission_details.h"

namespace Brannick::Ui {

bool MissionHeroesSelector::SelectHeroes(MissionHeroes& selected) const {
  struct Candidate {
    std::shared_ptr<Model::IHeroInstance> Hero;
    std::vector<bool> Meets;  // one value for each requirement
    int Stars = 0;
    uint32_t Power = 0;
  };
  std::vector<Candidate> pool;
  for (const auto& hero : _heroes) {
    pool.push_back({hero, {}, hero->Stars(), hero->Power()});
    for (const auto& requirement : _requirements)
      pool.back().Meets.push_back(requirement->ValidateOne(*hero));
  }
  std::vector<int> wanted;
  for (const auto& requirement : _requirements)
    wanted.push_back(requirement->Amount());

  std::vector<Candidate> chosen;
  const auto rank = [&](const Candidate& hero) {
    int score = 0;
    for (size_t i = 0; i < wanted.size(); ++i)
      score += hero.Meets[i] && wanted[i] > 0;
    return std::tuple(-score, hero.Stars, hero.Power);
  };
  while (chosen.size() < _amount && !pool.empty()) {
    const auto best = std::ranges::min_element(pool, {}, rank);
    for (size_t i = 0; i < wanted.size(); ++i)
      wanted[i] -= best->Meets[i];
    chosen.push_back(std::move(*best));
    pool.erase(best);
  }
  const bool isMet = std::ranges::all_of(wanted, [](int missing) { return missing <= 0; });
  selected.clear();
  for (const Candidate& hero : chosen) {
    bool helps = isMet;
    for (size_t i = 0; i < wanted.size(); ++i)
      helps |= wanted[i] > 0 && hero.Meets[i];
    if (helps) selected.push_back(hero.Hero);
  }
  return isMet;
}

}  // namespace Brannick::Ui
