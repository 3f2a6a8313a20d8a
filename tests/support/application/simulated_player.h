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

// Somebody who uses all that the game has, three times a day, on the real server and by the real
// rules, but without screens. He never pays.
class SimulatedPlayer {
 public:
  // A Wednesday at eight, for games that he plays.
  static constexpr int64_t kMorning = 1'797'408'000;

  static constexpr double kSecondsOfTap = 1.6;  // on the screen

  struct Flow {
    uint64_t Earned = 0;
    uint64_t Spent = 0;
  };
  struct Battles {
    int Lost = 0;
    int Won = 0;
  };
  struct Day {
    std::map<uint16_t, Flow> Items;  // by template
    std::map<Brannick::Tables::LevelType, Battles> Fights;
    int Seconds = 0;     // that a person plays
    int Milestones = 0;  // of events
    int32_t ArenaPlace = 0;
  };

  using Battle = std::shared_ptr<Brannick::Setup::VanticBattleGameConfig>;
  using Sides = Brannick::Tables::Schema::BattleSetupT;

  explicit SimulatedPlayer(RunningGame& game);

  // In the morning, at noon and in the evening; the first visit is a long one.
  void PlayDay();

  // How often he would win there now, of so many tries that cost nothing.
  int TryOut(Brannick::Tables::LevelType type, uint16_t number, int tries);

  // Both sides as they would meet there now, with his best team.
  Sides LookAt(Brannick::Tables::LevelType type, uint16_t number,
               const Brannick::Setup::BattleParameters& parameters = {});
  // The same fight again and again, each time under another seed. It counts nowhere.
  Battle Stage(Sides sides, Brannick::Tables::LevelType type, uint16_t number, int32_t seed,
               double enemyStrength = 1);
  // Asked before each of his fights: how much stronger the enemies are there than the server says.
  std::function<double(Brannick::Tables::LevelType, uint16_t)> EnemyStrength;

  const Day& Today() const { return _today; }
  uint16_t LevelNo(Brannick::Tables::LevelType type) const;
  uint32_t Amount(uint16_t item) const;
  uint16_t TeamLevel() const;
  int TeamPower() const;
  size_t HeroesCount() const;
  uint8_t HighestStars() const;

  // The second of his play in which he first did something, such as "summon".
  const std::map<std::string, int>& FirstTimes() const { return _firstTimes; }
  // Where he had each item from, by template.
  using Sources = std::map<uint16_t, std::map<std::string, uint64_t>>;
  const Sources& From() const { return _sources; }
  // What the server didn't allow him, though the client had let him try.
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
  void Did(const std::string& what) { _firstTimes.try_emplace(what, _playedSeconds); }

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
  // Null when the server refuses it.
  Battle Begin(Brannick::Setup::IBattleNetworkRequestProvider& request, LevelType type,
               uint16_t number, bool isPreview);
  // The one that the server sent last.
  Sides CurrentSides() const;
  bool Revive(Brannick::Setup::VanticBattleGameConfig& battle);
  void ChooseTeam(const Brannick::Setup::VanticBattleGameConfig& battle);
  void Within(int seconds, const std::function<void()>& play);
  std::vector<uint64_t> BestTeam(const std::function<bool(const Hero&)>& isAllowed) const;
  bool HasTime() const { return _secondsLeft > 0; }

  std::vector<Hero> Strongest() const;

  RunningGame& _game;
  Brannick::ServiceLocator& _services;
  Brannick::Data::DataRoot& _data;
  std::map<uint16_t, uint32_t> _items;
  Sources _sources;
  std::map<std::string, int> _firstTimes;
  std::map<std::string, int> _refusals;
  std::set<std::pair<LevelType, uint16_t>> _lostAt;
  std::vector<uint64_t> _packed;  // for battles
  Day _today;
  int _playedSeconds = 0;
  int _secondsLeft = 0;
  int _day = 0;
  bool _isEvening = false;
};
