#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "app/contract/forward.h"
#include "base/liveness.h"
#include "data/root/data_root.h"
#include "data/root/local_data_types.h"
#include "framework/core/events/weak_event.h"
#include "platform/frame/routine.h"

namespace Brannick::Model {

// Remembers what the player has already looked at, so that badges no longer point at it. Some of
// this is reset when the server's next day or week begins.
class SeenBadges final : public Base::Living {
 public:
  using SeenBadgesData = Data::SeenBadgesData;
  using Ids = std::vector<uint64_t>;
  using HeroIds = std::vector<uint16_t>;

  explicit SeenBadges(ServiceLocator& services);

  // Raised after every change.
  Ostrel::Core::BevitorWeakEvent<Ostrel::Core::EventArgs> DataUpdatedEvent;

  const SeenBadgesData& Data() const { return _data; }
  const Ids& SeenPortalExpeditions() const { return _data.SeenPortalExpeditions; }
  const HeroIds& NewHeroesInCollection() const { return _data.UnseenNewHeroesInCollection; }
  const HeroIds& NewHeroesAvatars() const { return _data.UnseenNewHeroesAvatars; }
  // These lists only contain offers that still exist and events that are still active.
  Ids SeenHomeOffers() const;
  Ids SeenEventRules() const { return WithActiveEvents(_data.SeenEventRules); }
  Ids SeenEventWelcomePopups() const { return WithActiveEvents(_data.SeenEventWelcomePopups); }
  Ids SeenEvents() const { return WithActiveEvents(_data.SeenEvents); }

  // For example, `SetBadgeAsSeen(&SeenBadgesData::SeenMissions, true)`.
  void SetBadgeAsSeen(bool SeenBadgesData::*flag, bool value);
  void SetPortalExpeditionAsSeen(uint64_t id);
  void AddNewUnseenHeroes(const HeroIds& heroes);
  void SetHeroAsSeen(uint16_t id);
  void AddNewHeroesAvatars(const HeroIds& heroes);
  void SetHeroAvatarAsSeen(uint16_t id);
  void SetAllHeroAvatarsAsSeen();
  void SetHomeOfferAsSeen(uint64_t offerId);
  void SetHomeOffersChainAsSeen(uint32_t chainId);
  void SetBattleEventRuleAsSeen(uint64_t eventId);
  void SetEventWelcomePopupAsSeen(uint64_t eventId);
  void SetEventAsSeen(uint64_t eventId);

 private:
  void OnDataUpdated(const Data::DataUpdatedEventArgs&) { Refresh(); }
  void Refresh();
  void RefreshDelays(int64_t nextDay, int64_t nextWeek);
  Platform::RoutineHandle Schedule(int64_t timestamp);
  void ResetExpiredBadges();
  void ClearSeenBadgesDaily();
  void ClearSeenBadgesWeekly();
  void UpdateData();
  Ids WithActiveEvents(const Ids& events) const;
  void AddTo(Ids SeenBadgesData::*list, Ids stillThere, uint64_t id);

  ServiceLocator& _services;
  SeenBadgesData _data;
  Platform::RoutineHandle _nextDay;
  Platform::RoutineHandle _nextWeek;
  // The last reset times that were handled. Each reset time resets the badges only once, even if
  // the server is late with the next one.
  std::optional<int64_t> _lastDailyReset;
  std::optional<int64_t> _lastWeeklyReset;
};

}  // namespace Brannick::Model
