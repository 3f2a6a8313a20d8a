#include "battle/setup/start/battle_end_request.h"

#include <algorithm>
#include <utility>

#include "base/rounding.h"
#include "battle/combat/heroes/battle_player_heroes.h"
#include "battle/combat/heroes/hero.h"
#include "battle/engine/controllers/enemies_waves.h"
#include "battle/engine/controllers/game_config.h"
#include "battle/engine/controllers/game_controllers.h"
#include "battle/engine/grid/grid_controller.h"
#include "battle/setup/grids/grid_tiles.h"
#include "battle/setup/records/battle_game_config.h"
#include "battle/setup/records/conversions.h"
#include "data/tables/formulas.h"

namespace Brannick::Setup {
namespace {

// Appends numbers, separated by commas.
template <class... Numbers>
void Append(std::string& text, Numbers... numbers) {
  ((text.append(text.empty() ? "" : ",").append(std::to_string(numbers))), ...);
}

// Returns the health of the living heroes, as a fraction of the maximum of all heroes.
template <class Heroes>
float HealthLeft(const Heroes& heroes) {
  int64_t current = 0;
  int64_t maximum = 0;
  for (Battle::IBattleHero* const hero : heroes) {
    if (!hero->IsDied()) current += hero->Health().CurrentValue();
    maximum += hero->Health().MaxValue();
  }
  return static_cast<float>(current) / static_cast<float>(std::max<int64_t>(maximum, 1));
}

class Report {
 public:
  using Arguments = CampaignBattleEndRequest::Arguments;

  Report(VanticBattleGameConfig& battle, const Arguments& arguments)
      : _battle(battle),
        _arguments(arguments),
        _controller(*battle.GameController),
        _config(_controller.GameConfig()) {}

  Net::ParameterList Write() {
    const auto& waves = _config.EnemiesWaves();
    const bool isWin = _arguments.IsWin;
    const std::string destroyedItems = TakeDestroyedItems();
    const std::string matches = TakeMatches();
    const auto teamHealth = std::to_string(
        Base::Ceiling<int32_t>(HealthLeft(_config.BattlePlayerHeroes().Heroes()) * 100));
    const auto moves = std::to_string(_config.GridController().MovesCount());
    const auto revives = std::to_string(_controller.RevivesTracker().Count());
    return {{"result", isWin ? Tables::GetWinSeed(_arguments.Seed) : "lost"},
            {"last_wave_hp_left", isWin ? 0 : LastWaveHealthLeft()},
            {"waves_completed", waves.CurrentWaveNumber() - (isWin ? 0 : 1)},
            {"waves_no", waves.Waves().size()},
            {"items", TakeUsedItems()},
            {"deaths_data", Deaths()},
            {"autobattle_usage", _battle.AutoBattleUsageData.ToRequestString()},
            {"destroyed_grid_items", destroyedItems},
            {"matches_counter_v2", matches},
            {"player_team_hp_left", teamHealth},
            {"player_team_used_skills_v2", TakeUsedSkills()},
            {"player_team_heroes_alive", HeroesAlive()},
            {"battle_duration_with_pause", _battle.TimerData.GetDurationWithPauseSeconds()},
            {"battle_duration_without_pause", _battle.TimerData.GetDurationWithoutPauseSeconds()},
            {"moves_no", moves},
            {"bombs_used_no", _config.GridController().BombsUsedCount()},
            {"revives", revives},
            {"h_moves_no", Hash(moves)},
            {"h_revives", Hash(revives)},
            {"h_player_team_hp_left", Hash(teamHealth)},
            {"h_matches_counter_v2", Hash(matches)},
            {"h_destroyed_grid_items", Hash(destroyedItems)}};
  }

 private:
  std::string Hash(const std::string& text) const {
    return Tables::HashParam(_arguments.Seed, text);
  }

  int32_t LastWaveHealthLeft() const {
    const auto& wave = _config.EnemiesWaves().CurrentWave();
    return wave.IsCleared() ? 0 : Base::TowardZero<int32_t>(HealthLeft(wave.Heroes()) * 100);
  }

  std::string TakeUsedItems() {
    std::string text;
    for (auto& [info, item] : _battle.ConsumablesData) {
      Append(text, item.ReferenceId(), item.UsedCount());
      item.ResetCounter();
    }
    return text;
  }

  std::string Deaths() const {
    std::string text;
    for (const DeadEnemyData& enemy : _battle.DeadEnemiesData)
      text.append(text.empty() ? "" : ";").append(enemy.ToRequestString());
    return text;
  }

  // Counts destroyed items by tile id. Items without a tile in the game's tables are left out.
  std::string TakeDestroyedItems() {
    const auto types = _arguments.GridTilesCache.GetAllItemsTypes(_arguments.FactoryGridItems);
    std::string text;
    for (const auto& destroyed : _controller.DestroyItemsTracker().DestroyedItemsList()) {
      const auto tile = std::ranges::find_if(types, [&](const auto& type) {
        return type.Type == destroyed.Type && type.ConstructorData == destroyed.ConstructorData;
      });
      if (tile != types.end()) Append(text, tile->TileId, destroyed.Count);
    }
    _controller.DestroyItemsTracker().Reset();
    return text;
  }

  std::string TakeMatches() {
    std::string text;
    for (const auto& match : _battle.MatchesCounter.GetMatchDataAsList()) {
      Append(text, match.BlocksCount, match.MatchesCount,
             static_cast<int32_t>(ColorConverter::ConvertToHeroColor(match.Color)), match.Damages);
    }
    _battle.MatchesCounter.Clear();
    return text;
  }

  std::string TakeUsedSkills() {
    std::string text;
    for (const Setup::SkillUsedData& skill : std::exchange(_battle.SkillUsedData, {})) {
      Append(text, skill.PosX, skill.HeroId, skill.SkillUsedCount, skill.SkillDirectDamages,
             skill.SkillStatusesDamages);
    }
    return text;
  }

  std::string HeroesAlive() const {
    std::string text;
    for (Battle::IBattleHero* const hero : _config.BattlePlayerHeroes().Heroes()) {
      const auto* const data = _battle.BattleHeroesData.Find(hero);
      if (data && !hero->IsDied()) Append(text, hero->PositionForSkills().X, data->HeroId);
    }
    return text;
  }

  VanticBattleGameConfig& _battle;
  const Arguments& _arguments;
  Battle::GameControllerBase& _controller;
  const Battle::IGameConfig& _config;
};

}  // namespace

CampaignBattleEndRequest::CampaignBattleEndRequest(const Net::ILogin& login,
                                                   VanticBattleGameConfig& battle,
                                                   const Arguments& arguments)
    : ApiGetRequest(login, "api/campaign/battleend/", Report(battle, arguments).Write(),
                    Net::Blocking::Yes) {
  Add({{"type", battle.LevelType}, {"level_no", battle.LevelNo}, {"ver", VERSION}});
  Add(arguments.Additional);
}

}  // namespace Brannick::Setup
