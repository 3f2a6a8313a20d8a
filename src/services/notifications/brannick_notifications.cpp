/*
 * Owns the notifications and keeps them in line with the game data. The constructor creates a
 * fixed set, while the cyclic ones are built from a data table by SetupCyclicNotifications. Data
 * updates rebuild the cyclic ones when the table has changed or enough time has passed. Texts are
 * kept by notification type, and the enabled types are stored in the local data.
 */
#include "services/notifications/brannick_notifications.h"

#include <algorithm>

#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/root/local_data_manager.h"
#include "data/root/projected_server_time.h"
#include "model/texts/localization.h"
#include "services/log/glog.h"

namespace Brannick::Notifications {

using Ostrel::Vantic::NotificationText;

BrannickNotifications::BrannickNotifications(ServiceLocator& services,
                                             Ostrel::Vantic::NotificationManager& scheduler)
    : _services(services), _scheduler(scheduler) {
  using namespace Gameplay;
  // The class can't be deduced from an argument, so the calls below name it through operator().
  const auto add = [&]<class Kind>() {
    _notifications.push_back(std::make_unique<Kind>(services, scheduler));
  };
  add.operator()<IdleRewardsNotification>();
  add.operator()<MissionRewardsNotification>();
  add.operator()<DailyRoutineNotification>();
  add.operator()<FreeDailySummonNotification>();
  add.operator()<DailyRewardsClaimNotification>();
  add.operator()<DailyRewardsMainRewardNotification>();
  for (const auto& notification : _notifications) {
    _messages.Set(notification->Type(), NotificationText::FromLexiconTags(
                                            *services.Localization(), notification->TitleTag(),
                                            notification->MessageTag()));
    if (notification->BadgeNumberIncrease()) {
      _typesWithApplicationBadge.push_back(notification->Type());
    }
  }
  // This must come before SetupCyclicNotifications, which adds its own types to the same setting.
  // EnableTypes does nothing once the setting has entries, so the default types would be left out.
  EnableTypes();
  SetupCyclicNotifications();
  services.DataRoot()->DataUpdatedEvent.SubscribeOnceAsWeak(
      {this, &BrannickNotifications::DataUpdated});
}

// Enables the default types, unless the player has made his choice.
void BrannickNotifications::EnableTypes() {
  auto& setting = _services.LocalData()->EnabledNotificationTypes();
  auto types = setting.Get();
  if (!types.empty()) return;
  for (const auto& notification : _notifications) {
    if (notification->InitiallyEnabled()) types.insert(notification->Type());
  }
  setting.Set(types);
}

// An unknown type is ignored.
void BrannickNotifications::Reschedule(std::string_view type) {
  const auto found = std::ranges::find(_notifications, type, [](const auto& notification) {
    return std::string_view(notification->Type());
  });
  if (found != _notifications.end()) (*found)->Refresh();
}

int64_t BrannickNotifications::GetTimestamp() const {
  return _services.ProjectedServerTime()->GetTimeSeconds();
}

// Any update shows that the player is there, so the time of his absence starts again.
void BrannickNotifications::DataUpdated(const Data::DataUpdatedEventArgs& update) {
  const int64_t passed = GetTimestamp() - _cyclicNotificationsRefreshTimestamp;
  const bool hasTable = update.WasTypeUpdated<Tables::StaticCyclicNotifications>();
  // A new table is applied at once. Other updates rebuild the notifications only if more than the
  // delay has passed since the last rebuild, so frequent updates don't repeat the work.
  if (hasTable || passed > CYCLING_NOTIFICATIONS_REFRESH_SECONDS_DELAY) SetupCyclicNotifications();
  // This must follow the rebuild: until then _notifications lacks the new rows, and their
  // scheduled notifications would be cancelled as unknown.
  if (hasTable) CancelUnknownNotifications();
}

// Cancels notifications of earlier runs that are no longer in the table.
void BrannickNotifications::CancelUnknownNotifications() {
  for (const auto& scheduled : _services.LocalData()->ScheduledNotifications().Get()) {
    const auto isIt = [&](const auto& known) { return known->Type() == scheduled.Type; };
    if (std::ranges::none_of(_notifications, isIt)) {
      _scheduler.CancelScheduledNotification(scheduled.Type);
    }
  }
}

void BrannickNotifications::SetupCyclicNotifications() {
  GLog::Info("Refreshing cyclic notifications");
  // The old cyclic notifications are cancelled and removed first, otherwise each rebuild would add
  // the rows a second time.
  RemoveAllNotifications<Gameplay::CyclicNotification>();
  // The delay checked in DataUpdated counts from here, whatever caused the rebuild.
  _cyclicNotificationsRefreshTimestamp = GetTimestamp();
  auto& enabled = _services.LocalData()->EnabledNotificationTypes();
  Model::Localization& texts = *_services.Localization();
  for (const auto& row : _services.DataRoot()->StaticCyclicNotifications().Collection()) {
    auto notification = std::make_unique<Gameplay::CyclicNotification>(_services, _scheduler, row);
    _messages.Set(notification->Type(),
                  NotificationText::FromText(
                      texts.Translate(row.TranslatedTitle(), row.Title().value_or("")),
                      texts.Translate(row.TranslatedContents(), row.Contents().value_or(""))));
    auto types = enabled.Get();
    // The setting is written only if the type wasn't in it yet.
    if (types.insert(notification->Type()).second) enabled.Set(types);
    // This comes last because it moves the notification away, and the steps above need its type.
    AddNotification(std::move(notification));
  }
}

void BrannickNotifications::AddNotification(std::unique_ptr<Notification> notification) {
  _notifications.push_back(std::move(notification));
  // Called through the list, because the parameter is empty after the move.
  _notifications.back()->Refresh();
}

template <class Class>
void BrannickNotifications::RemoveAllNotifications() {
  // The condition also cancels, which works because erase_if tests each element exactly once.
  // Cancel must run here, before the element is destroyed. The cast gives null for other classes,
  // so those are kept.
  std::erase_if(_notifications, [](const auto& notification) {
    const bool isMeant = dynamic_cast<Class*>(notification.get());
    if (isMeant) notification->Cancel();
    return isMeant;
  });
}

}  // namespace Brannick::Notifications
