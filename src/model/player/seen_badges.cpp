/*
 * Remembers on the device which badges the player has seen, and clears some of them when a day or
 * week is over. The working copy is _data: the setters change it, and UpdateData stores it and
 * tells the listeners. Refresh reloads the copy, applies resets that are due, and then sets up the
 * timers for the next ones. Those timers call ResetExpiredBadges again.
 */
#include "model/player/seen_badges.h"

#include <algorithm>
#include <iterator>

#include "app/contract/service_locator.h"
#include "data/root/local_data_manager.h"
#include "data/root/projected_server_time.h"
#include "framework/core/threading/coroutine_runner.h"
#include "framework/core/utils/collections_extensions.h"
#include "model/events/events.h"
#include "model/offers/offers.h"
#include "model/player/current_player.h"

namespace Brannick::Model {
namespace {

using Ostrel::Core::Utils::CollectionsExtensions::AddUnique;

template <class Test>
SeenBadges::Ids Select(const SeenBadges::Ids& ids, const Test& test) {
  SeenBadges::Ids selected;
  std::ranges::copy_if(ids, std::back_inserter(selected), test);
  return selected;
}

void AddAll(SeenBadges::HeroIds& heroes, const SeenBadges::HeroIds& added) {
  for (const uint16_t id : added)
    AddUnique(heroes, id);
}

// A timestamp of 0 means that none is known, and must not replace a stored one. An unchanged value
// isn't written again.
void SetIfNew(Data::LocalDataManager::Setting<int64_t>& setting, int64_t timestamp) {
  if (timestamp > 0 && setting.Get() != timestamp) setting.Set(timestamp);
}

}  // namespace

SeenBadges::SeenBadges(ServiceLocator& services)
    : _services(services), _data(services.LocalData()->SeenBadges().Get()) {
  services.DataRoot()->DataUpdatedEvent.SubscribeOnceAsWeak({this, &SeenBadges::OnDataUpdated});
  Refresh();
}

// Filters a copy, so offers that are gone stay in _data until a setter saves the filtered list.
SeenBadges::Ids SeenBadges::SeenHomeOffers() const {
  return Select(_data.SeenHomeOffers, [this](uint64_t id) {
    return _services.DataRoot()->PlayerOffersCache().Find(id) != nullptr;
  });
}

// An event passes only if it is in the cache and active at the projected server time.
SeenBadges::Ids SeenBadges::WithActiveEvents(const Ids& events) const {
  return Select(events, [this](uint64_t id) {
    const auto event = _services.DataRoot()->EventsCache().GetEvent(id);
    return event && event->IsActive(_services.ProjectedServerTime());
  });
}

void SeenBadges::SetBadgeAsSeen(bool SeenBadgesData::*flag, bool value) {
  // The exchange sets the flag and returns its old value, so setting the same value again neither
  // saves nor raises the event.
  if (std::exchange(_data.*flag, value) != value) UpdateData();
}

void SeenBadges::SetPortalExpeditionAsSeen(uint64_t id) {
  if (AddUnique(_data.SeenPortalExpeditions, id)) UpdateData();
}

// Saves and raises the event even if all the heroes were already listed, unlike SetHeroAsSeen,
// which does so only after a removal.
void SeenBadges::AddNewUnseenHeroes(const HeroIds& heroes) {
  AddAll(_data.UnseenNewHeroesInCollection, heroes);
  UpdateData();
}

void SeenBadges::SetHeroAsSeen(uint16_t id) {
  if (std::erase(_data.UnseenNewHeroesInCollection, id) > 0) UpdateData();
}

void SeenBadges::AddNewHeroesAvatars(const HeroIds& heroes) {
  AddAll(_data.UnseenNewHeroesAvatars, heroes);
  UpdateData();
}

void SeenBadges::SetHeroAvatarAsSeen(uint16_t id) {
  if (std::erase(_data.UnseenNewHeroesAvatars, id) > 0) UpdateData();
}

void SeenBadges::SetAllHeroAvatarsAsSeen() {
  _data.UnseenNewHeroesAvatars.clear();
  UpdateData();
}

void SeenBadges::SetHomeOfferAsSeen(uint64_t offerId) {
  AddTo(&SeenBadgesData::SeenHomeOffers, SeenHomeOffers(), offerId);
}

void SeenBadges::SetHomeOffersChainAsSeen(uint32_t chainId) {
  // Drops the offers that are gone first, then adds the whole chain, so that one save covers both
  // steps.
  _data.SeenHomeOffers = SeenHomeOffers();
  for (const auto& offer :
       _services.DataRoot()->PlayerOffersCache().GetOffersChain(chainId, nullptr))
    AddUnique(_data.SeenHomeOffers, offer->Data().Id());
  UpdateData();
}

void SeenBadges::SetBattleEventRuleAsSeen(uint64_t eventId) {
  AddTo(&SeenBadgesData::SeenEventRules, SeenEventRules(), eventId);
}

void SeenBadges::SetEventWelcomePopupAsSeen(uint64_t eventId) {
  AddTo(&SeenBadgesData::SeenEventWelcomePopups, SeenEventWelcomePopups(), eventId);
}

void SeenBadges::SetEventAsSeen(uint64_t eventId) {
  if (eventId != 0) AddTo(&SeenBadgesData::SeenEvents, SeenEvents(), eventId);
}

// Adds an offer or event to a list, and removes those that no longer exist. Removing them earlier
// would empty the list, since no offers or events are known before the server's first answer.
void SeenBadges::AddTo(Ids SeenBadgesData::*list, Ids stillThere, uint64_t id) {
  // With 1, 2 and 3 stored and 2 gone, adding 4 stores 1, 3 and 4. Adding 3 changes nothing, and 2
  // stays stored for now.
  if (!AddUnique(stillThere, id)) return;
  _data.*list = std::move(stillThere);
  UpdateData();
}

void SeenBadges::ResetExpiredBadges() {
  Data::LocalDataManager& stored = *_services.LocalData();
  _data = stored.SeenBadges().Get();  // empty if the device has changed to another player
  const int64_t now = _services.ProjectedServerTime()->GetTimeSeconds();
  // True once for each reset time that has passed. With a reset at 1000, a check at 990 is false
  // and leaves the last value alone, the first check at 1010 is true, and later ones are false
  // until the reset time changes. Since the last value starts out empty, a time that passed while
  // the app was closed counts as well.
  const auto isNewlyOver = [now](int64_t reset, std::optional<int64_t>& last) {
    return now >= reset && std::exchange(last, reset) != reset;
  };
  if (isNewlyOver(stored.DailyReloadTimestamp().Get(), _lastDailyReset)) ClearSeenBadgesDaily();
  if (isNewlyOver(stored.WeeklyReloadTimestamp().Get(), _lastWeeklyReset)) ClearSeenBadgesWeekly();
}

void SeenBadges::Refresh() {
  // Must come before the new timestamps are stored. They lie in the future, and would hide that
  // the old ones have passed.
  ResetExpiredBadges();
  Data::LocalDataManager& stored = *_services.LocalData();
  const Tables::Player& player = _services.DataRoot()->CurrentPlayer().Get();
  SetIfNew(stored.WeeklyReloadTimestamp(), player.NextWeeklyJobsTs());
  SetIfNew(stored.DailyReloadTimestamp(), player.NextDailyJobsTs());
  RefreshDelays(player.NextDailyJobsTs(), player.NextWeeklyJobsTs());
}

void SeenBadges::RefreshDelays(int64_t nextDay, int64_t nextWeek) {
  auto* const runner = _services.CoroutineRunner();
  if (!runner) return;
  // Both old timers are stopped before new ones start, so repeated refreshes don't pile them up. A
  // time of 0 starts none.
  runner->Stop(_nextDay);
  runner->Stop(_nextWeek);
  if (nextDay > 0) _nextDay = Schedule(nextDay);
  if (nextWeek > 0) _nextWeek = Schedule(nextWeek);
}

Platform::RoutineHandle SeenBadges::Schedule(int64_t timestamp) {
  const Base::Callback<void()> action(this, [this] { ResetExpiredBadges(); });
  // The runner needs no check here, because RefreshDelays has already returned if there is none.
  return _services.CoroutineRunner()->ScheduleWithTimestamp(action, timestamp,
                                                            _services.ProjectedServerTime());
}

// The weekly quests, home offers, event rules and unseen heroes are not touched by the daily
// reset.
void SeenBadges::ClearSeenBadgesDaily() {
  _data.SeenMarketPlaceBadge = false;
  _data.SeenDailyQuests = false;
  _data.SeenMissions = false;
  _data.SeenPortalExpeditions.clear();
  _data.SeenEvents.clear();
  _data.SeenEventWelcomePopups.clear();
  UpdateData();
}

void SeenBadges::ClearSeenBadgesWeekly() {
  // Goes through the setter, so nothing is saved if the flag is already false.
  SetBadgeAsSeen(&SeenBadgesData::SeenWeeklyQuests, false);
}

void SeenBadges::UpdateData() {
  // Stored before the event is raised, so a listener that reads the local data finds the new
  // state.
  _services.LocalData()->SeenBadges().Set(_data);
  DataUpdatedEvent.Invoke({});
}

}  // namespace Brannick::Model
