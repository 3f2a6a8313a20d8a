#pragma once

#include <array>
#include <cstdint>
#include <deque>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "base/liveness.h"
#include "data/root/data_root.h"
#include "data/tables/static/levels.h"
#include "framework/core/events/weak_event.h"
#include "model/heroes/hero_interface.h"

namespace Brannick::Model {

class HeroesTeams;

struct HeroIsInUseStateChangedEventArgs : Ostrel::Core::EventArgs {
  std::shared_ptr<IHeroInstance> Hero;
  bool IsInUse = false;  // in any team
};

struct DefenceTeamChangedEventArgs : Ostrel::Core::EventArgs {
  int32_t TeamIndex = 0;
};

struct TeamHeroSlotHeroInstanceChangedEventArgs : Ostrel::Core::EventArgs {};

// One place of a team.
class PlayerHeroesTeamHeroSlot final {
 public:
  using HeroPointer = std::shared_ptr<IHeroInstance>;

  explicit PlayerHeroesTeamHeroSlot(HeroesTeams& teams) : _teams(teams) {}

  const HeroPointer& Hero() const { return _hero; }
  bool HasHero() const { return _hero != nullptr; }
  // Null empties it. False when nothing changes.
  bool SetHero(HeroPointer hero);
  void RemoveHero() { Replace(nullptr); }

  Ostrel::Core::BevitorWeakEvent<TeamHeroSlotHeroInstanceChangedEventArgs> HeroInstanceChangedEvent;

 private:
  void Replace(HeroPointer hero);

  HeroesTeams& _teams;
  HeroPointer _hero;
};

class PlayerHeroesTeam final {
 public:
  using Hero = std::shared_ptr<IHeroInstance>;
  static constexpr int32_t Size = 5;
  using Places = std::array<Hero, Size>;

  PlayerHeroesTeam(HeroesTeams& teams, int32_t index);

  std::deque<PlayerHeroesTeamHeroSlot>& Slots() { return _slots; }
  bool IsDefenceTeam() const;
  // As the server counts.
  int32_t GetTeamServerIndex() const { return _index + 1; }

  bool CanInsertHero(const Hero& hero, int32_t slotIndex) const;
  void InsertHero(Hero hero, int32_t slotIndex);
  void RemoveHero(const Hero& hero);
  // -1 when the team is full.
  int32_t GetFirstEmptySlot() const;
  int32_t GetHeroesCountInTeam() const;
  // As requests name them: one for each place, 0 for an empty one.
  std::vector<uint64_t> HeroIds() const;
  bool HasHero(const IHeroInstance* hero) const;
  bool HasHero(const Hero& hero) const { return HasHero(hero.get()); }
  int64_t GetTeamPower() const;
  // Tells whether any place has changed.
  bool SetNewData(Places heroes);
  void UpdateAllDisplayedCards();

 private:
  HeroesTeams& _teams;
  const int32_t _index;
  std::deque<PlayerHeroesTeamHeroSlot> _slots;
};

// The teams of the player as they stand in the records of his heroes. Screens may edit them: while
// they keep a team, answers leave it as it is; else the next one that changes a hero brings back
// what the server has.
class HeroesTeams final : public Base::Living {
 public:
  static constexpr int32_t kTeamsCount = 10;
  using Hero = PlayerHeroesTeam::Hero;

  explicit HeroesTeams(Data::DataRoot& dataRoot);

  Ostrel::Core::BevitorWeakEvent<HeroIsInUseStateChangedEventArgs> HeroIsInUseStateChangedEvent;
  Ostrel::Core::BevitorWeakEvent<DefenceTeamChangedEventArgs> DefenceTeamChangedEvent;

  std::deque<PlayerHeroesTeam>& Teams() { return _teams; }
  static constexpr int32_t SingleTeamSize() { return PlayerHeroesTeam::Size; }
  // Indices are -1 as long as there is no such team.
  int32_t CurrentDefenceTeamIndex() const { return _currentDefenceTeamIndex; }
  int32_t CurrentTeamIndex() const { return _currentTeamIndex; }
  void SetCurrentTeamIndex(int32_t index) { _currentTeamIndex = index; }

  // Numbers count from 1. The first team for one that doesn't exist.
  PlayerHeroesTeam& GetTeam(int32_t teamNumber);
  // Which team fights the battles of that type; -1 for none.
  int32_t GetTeamNumberForLevelType(Tables::LevelType levelType) const;
  int64_t GetTeamPowerForLevelType(Tables::LevelType levelType);
  bool IsPartOfAnyTeam(const Hero& hero) const;
  bool IsPartOfTeam(const Hero& hero, int32_t teamNumber) const;

  // As the server has it; nothing when there is no such team.
  std::optional<PlayerHeroesTeam::Places> GetSavedTeam(int32_t teamNumber) const;
  // Whether these heroes, 0 for an empty place, are another team than the server has.
  bool HasTeamChanged(std::span<const uint64_t> heroInstanceIds, int32_t teamNumber) const;

  void SetTeamAsDefenceTeam(int32_t teamIndex);
  void SetTeamAsDefenceTeamAndUpdateOnServer(ServiceLocator& services, int32_t teamIndex);
  void UpdateAllDisplayedHeroCards();
  // For cards that were set up while another team was the current one.
  void TellWhoIsInUse();

  // From the first change until the server has answered. Each needs its release.
  void KeepTeam(int32_t teamNumber) { ++_keptTeams[teamNumber]; }
  void ReleaseTeam(int32_t teamNumber);

 private:
  friend PlayerHeroesTeamHeroSlot;
  using AllPlaces = std::array<PlayerHeroesTeam::Places, kTeamsCount>;

  void OnHeroesUpdated(const Ostrel::Core::EventArgs&) { RefreshTeams(); }
  void RefreshTeams();
  void RefreshDefenceTeam();
  AllPlaces CollectPlaces() const;
  void NotifyHeroIsInUseStateChanged(const Hero& hero);

  Data::DataRoot& _dataRoot;
  std::deque<PlayerHeroesTeam> _teams;
  int32_t _currentDefenceTeamIndex = -1;
  int32_t _currentTeamIndex = -1;
  std::map<int32_t, int32_t> _keptTeams;  // how often, by number
};

}  // namespace Brannick::Model
