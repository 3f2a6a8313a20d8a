// The login, and requests that keep the player's records up to date.
#include <algorithm>

#include "data/tables/player/rankings_generated.h"
#include "data/tables/translations.h"
#include "server/answers/common.h"
#include "server/calendar.h"
#include "server/events.h"
#include "server/idle.h"
#include "server/missions.h"
#include "server/offers.h"
#include "server/old_records.h"
#include "server/progress.h"
#include "server/rewards.h"

namespace Brannick::Server {
namespace {

void AddExpeditions(Call& call) {
  Records::ActiveExpeditionsT open;
  Records::FutureExpeditionsT closed;
  open.Types = OpenExpeditions(call.Now);
  closed.Types = ClosedExpeditions(call.Now);
  call.Answer.Add(open);
  call.Answer.Add(closed);
}

void AddHeroCollection(PlayerCall& call) {
  Records::PlayerHeroCollectionT collection;
  collection.Collection = UpdateFoundHeroes(call.Account);
  call.Answer.Add(collection);
}

void Refresh(PlayerCall& call) {
  StartDay(call.World, call.Account, call.Now);
  FinishMissions(call.Account, call.Now);
  AddUnreadMessages(call.Account, call.Answer);
  AddWorldState(call);
  AddVersions(call);
}

// Gives a gift to players at their first login in each week. In their first week, new players don't
// get one, because they have enough to look at.
void GiveWeeklyGift(PlayerCall& call) {
  auto& next = call.Account.NextGiftTs;
  const bool isDue = next != 0 && call.Now >= next;
  if (next == 0 || isDue) next = NextWeek(call.Now);
  if (!isDue) return;
  Rewards rewards(call);
  for (const auto& item : call.World.OwnData.WeeklyGift)
    rewards.AddItem(item->ItemId, item->Amount);
  rewards.AddToAnswer();
}

void LogIn(PlayerCall& call) {
  call.Account.Battle.reset();  // a fight can't be resumed after a login
  Refresh(call);
  // At a login, the client has no records yet, so it needn't be told about deleted ones.
  ForgetOldRecords(call.World, call.Account, call.Now);
  GiveWeeklyGift(call);
  JoinEvents(call.World, call.Account, call.Now);
  UpdateOffers(call.World, call.Account, call.Now);
  AddLogin(call.Account, call.Answer);
  AddExpeditions(call);
  AddHeroCollection(call);
  call.Answer.Add(IdleRewardsOf(call.World, call.Account, call.Now));
}

void RefreshDay(PlayerCall& call) {
  Refresh(call);
  UpdateOffers(call.World, call.Account, call.Now);
  AddExpeditions(call);
}

// Every request updates the energy, so nothing is left to do.
void GetEnergy(PlayerCall&) {}

}  // namespace

void FollowLanguage(PlayerCall& call) {
  const std::string language = call.Request.Language();
  if (std::exchange(call.Account.Language, language) == language) return;
  AddWorldState(call);
  // Players who haven't chosen a name get the default name of their new language.
  const std::string& tag = call.World.OwnData.NewPlayer->Player->Name;
  std::string& name = call.Account.Player->Name;
  const auto text = call.World.Data.FindText(tag);
  if (text && Tables::IsTextOf(*text, name)) name = call.Texts().Get(tag);
}

void StartDueDay(PlayerCall& call) {
  if (call.Now >= call.Account.Player->NextDailyJobsTs) RefreshDay(call);
}

std::span<const PlayerRoute> LoginRoutes() {
  static constexpr PlayerRoute kRoutes[] = {
      {"api/player/init", LogIn},
      {"api/player/void", Refresh},
      {"api/player/dailyrefresh", RefreshDay},
      {"api/player/getenergy", GetEnergy},
  };
  return kRoutes;
}

}  // namespace Brannick::Server
