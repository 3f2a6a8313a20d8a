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
  bool IsInUse = false;  // whether the hero is in any team
};

struct DefenceTeamChangedEventArgs : Ostrel::Core::EventArgs {
  int32_t TeamIndex = 0;
};

struct TeamHeroSlotHeroInstanceChangedEventArgs : Ostrel::Core::EventArgs {};

// One slot of a team.
class PlayerHeroesTeamHeroSlot final {
 public:
  using HeroPointer = std::shared_ptr<IHeroInstance>;

  explicit PlayerHeroesTeamHeroSlot(HeroesTeams& teams) : _teams(teams) {}

  const HeroPointer& Hero() const { return _hero; }
  bool HasHero() const { return _hero != nullptr; }
  // Null empties the slot. Returns false if nothing changes.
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
  // The team's number on the server.
  int32_t GetTeamServerIndex() const { return _index + 1; }

  bool CanInsertHero(const Hero& hero, int32_t slotIndex) const;
  void InsertHero(Hero hero, int32_t slotIndex);
  void RemoveHero(const Hero& hero);
  // -1 if the team is full.
  int32_t GetFirstEmptySlot() const;
  int32_t GetHeroesCountInTeam() const;
  // The ids for requests: one for each slot, and 0 for an empty one.
  std::vector<uint64_t> HeroIds() const;
  bool HasHero(const IHeroInstance* hero) const;
  bool HasHero(const Hero& hero) const { return HasHero(hero.get()); }
  int64_t GetTeamPower() const;
  // Returns whether any slot has changed.
  bool SetNewData(Places heroes);
  void UpdateAllDisplayedCards();

 private:
  HeroesTeams& _teams;
  const int32_t _index;
  std::deque<PlayerHeroesTeamHeroSlot> _slots;
};

// The player's teams, according to the records of his heroes. Screens may edit a team. The next
// server response that changes a hero undoes the edits, unless the screen has called KeepTeam.
class HeroesTeams final : public Base::Living {
 public:
  static constexpr int32_t kTeamsCount = 10;
  using Hero = PlayerHeroesTeam::Hero;

  explicit HeroesTeams(Data::DataRoot& dataRoot);

  Ostrel::Core::BevitorWeakEvent<HeroIsInUseStateChangedEventArgs> HeroIsInUseStateChangedEvent;
  Ostrel::Core::BevitorWeakEvent<DefenceTeamChangedEventArgs> DefenceTeamChangedEvent;

  std::deque<PlayerHeroesTeam>& Teams() { return _teams; }
  static constexpr int32_t SingleTeamSize() { return PlayerHeroesTeam::Size; }
  // This index and the next one are -1 if there is no such team.
  int32_t CurrentDefenceTeamIndex() const { return _currentDefenceTeamIndex; }
  int32_t CurrentTeamIndex() const { return _currentTeamIndex; }
  void SetCurrentTeamIndex(int32_t index) { _currentTeamIndex = index; }

  // Team numbers are counted from 1. Returns the first team if the number doesn't exist.
  PlayerHeroesTeam& GetTeam(int32_t teamNumber);
  // The number of the team for battles of this type, or -1.
  int32_t GetTeamNumberForLevelType(Tables::LevelType levelType) const;
  int64_t GetTeamPowerForLevelType(Tables::LevelType levelType);
  bool IsPartOfAnyTeam(const Hero& hero) const;
  bool IsPartOfTeam(const Hero& hero, int32_t teamNumber) const;

  // The team as the server has it. Returns nullopt if there is no such team.
  std::optional<PlayerHeroesTeam::Places> GetSavedTeam(int32_t teamNumber) const;
  // Whether these heroes differ from the team on the server. 0 stands for an empty slot.
  bool HasTeamChanged(std::span<const uint64_t> heroInstanceIds, int32_t teamNumber) const;

  void SetTeamAsDefenceTeam(int32_t teamIndex);
  void SetTeamAsDefenceTeamAndUpdateOnServer(ServiceLocator& services, int32_t teamIndex);
  void UpdateAllDisplayedHeroCards();
  // Updates the cards of all heroes in teams. Cards mark the members of the current team, but
  // SetCurrentTeamIndex doesn't update them.
  void NotifyHeroesInUse();

  // Protects a team from being overwritten by the server's responses, from the player's first
  // change until the server has replied to it. Each call needs a call of ReleaseTeam.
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
  std::map<int32_t, int32_t> _keptTeams;  // number of calls of KeepTeam, by team number
};

}  // namespace Brannick::Model
