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

// The reminders that the device shows while the game is closed, one class for each. Each follows
// the data that decides when it is due.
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
  // Works out when it is due, and schedules or cancels it.
  virtual void Refresh() = 0;
  void Cancel() { _scheduler.CancelScheduledNotification(_type); }

  std::string TitleTag() const;
  std::string MessageTag() const;

 protected:
  using Update = Data::DataUpdatedEventArgs;

  void Schedule(int64_t delaySeconds) { _scheduler.Schedule(_type, delaySeconds); }
  // In so many seconds of the server's clock, or not at all when that is over.
  void ScheduleAt(double timestamp);
  template <class Self>
  void Follow(Self* self);

  ServiceLocator& _services;

 private:
  Ostrel::Vantic::NotificationManager& _scheduler;
  const std::string _type;
};

namespace Gameplay {

// The idle chest is full. Counts from the last time it was emptied, or from the first start.
class IdleRewardsNotification final : public Notification {
 public:
  static constexpr std::string_view TAG = "idle_rewards";
  // Developers may want it sooner.
  static inline int64_t NotificationDelaySeconds = 12 * 3600;

  IdleRewardsNotification(ServiceLocator& services, Ostrel::Vantic::NotificationManager& scheduler);
  void Refresh() override;
  void OnDataUpdated(const Update& update);
};

// The last running mission ends.
class MissionRewardsNotification final : public Notification {
 public:
  MissionRewardsNotification(ServiceLocator& services,
                             Ostrel::Vantic::NotificationManager& scheduler);
  void Refresh() override;
  void OnDataUpdated(const Update& update);
};

// A new day with new quests.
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

// Nobody has taken the daily reward for days.
class DailyRewardsClaimNotification final : public Notification {
 public:
  static constexpr std::string_view TAG = "daily_reward_claim";
  // Developers may want it sooner.
  static inline int64_t NotificationDelaySeconds = 3 * 86400;

  DailyRewardsClaimNotification(ServiceLocator& services,
                                Ostrel::Vantic::NotificationManager& scheduler);
  void Refresh() override;
  void OnDataUpdated(const Update& update);
};

// The next daily reward is the big one at the end of a week.
class DailyRewardsMainRewardNotification final : public Notification {
 public:
  static constexpr int32_t REWARDS_LENGTH = 7;
  static constexpr int64_t TIME_OFFSET_SEC = 120;

  DailyRewardsMainRewardNotification(ServiceLocator& services,
                                     Ostrel::Vantic::NotificationManager& scheduler);
  void Refresh() override;
  void OnDataUpdated(const Update& update);
};

// Comes when the player has been away for so long.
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
