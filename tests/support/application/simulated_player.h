#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "battle/setup/start/battle_data_factory.h"
#include "data/tables/player/battle_setup_generated.h"
#include "tests/support/application/running_game.h"

namespace Brannick::Data {
class DataRoot;
}
namespace Brannick::Model {
class HeroInstance;
class IHeroInstance;
class PlayerEvent;
}  // namespace Brannick::Model

// Plays the game three times a day and uses all its features, with the real server and the real
// rules, but without screens. This player never pays.
class SimulatedPlayer {
 public:
  // A start date for games of this player: a Wednesday, 8:00.
  static constexpr int64_t kMorning = 1'797'408'000;

  static constexpr double kSecondsOfTap = 1.6;  // how long a tap takes in a battle on the screen

  struct Flow {
    uint64_t Earned = 0;
    uint64_t Spent = 0;
  };
  struct Battles {
    int Lost = 0;
    int Won = 0;
  };
  struct Day {
    std::map<uint16_t, Flow> Items;  // by item template
    std::map<Brannick::Tables::LevelType, Battles> Fights;
    int Seconds = 0;     // how long a person would have played
    int Milestones = 0;  // claimed in events
    int Purchases = 0;
    int32_t ArenaPlace = 0;
  };

  using Battle = std::shared_ptr<Brannick::Setup::VanticBattleGameConfig>;
  using Sides = Brannick::Tables::Schema::BattleSetupT;

  explicit SimulatedPlayer(RunningGame& game);

  // Plays in the morning, at noon and in the evening. The very first visit is a long one.
  void PlayDay();

  // Returns how many of `tries` battles the player would win in that level now. They cost nothing.
  int TryOut(Brannick::Tables::LevelType type, uint16_t number, int tries);

  // Returns both sides as they would meet in that level now, with the player's best team.
  Sides LookAt(Brannick::Tables::LevelType type, uint16_t number,
               const Brannick::Setup::BattleParameters& parameters = {});
  // Creates a battle between these sides. Its result has no effect on the player.
  Battle Stage(Sides sides, Brannick::Tables::LevelType type, uint16_t number, int32_t seed,
               double enemyStrength = 1);
  // Called before each fight of this player. Returns the factor by which the enemies are stronger
  // than the server says.
  std::function<double(Brannick::Tables::LevelType, uint16_t)> EnemyStrength;

  const Day& Today() const { return _today; }
  uint16_t LevelNo(Brannick::Tables::LevelType type) const;
  uint32_t Amount(uint16_t item) const;
  uint16_t TeamLevel() const;
  int TeamPower() const;
  size_t HeroesCount() const;
  // How many more heroes the player has room for.
  int64_t FreePlaces() const;
  uint8_t HighestStars() const;

  // When the player first did something, such as "summon", in seconds of playing time.
  const std::map<std::string, int>& FirstTimes() const { return _firstTimes; }
  // How much of each item the player got from each source, by item template.
  using Sources = std::map<uint16_t, std::map<std::string, uint64_t>>;
  const Sources& ItemSources() const { return _sources; }
  // How often the player has lost at each level before he first won it.
  using Level = std::pair<Brannick::Tables::LevelType, uint16_t>;
  const std::map<Level, int>& Defeats() const { return _defeats; }
  // How often the player has taken each reward of an event, a quest track or an arena league.
  const std::map<std::string, int>& Prizes() const { return _prizes; }
  // How often the server refused each request, though the client had allowed it.
  const std::map<std::string, int>& Refusals() const { return _refusals; }

 private:
  using Hero = std::shared_ptr<Brannick::Model::HeroInstance>;
  using Event = std::shared_ptr<Brannick::Model::PlayerEvent>;
  using LevelType = Brannick::Tables::LevelType;
  enum class Result { Won, Lost, None };

  template <class Request, class... Values>
  bool Ask(Values&&... values);
  bool Ask(const std::shared_ptr<const Brannick::Net::INetworkRequest>& request,
           const std::string& source = {});
  void CountItems(const std::string& source);
  void Spend(int seconds);
  void NoteFirstTime(const std::string& what) { _firstTimes.try_emplace(what, _playedSeconds); }

  void Visit(int seconds);
  void TakeGifts();
  void TakeMilestones();
  void TakeEventMilestones();
  void OpenBag();
  void GoShopping();
  void Summon();
  void SendOnMissions();
  void PackItems();
  void StrengthenTeam();
  void Ascend();
  void RaiseTeamLevel();
  void TrainSkills();

  bool FightThrough(LevelType type, Battles most);
  void FightInEvents();
  void FightInArena();
  void FightInPortal();
  Result Fight(LevelType type, uint16_t number,
               const Brannick::Setup::BattleParameters& parameters = {});
  // Null if the server refuses the battle.
  Battle Begin(Brannick::Setup::IBattleNetworkRequestProvider& request, LevelType type,
               uint16_t number, bool isPreview);
  // Returns the sides that the server sent last.
  Sides CurrentSides() const;
  bool Revive(Brannick::Setup::VanticBattleGameConfig& battle);
  void ChooseTeam(const Brannick::Setup::VanticBattleGameConfig& battle, LevelType type);
  void Within(int seconds, const std::function<void()>& play);
  std::vector<uint64_t> BestTeam(LevelType type,
                                 const std::function<bool(const Hero&)>& isAllowed) const;
  bool HasTime() const { return _secondsLeft > 0; }

  std::vector<Hero> Strongest() const;

  RunningGame& _game;
  Brannick::ServiceLocator& _services;
  Brannick::Data::DataRoot& _data;
  std::map<uint16_t, uint32_t> _items;
  Sources _sources;
  std::map<std::string, int> _firstTimes;
  std::map<std::string, int> _refusals;
  std::map<Level, int> _defeats;
  std::map<std::string, int> _prizes;
  std::set<Level> _lostAt;        // the levels at which the player lost his last fight
  std::vector<uint64_t> _packed;  // the items that the player takes into battles
  Day _today;
  int _playedSeconds = 0;
  int _secondsLeft = 0;
  int _day = 0;
  bool _isEvening = false;
};
