// What players do with their heroes: raise the team's level, improve skills, ascend and lock
// heroes, and buy room for more.
#include <algorithm>
#include <array>

#include "data/tables/formulas.h"
#include "server/answers/common.h"
#include "server/progress.h"
#include "server/quests.h"
#include "server/rewards.h"

namespace Brannick::Server {
namespace {

using Hero = Records::PlayerHeroRefT;

Tables::StaticHeroEntity KindOf(const PlayerCall& call, const Hero& hero) {
  const auto kind = FindById(call.World.Data.Get<Tables::StaticHeroes>(), hero.HeroTpl);
  if (!kind) throw Refusal("R_GONE");
  return *kind;
}

// Returns a hero that the player gives away. If the hero is on a mission, the mission continues
// without him.
Hero& OfferedHero(PlayerCall& call, std::uint64_t id) {
  Hero& hero = HeroOf(call, id);
  if (hero.IsLocked) throw Refusal("R_HERO_LOCKED");
  return hero;
}

void Remove(Hero& hero) {
  hero.IsDeleted = true;
  std::ranges::fill(hero.TeamPositions, 0);
}

void LevelUpTeam(PlayerCall& call) {
  auto& player = *call.Account.Player;
  const auto& levels = call.World.Data.Get<Tables::StaticHeroExps>();
  if (!Tables::RaiseTeamLevel(levels, player.TeamLevel, 0).HasNext) {
    throw Refusal("T_TEAM_LEVEL_UP_MAX_LEVEL");
  }
  const auto ids = call.Request.GetList<std::uint64_t>("components");
  if (ids.empty()) throw Refusal("T_TEAM_LEVEL_UP_NO_HEROES");
  std::int64_t experience = player.TeamExp;
  std::int64_t gold = 0;
  for (const std::uint64_t id : ids) {
    Hero& hero = OfferedHero(call, id);
    if (std::ranges::any_of(hero.TeamPositions, [](auto place) { return place != 0; })) {
      throw Refusal("T_TEAM_LEVEL_UP_HERO_STAYS");
    }
    experience += hero.SacrificeExp;
    gold += hero.SacrificeGold;
    Remove(hero);
  }
  const auto raised = Tables::RaiseTeamLevel(levels, player.TeamLevel, experience);
  const auto& settings = call.World.Data.Get<Tables::GameSettings>();
  Pay(call, settings.ItemGoldId(), gold);
  Pay(call, settings.ItemElixirId(), raised.ElixirCost);
  player.TeamLevel = raised.Level;
  player.TeamExp = static_cast<std::uint32_t>(
      std::min<std::int64_t>(raised.Experience, std::numeric_limits<std::uint32_t>::max()));
}

void ExtendCapacity(PlayerCall& call) {
  constexpr std::uint16_t kExtraCapacity = 5;
  Pay(call, call.World.Data.Get<Tables::GameSettings>().ItemGemsId(),
      LevelRow(call.World, call.Account).ExtendCapacityCost());
  call.Account.Player->ExtraHeroesCapacity += kExtraCapacity;
}

void Lock(PlayerCall& call) {
  HeroOf(call, call.Request.Get<std::uint64_t>("hero_id")).IsLocked =
      call.Request.Text("state") == "1";
}

void LevelUpSkill(PlayerCall& call) {
  Hero& hero = HeroOf(call, call.Request.Get<std::uint64_t>("hero_id"));
  const auto next = FindRow(call.World.Data.Get<Tables::StaticSkillLevels>(),
                            [&](const auto& row) { return row.Level() == hero.SkillLevel + 1; });
  if (!next || hero.SkillLevel >= KindOf(call, hero).MaxSkillLevel()) {
    throw Refusal("T_SKILL_IS_COMPLETE");
  }
  if (hero.Stars < next->MinHeroStars()) {
    throw Refusal("T_SKILL_NEEDS_STARS", next->MinHeroStars());
  }
  Pay(call, call.World.Data.Get<Tables::GameSettings>().ItemElixirId(), next->RequiredElixir());
  ++hero.SkillLevel;
  CountDeed(call, Schema::Deed_SkillLevel);
}

std::uint32_t ElixirInSkill(const PlayerCall& call, const Hero& hero) {
  std::uint32_t elixir = 0;
  for (const auto& row : call.World.Data.Get<Tables::StaticSkillLevels>().Collection()) {
    if (row.Level() <= hero.SkillLevel) elixir += row.RequiredElixir();
  }
  return elixir;
}

struct Ascension {
  std::uint64_t HeroId = 0;
  std::array<std::uint64_t, 2> MaterialIds{};  // ids of heroes to use up; 0 if none is needed
};

// Ascends a hero, and returns the elixir that the player gets back: half of what the skills of the
// used heroes have cost.
std::uint32_t Ascend(PlayerCall& call, const Ascension& ascension) {
  Hero& hero = HeroOf(call, ascension.HeroId);
  const auto kind = KindOf(call, hero);
  const auto rule = FindRow(call.World.Data.Get<Tables::StaticHeroAscendRules>(),
                            [&](const auto& row) { return row.ResultQuality() == hero.Stars + 1; });
  if (kind.IsTrainer() || !rule || hero.Stars >= kind.StarsMax()) {
    throw Refusal("R_HERO_HAS_ALL_STARS");
  }
  struct Wanted {
    int Stars;
    bool IsByColour;
  };
  const std::array wanted{Wanted{rule->RequiredQuality1(), rule->IsRequiredColor1()},
                          Wanted{rule->RequiredQuality2(), rule->IsRequiredColor2()}};
  std::uint32_t elixir = 0;
  for (std::size_t i = 0; i < wanted.size(); ++i) {
    const std::uint64_t id = ascension.MaterialIds[i];
    if (wanted[i].Stars == 0 && id == 0) continue;
    Hero& material = OfferedHero(call, id);
    const bool fits = wanted[i].IsByColour ? KindOf(call, material).Color() == kind.Color()
                                           : material.HeroTpl == hero.HeroTpl;
    if (&material == &hero || material.Stars != wanted[i].Stars || !fits) {
      throw Refusal("R_ASCENSION_MISFIT");
    }
    elixir += ElixirInSkill(call, material);
    Remove(material);
  }
  ++hero.Stars;
  CompleteHero(hero, kind);
  CountDeed(call, Schema::Deed_Ascension);
  return elixir / 2;
}

void Ascend(PlayerCall& call, const std::vector<Ascension>& ascensions) {
  std::uint32_t elixir = 0;
  for (const Ascension& ascension : ascensions)
    elixir += Ascend(call, ascension);
  if (elixir == 0) return;
  Rewards rewards(call);
  rewards.AddItem(call.World.Data.Get<Tables::GameSettings>().ItemElixirId(), elixir);
  rewards.AddToAnswer();
}

void AscendOne(PlayerCall& call) {
  const auto id = [&](const char* name) { return call.Request.Get<std::uint64_t>(name); };
  Ascend(call, {{id("hero_id"), {id("component_hero1_id"), id("component_hero2_id")}}});
}

void AscendSeveral(PlayerCall& call) {
  const auto ids = [&](const char* name) { return call.Request.GetList<std::uint64_t>(name); };
  const auto heroes = ids("hero_ids");
  const auto first = ids("component_hero1_ids");
  const auto second = ids("component_hero2_ids");
  if (heroes.empty() || first.size() != heroes.size() || second.size() != heroes.size()) {
    throw Refusal("R_ASCENSION_MISFIT");
  }
  std::vector<Ascension> ascensions;
  for (std::size_t i = 0; i < heroes.size(); ++i)
    ascensions.push_back({heroes[i], {first[i], second[i]}});
  Ascend(call, ascensions);
}

}  // namespace

std::span<const PlayerRoute> HeroRoutes() {
  static constexpr PlayerRoute kRoutes[] = {
      {"api/heroes/teamlevelup", LevelUpTeam, Spends::Yes},
      {"api/heroes/extendcapacity", ExtendCapacity, Spends::Yes},
      {"api/heroes/lock", Lock},
      {"api/heroes/skilllevelup", LevelUpSkill, Spends::Yes},
      {"api/heroes/ascend", AscendOne},
      {"api/heroes/groupascend", AscendSeveral, Spends::Yes},
  };
  return kRoutes;
}

}  // namespace Brannick::Server
