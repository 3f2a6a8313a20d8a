/*
 * Keeps the player's teams in step with the team positions in his hero records and lets callers
 * edit them slot by slot. When the hero inventory reports an update, CollectPlaces turns the
 * records into slots and RefreshTeams writes them into the teams, but a team held by KeepTeam only
 * loses heroes that are gone. Every slot change goes through Replace, which raises the events.
 * Indexes count from 0 and team numbers from 1, so conversions add or subtract 1.
 */
#include "model/heroes/heroes_teams.h"

#include <algorithm>
#include <numeric>

#include "app/contract/service_locator.h"
#include "data/root/follow_tables.h"
#include "data/tables/player/player.h"
#include "model/actions/player_actions.h"
#include "model/heroes/heroes_inventory.h"
#include "model/levels/level_types.h"
#include "model/player/current_player.h"
#include "net/requests/hero_requests.h"
#include "services/log/glog.h"

namespace Brannick::Model {
namespace {

const Data::RegisteredObject<HeroesTeams> registered;

// Removes heroes that the player has lost, for example by ascending another one.
void RemoveLostHeroes(PlayerHeroesTeam& team, HeroesInventory& inventory) {
  for (PlayerHeroesTeamHeroSlot& slot : team.Slots()) {
    // A hero without an instance id is looked up as 0, so he goes too unless the inventory
    // contains that id.
    if (slot.HasHero() && !inventory.Contains(slot.Hero()->InstanceId().value_or(0))) {
      slot.RemoveHero();
    }
  }
}

}  // namespace

bool PlayerHeroesTeamHeroSlot::SetHero(HeroPointer hero) {
  if (hero == _hero) return false;
  Replace(std::move(hero));
  return true;
}

// The slot is changed before the events are raised, because the in-use state is worked out from
// the slots at that moment. RemoveHero comes here directly, so clearing an empty slot still raises
// the slot's event.
void PlayerHeroesTeamHeroSlot::Replace(HeroPointer hero) {
  const HeroPointer old = std::exchange(_hero, hero);
  _teams.NotifyHeroIsInUseStateChanged(old);
  _teams.NotifyHeroIsInUseStateChanged(hero);
  HeroInstanceChangedEvent.Invoke({});
}

PlayerHeroesTeam::PlayerHeroesTeam(HeroesTeams& teams, int32_t index)
    : _teams(teams), _index(index) {
  // A deque builds the slots in place and doesn't move them when it grows, so references to them
  // stay valid.
  for (int32_t i = 0; i < Size; ++i)
    _slots.emplace_back(teams);
}

bool PlayerHeroesTeam::IsDefenceTeam() const {
  return _index == _teams.CurrentDefenceTeamIndex();
}

// A hero can be in a team only once. An index outside the team, including a negative one, makes
// at() throw.
bool PlayerHeroesTeam::CanInsertHero(const Hero& hero, int32_t slotIndex) const {
  return !_slots.at(static_cast<size_t>(slotIndex)).HasHero() && !HasHero(hero);
}

// Replaces whoever is in the slot and doesn't look for the same hero elsewhere in the team.
// CanInsertHero is the check for both.
void PlayerHeroesTeam::InsertHero(Hero hero, int32_t slotIndex) {
  _slots.at(static_cast<size_t>(slotIndex)).SetHero(std::move(hero));
}

void PlayerHeroesTeam::RemoveHero(const Hero& hero) {
  const Hero removed = hero;  // a copy, since `hero` may refer to the pointer in a slot
  for (PlayerHeroesTeamHeroSlot& slot : _slots) {
    if (slot.Hero() == removed) slot.RemoveHero();
  }
}

int32_t PlayerHeroesTeam::GetFirstEmptySlot() const {
  const auto empty = std::ranges::find_if_not(_slots, &PlayerHeroesTeamHeroSlot::HasHero);
  return empty == _slots.end() ? -1 : static_cast<int32_t>(empty - _slots.begin());
}

int32_t PlayerHeroesTeam::GetHeroesCountInTeam() const {
  return static_cast<int32_t>(std::ranges::count_if(_slots, &PlayerHeroesTeamHeroSlot::HasHero));
}

// The order is that of the slots: heroes 7 and 9 in the first and third slot give 7, 0, 9, 0, 0.
std::vector<uint64_t> PlayerHeroesTeam::HeroIds() const {
  std::vector<uint64_t> ids;
  for (const PlayerHeroesTeamHeroSlot& slot : _slots)
    ids.push_back(slot.HasHero() ? slot.Hero()->InstanceId().value_or(0) : 0);
  return ids;
}

bool PlayerHeroesTeam::HasHero(const IHeroInstance* hero) const {
  return hero &&
         std::ranges::any_of(_slots, [=](const auto& slot) { return slot.Hero().get() == hero; });
}

int64_t PlayerHeroesTeam::GetTeamPower() const {
  return std::accumulate(_slots.begin(), _slots.end(), int64_t{0},
                         [](int64_t sum, const PlayerHeroesTeamHeroSlot& slot) {
                           return sum + (slot.HasHero() ? slot.Hero()->Power() : 0);
                         });
}

bool PlayerHeroesTeam::SetNewData(Places heroes) {
  bool hasChanged = false;
  for (size_t i = 0; i < heroes.size(); ++i)
    hasChanged |= _slots[i].SetHero(std::move(heroes[i]));
  return hasChanged;
}

void PlayerHeroesTeam::UpdateAllDisplayedCards() {
  for (PlayerHeroesTeamHeroSlot& slot : _slots)
    slot.HeroInstanceChangedEvent.Invoke({});
}

HeroesTeams::HeroesTeams(Data::DataRoot& dataRoot) : _dataRoot(dataRoot) {
  // The teams must exist before the handlers below are registered, since RefreshTeams accesses
  // them by index.
  for (int32_t i = 0; i < kTeamsCount; ++i)
    _teams.emplace_back(*this, i);
  dataRoot.HeroesInventory().DataUpdatedEvent.SubscribeOnceAsWeak(
      {this, &HeroesTeams::OnHeroesUpdated});
  Data::FollowTables<Tables::Player>(dataRoot, *this, &HeroesTeams::RefreshDefenceTeam);
}

PlayerHeroesTeam& HeroesTeams::GetTeam(int32_t teamNumber) {
  const bool exists = teamNumber >= 1 && teamNumber <= kTeamsCount;
  return _teams[exists ? static_cast<size_t>(teamNumber - 1) : 0];
}

int32_t HeroesTeams::GetTeamNumberForLevelType(Tables::LevelType levelType) const {
  const auto settings = _dataRoot.LevelTypesCache().Find(levelType);
  return settings ? settings->Data().HeroTeamNo() : -1;
}

int64_t HeroesTeams::GetTeamPowerForLevelType(Tables::LevelType levelType) {
  const int32_t teamNumber = GetTeamNumberForLevelType(levelType);
  // The number is -1 if the level type has no settings. After the warning, GetTeam falls back to
  // the first team, so its power is returned.
  if (teamNumber < 1 || teamNumber > kTeamsCount) {
    GLog::Warning("Tried to update power for team of which index is out of range");
  }
  return GetTeam(teamNumber).GetTeamPower();
}

bool HeroesTeams::IsPartOfAnyTeam(const Hero& hero) const {
  return std::ranges::any_of(_teams,
                             [&](const PlayerHeroesTeam& team) { return team.HasHero(hero); });
}

bool HeroesTeams::IsPartOfTeam(const Hero& hero, int32_t teamNumber) const {
  return teamNumber >= 1 && teamNumber <= kTeamsCount &&
         _teams[static_cast<size_t>(teamNumber - 1)].HasHero(hero);
}

std::optional<PlayerHeroesTeam::Places> HeroesTeams::GetSavedTeam(int32_t teamNumber) const {
  if (teamNumber < 1 || teamNumber > kTeamsCount) return std::nullopt;
  // Reads the hero records and not `_teams`, so edits that exist only on the client don't show up
  // here.
  return CollectPlaces()[static_cast<size_t>(teamNumber - 1)];
}

bool HeroesTeams::HasTeamChanged(std::span<const uint64_t> heroInstanceIds,
                                 int32_t teamNumber) const {
  // The lengths are compared too, so a list without exactly five entries counts as changed, as
  // does a team number that doesn't exist.
  const auto saved = GetSavedTeam(teamNumber);
  return !saved || !std::ranges::equal(heroInstanceIds, *saved, {}, {}, [](const Hero& hero) {
    return hero ? hero->InstanceId().value_or(0) : 0;
  });
}

void HeroesTeams::SetTeamAsDefenceTeam(int32_t teamIndex) {
  // RefreshTeams gets here after each inventory update, so without this check the event would be
  // raised even if the defence team stayed the same.
  if (teamIndex == _currentDefenceTeamIndex) return;
  _currentDefenceTeamIndex = teamIndex;
  DefenceTeamChangedEvent.Invoke({.TeamIndex = teamIndex});
}

void HeroesTeams::SetTeamAsDefenceTeamAndUpdateOnServer(ServiceLocator& services,
                                                        int32_t teamIndex) {
  // The client switches at once and doesn't wait for the reply. The request takes the team number,
  // so index 2 is sent as 3.
  SetTeamAsDefenceTeam(teamIndex);
  Send<Net::SetDefenceTeam>(services, this, teamIndex + 1);
}

void HeroesTeams::UpdateAllDisplayedHeroCards() {
  for (PlayerHeroesTeam& team : _teams)
    team.UpdateAllDisplayedCards();
}

void HeroesTeams::NotifyHeroesInUse() {
  for (PlayerHeroesTeam& team : _teams) {
    for (const PlayerHeroesTeamHeroSlot& slot : team.Slots())
      NotifyHeroIsInUseStateChanged(slot.Hero());
  }
}

void HeroesTeams::RefreshTeams() {
  AllPlaces places = CollectPlaces();
  for (size_t i = 0; i < places.size(); ++i) {
    // `_keptTeams` is keyed by team number, hence the + 1.
    if (_keptTeams.contains(static_cast<int32_t>(i) + 1)) {
      RemoveLostHeroes(_teams[i], _dataRoot.HeroesInventory());
    } else {
      _teams[i].SetNewData(std::move(places[i]));
    }
  }
  RefreshDefenceTeam();
}

void HeroesTeams::ReleaseTeam(int32_t teamNumber) {
  const auto kept = _keptTeams.find(teamNumber);
  // After two calls of KeepTeam, the first release lowers the count to 1 and returns. The second
  // one reaches 0, and the team then takes over the records again. A release without a matching
  // KeepTeam does nothing.
  if (kept == _keptTeams.end() || --kept->second > 0) return;
  _keptTeams.erase(kept);
  RefreshTeams();
}

void HeroesTeams::RefreshDefenceTeam() {
  // A team number of 0 becomes index -1, which stands for no defence team.
  SetTeamAsDefenceTeam(_dataRoot.CurrentPlayer().Get().DefenceTeamNo() - 1);
}

// If two heroes have the same position, the later one gets it.
HeroesTeams::AllPlaces HeroesTeams::CollectPlaces() const {
  // All places start as null, so a slot that no hero claims ends up empty.
  AllPlaces places;
  for (const auto& [id, hero] : _dataRoot.HeroesInventory().Data()) {
    const auto positions = hero->Data().TeamPositions();
    // A record may list more or fewer teams than there are here. The surplus on either side is
    // ignored.
    const size_t count = std::min(positions.size(), places.size());
    for (size_t team = 0; team < count; ++team) {
      const uint8_t position = positions[team];
      // Position 3 means the slot with index 2. With 0 or a value above 5, the hero isn't placed
      // in this team.
      if (position >= 1 && position <= PlayerHeroesTeam::Size) places[team][position - 1] = hero;
    }
  }
  return places;
}

// Looks at all teams, so a hero who leaves one team but is still in another is reported as in use.
void HeroesTeams::NotifyHeroIsInUseStateChanged(const Hero& hero) {
  if (!hero) return;
  HeroIsInUseStateChangedEvent.Invoke({{}, hero, IsPartOfAnyTeam(hero)});
}

}  // namespace Brannick::Model
