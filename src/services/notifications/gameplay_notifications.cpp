/*
 * Works out when each gameplay notification is due and passes the delay to the notification
 * manager under the notification's type. Most constructors subscribe to game data; the handlers
 * pick out the updates that matter and call Refresh, which schedules, or cancels if nothing is
 * due. The idle and claim reminders have a fixed delay, and their handlers serve only to schedule
 * them the first time, which a flag in the local data records. The cyclic notification subscribes
 * to nothing, so its Refresh has to be called from outside.
 */
#include "services/notifications/gameplay_notifications.h"

#include <algorithm>

#include "app/contract/service_locator.h"
#include "base/format.h"
#include "base/text.h"
#include "data/root/data_root.h"
#include "data/root/local_data_manager.h"
#include "data/root/projected_server_time.h"
#include "model/missions/missions.h"
#include "model/player/current_player.h"
#include "model/player/current_player_services.h"
#include "model/summons/summons.h"
#include "model/texts/client_strings.h"

namespace Brannick::Notifications {

using Ostrel::Vantic::NotificationManager;

// The texts are found by type: "idle_rewards" gives "T_NOTIFICATION_TITLE_IDLE_REWARDS". Renaming
// a type therefore changes both of its tags.
std::string Notification::TitleTag() const {
  return "T_NOTIFICATION_TITLE_" + Base::ToUpper(_type);
}

std::string Notification::MessageTag() const {
  return "T_NOTIFICATION_MESSAGE_" + Base::ToUpper(_type);
}

void Notification::ScheduleAt(double timestamp) {
  // The cast drops the fraction, so less than a full second counts as passed. For a timestamp of
  // 1000, a clock at 998.5 gives a delay of 1, and one at 999.2 gives 0 and cancels.
  const auto delay = static_cast<int64_t>(timestamp - _services.ProjectedServerTime()->Now());
  delay < 1 ? Cancel() : Schedule(delay);
}

// Defined here and not in the header, so only classes in this file can use it. OnDataUpdated must
// be public in them, since the base class takes its address.
template <class Self>
void Notification::Follow(Self* self) {
  _services.DataRoot()->DataUpdatedEvent.SubscribeOnceAsWeak({self, &Self::OnDataUpdated});
}

namespace Gameplay {

IdleRewardsNotification::IdleRewardsNotification(ServiceLocator& services,
                                                 NotificationManager& scheduler)
    : Notification(services, scheduler, std::string(TAG)) {
  // Once the first schedule has been made, the class no longer follows the data, and a new start
  // of the game doesn't restart the delay from here.
  if (!services.LocalData()->FirstIdleRewardsNotificationScheduled().Get()) Follow(this);
}

void IdleRewardsNotification::OnDataUpdated(const Update&) {
  // Stays subscribed until the client strings are valid, so the next update tries again.
  if (!_services.DataRoot()->ClientStringsCache().IsValid()) return;
  // Checked again because Refresh may have been called from outside since the constructor
  // subscribed.
  if (!_services.LocalData()->FirstIdleRewardsNotificationScheduled().Get()) Refresh();
  _services.DataRoot()->DataUpdatedEvent.Unsubscribe(
      {this, &IdleRewardsNotification::OnDataUpdated});
}

void IdleRewardsNotification::Refresh() {
  // Set here and not in the handler, so that a Refresh from outside also counts as the first one.
  _services.LocalData()->FirstIdleRewardsNotificationScheduled().Set(true);
  Schedule(NotificationDelaySeconds);
}

DailyRewardsClaimNotification::DailyRewardsClaimNotification(ServiceLocator& services,
                                                             NotificationManager& scheduler)
    : Notification(services, scheduler, std::string(TAG)) {
  if (!services.LocalData()->FirstDailyRewardClaimNotificationScheduled().Get()) Follow(this);
}

void DailyRewardsClaimNotification::OnDataUpdated(const Update&) {
  if (!_services.DataRoot()->ClientStringsCache().IsValid()) return;
  // Reached only with valid client strings. One such update is enough, whether or not the flag is
  // set by now.
  _services.DataRoot()->DataUpdatedEvent.Unsubscribe(
      {this, &DailyRewardsClaimNotification::OnDataUpdated});
  if (!_services.LocalData()->FirstDailyRewardClaimNotificationScheduled().Get()) Refresh();
}

void DailyRewardsClaimNotification::Refresh() {
  _services.LocalData()->FirstDailyRewardClaimNotificationScheduled().Set(true);
  Schedule(NotificationDelaySeconds);
}

MissionRewardsNotification::MissionRewardsNotification(ServiceLocator& services,
                                                       NotificationManager& scheduler)
    : Notification(services, scheduler, "mission_rewards") {
  Follow(this);
}

void MissionRewardsNotification::OnDataUpdated(const Update& update) {
  if (update.WasTypeUpdated<Tables::PlayerMissionRef>()) Refresh();
}

void MissionRewardsNotification::Refresh() {
  int64_t end = 0;
  // Takes the latest end, so missions ending at 500 and 900 give 900. Without missions the end
  // stays 0, which is long past, and ScheduleAt cancels.
  for (const auto& [id, mission] : _services.DataRoot()->PlayerMissionsCache().Data())
    end = std::max<int64_t>(end, mission->Data().MissionEndTs());
  ScheduleAt(static_cast<double>(end));
}

DailyRoutineNotification::DailyRoutineNotification(ServiceLocator& services,
                                                   NotificationManager& scheduler)
    : Notification(services, scheduler, "daily_routine") {
  Follow(this);
}

void DailyRoutineNotification::OnDataUpdated(const Update& update) {
  if (update.WasTypeUpdated<Tables::Player>()) Refresh();
}

void DailyRoutineNotification::Refresh() {
  ScheduleAt(static_cast<double>(_services.DataRoot()->CurrentPlayer().Get().NextDailyJobsTs()));
}

FreeDailySummonNotification::FreeDailySummonNotification(ServiceLocator& services,
                                                         NotificationManager& scheduler)
    : Notification(services, scheduler, "free_daily_summon") {
  // Follows the summons collection instead of the data root, and refreshes at every event without
  // a filter.
  services.CurrentPlayer()->SummonsCollection().DataUpdatedEvent.SubscribeOnceAsWeak(
      {this, [this](const Ostrel::Core::EventArgs&) { Refresh(); }});
}

void FreeDailySummonNotification::Refresh() {
  for (const auto& slot : _services.CurrentPlayer()->SummonsCollection().AllSummons()) {
    if (slot->Type() != Model::SummonType::Daily) continue;
    // The first daily slot decides alone. If its timer doesn't count to the next free summon, the
    // loop ends and the notification is cancelled, as it is when there is no daily slot.
    if (slot->TimerType() != Model::SummonTimerType::NextFree) break;
    return ScheduleAt(static_cast<double>(slot->TimerEndValue()));
  }
  Cancel();
}

DailyRewardsMainRewardNotification::DailyRewardsMainRewardNotification(
    ServiceLocator& services, NotificationManager& scheduler)
    : Notification(services, scheduler, "daily_rewards_main_reward") {
  Follow(this);
}

void DailyRewardsMainRewardNotification::OnDataUpdated(const Update& update) {
  if (update.WasTypeUpdated<Tables::Player>() ||
      update.WasTypeUpdated<Tables::StaticDailyBonuses>()) {
    Refresh();
  }
}

void DailyRewardsMainRewardNotification::Refresh() {
  const Tables::Player& player = _services.DataRoot()->CurrentPlayer().Get();
  // The claim count is that of the last reward taken, so after 6 or 13 the next is a multiple of
  // 7. Today's reward must already be claimed, because only then does the next one wait for the
  // daily reset.
  const bool isNext =
      player.DailyBonusClaimedToday() && (player.LastClaimedDailyBonus() + 1) % REWARDS_LENGTH == 0;
  if (!isNext) return Cancel();
  // If the next daily jobs are 3600 seconds away, the delay is 3600 + 120 = 3720.
  Schedule(player.NextDailyJobsTs() - _services.ProjectedServerTime()->GetTimeSeconds() +
           TIME_OFFSET_SEC);
}

// Id 7 gives the type "cyclic_7", so each row is scheduled and cancelled separately. The row is
// copied, so later changes to the table don't reach this object.
CyclicNotification::CyclicNotification(ServiceLocator& services, NotificationManager& scheduler,
                                       const Tables::StaticCyclicNotificationEntity& notification)
    : Notification(services, scheduler, Base::Format("cyclic_{0}", notification.Id())),
      _notification(notification) {}

void CyclicNotification::Refresh() {
  // An id or a time of 0 marks a row that isn't to be shown.
  const bool isMeant = _notification.Id() != 0 && _notification.SecondsOffline() != 0;
  isMeant ? Schedule(_notification.SecondsOffline()) : Cancel();
}

}  // namespace Gameplay
}  // namespace Brannick::Notifications
