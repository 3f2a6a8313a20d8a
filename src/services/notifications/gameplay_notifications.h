#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "app/contract/forward.h"
#include "base/liveness.h"
#include "data/tables/static/texts.h"
#include "framework/core/events/event_args.h"
#include "framework/services/device/notification_manager.h"

namespace Brannick::Data {
class DataUpdatedEventArgs;
}

// The notifications that the device shows while the game is closed, with a class for each. Each
// class follows the data that determines when its notification is due.
namespace Brannick::Notifications {

class Notification : public Base::Living {
 public:
  Notification(ServiceLocator& services, Ostrel::Vantic::NotificationManager& scheduler,
               std::string type)
      : _services(services), _scheduler(scheduler), _type(std::move(type)) {}
  Notification(const Notification&) = delete;
  Notification& operator=(const Notification&) = delete;
  virtual ~Notification() = default;

  const std::string& Type() const { return _type; }
  virtual bool InitiallyEnabled() const { return true; }
  virtual bool BadgeNumberIncrease() const { return true; }
  // Schedules the notification for the time when it is due, or cancels it.
  virtual void Refresh() = 0;
  void Cancel() { _scheduler.CancelScheduledNotification(_type); }

  std::string TitleTag() const;
  std::string MessageTag() const;

 protected:
  using Update = Data::DataUpdatedEventArgs;

  void Schedule(int64_t delaySeconds) { _scheduler.Schedule(_type, delaySeconds); }
  // Schedules the notification for a time on the server's clock, or cancels it if that time has
  // passed.
  void ScheduleAt(double timestamp);
  template <class Self>
  void Follow(Self* self);

  ServiceLocator& _services;

 private:
  Ostrel::Vantic::NotificationManager& _scheduler;
  const std::string _type;
};

namespace Gameplay {

// Due when the idle chest is full. The time starts when the player empties the chest, or at the
// first start of the game.
class IdleRewardsNotification final : public Notification {
 public:
  static constexpr std::string_view TAG = "idle_rewards";
  // Developers can shorten this time.
  static inline int64_t NotificationDelaySeconds = 12 * 3600;

  IdleRewardsNotification(ServiceLocator& services, Ostrel::Vantic::NotificationManager& scheduler);
  void Refresh() override;
  void OnDataUpdated(const Update& update);
};

// Due when the last running mission has ended.
class MissionRewardsNotification final : public Notification {
 public:
  MissionRewardsNotification(ServiceLocator& services,
                             Ostrel::Vantic::NotificationManager& scheduler);
  void Refresh() override;
  void OnDataUpdated(const Update& update);
};

// Due when there are new daily quests.
class DailyRoutineNotification final : public Notification {
 public:
  DailyRoutineNotification(ServiceLocator& services,
                           Ostrel::Vantic::NotificationManager& scheduler);
  void Refresh() override;
  void OnDataUpdated(const Update& update);
};

class FreeDailySummonNotification final : public Notification {
 public:
  FreeDailySummonNotification(ServiceLocator& services,
                              Ostrel::Vantic::NotificationManager& scheduler);
  void Refresh() override;
};

// Due when the player hasn't claimed the daily reward for some days.
class DailyRewardsClaimNotification final : public Notification {
 public:
  static constexpr std::string_view TAG = "daily_reward_claim";
  // Developers can shorten this time.
  static inline int64_t NotificationDelaySeconds = 3 * 86400;

  DailyRewardsClaimNotification(ServiceLocator& services,
                                Ostrel::Vantic::NotificationManager& scheduler);
  void Refresh() override;
  void OnDataUpdated(const Update& update);
};

// Due when the next daily reward is the big one at the end of a week.
class DailyRewardsMainRewardNotification final : public Notification {
 public:
  static constexpr int32_t REWARDS_LENGTH = 7;
  static constexpr int64_t TIME_OFFSET_SEC = 120;

  DailyRewardsMainRewardNotification(ServiceLocator& services,
                                     Ostrel::Vantic::NotificationManager& scheduler);
  void Refresh() override;
  void OnDataUpdated(const Update& update);
};

// Due when the player has been away for the time that the table sets.
class CyclicNotification final : public Notification {
 public:
  CyclicNotification(ServiceLocator& services, Ostrel::Vantic::NotificationManager& scheduler,
                     const Tables::StaticCyclicNotificationEntity& notification);
  void Refresh() override;

 private:
  const Tables::StaticCyclicNotificationEntity _notification;
};

}  // namespace Gameplay
}  // namespace Brannick::Notifications
