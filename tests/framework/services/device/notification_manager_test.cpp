#include "framework/services/device/notification_manager.h"

#include <gtest/gtest.h>

#include "framework/core/kernel/process_state.h"
#include "framework/services/analytics/firebase_service.h"
#include "framework/services/ports/recording_services.h"
#include "platform/device/host.h"
#include "platform/scene/game_object.h"
#include "tests/support/framework/recording_logger.h"

namespace Ostrel::Vantic {
namespace {

// Records all calls to the platform in one string.
struct RecordingBackEnd final : INotificationManager {
  explicit RecordingBackEnd(std::string& calls) : Calls(calls) {}
  void AskForToken() override { Calls += "ask;"; }
  std::string DeviceNotificationToken() override { return "token"; }
  void SetAppBadgeIcon(int32_t badgeNumber) override {
    Calls += "badge " + std::to_string(badgeNumber) + ";";
  }
  void SendNotification(const NotificationData& data) override { Calls += data.Type + ";"; }
  void CancelAll() override { Calls += "cancel;"; }
  void CancelAllDeliveredNotifications() override { Calls += "clear;"; }
  std::string GetAppStartedNotificationId() override { return "Come back"; }

  std::string& Calls;
};

struct NotificationManagerTest : testing::Test, INotificationStorage, INotificationImplementation {
  NotificationManagerTest() { Manager.Initialize(*this); }

  LocalDataSetting<bool>& AskedForNotifications() override { return Asked; }
  LocalDataSetting<Notifications>& ScheduledNotifications() override { return Stored; }
  LocalDataSetting<bool>& UseLocalNotifications() override { return Use; }
  LocalDataSetting<std::set<std::string>>& EnabledNotificationTypes() override { return Enabled; }
  const MessagesByType& Messages() const override { return Texts; }
  const std::vector<std::string>& TypesWithApplicationBadge() const override { return BadgeTypes; }
  void Reschedule(std::string_view) override {}

  std::string CallsAfter(double seconds) {
    for (int i = 0; i < 4; ++i)
      Runtime.Step(seconds / 4);
    return std::exchange(Calls, {});
  }

  Platform::Runtime Runtime;
  std::shared_ptr<Core::RecordingLogger> Logger = std::make_shared<Core::RecordingLogger>();
  PlayerPrefsLocalDataStorage Storage{Logger, "KP_", Platform::Host::Current().Settings(), nullptr};
  LocalDataGroup Player{Logger, "player", Storage};
  LocalDataSetting<bool>& Asked = Player.Create("asked", true);
  LocalDataSetting<bool>& Use = Player.Create("use", true);
  LocalDataSetting<Notifications>& Stored = Player.Create<Notifications>("stored");
  LocalDataSetting<std::set<std::string>>& Enabled =
      Player.Create<std::set<std::string>>("enabled", {"idle", "daily", "missions"});
  MessagesByType Texts = {{"idle", NotificationText::FromText("Full", "Your chest is full")},
                          {"daily", NotificationText::FromText("Daily", "Come")},
                          {"missions", NotificationText::FromText("Done", "Look")}};
  const std::vector<std::string> BadgeTypes = {"idle"};
  std::string Calls;
  bool CanSendToken = false;
  NotificationManager Manager{
      Logger,
      std::make_unique<RecordingBackEnd>(Calls),
      *this,
      Platform::GameObject::Create("runner").Add<Wrappers::DefaultCoroutineRunner>(),
      {.SendPushNotificationToken = [this](const std::string& token,
                                           const auto&) { Calls += "send " + token + ";"; },
       .CanSendToken = [this] { return CanSendToken; }}};
};

TEST_F(NotificationManagerTest, PassesAllNotificationsOnASecondAfterTheLastChange) {
  for (int i = 0; i < 3; ++i) {
    Manager.Schedule("idle", 600);
    Manager.Schedule("daily", 300);
    EXPECT_EQ(CallsAfter(0.8), "");
  }
  EXPECT_EQ(CallsAfter(0.8), "cancel;daily;idle;");
  EXPECT_TRUE(Manager.HasScheduledNotification("idle"));

  Manager.Schedule("idle", 0);
  Manager.ForceScheduleDelayedNotifications();
  Manager.ForceScheduleDelayedNotifications();  // no effect, since nothing is waiting any more
  EXPECT_EQ(Calls, "cancel;daily;");
  EXPECT_FALSE(Manager.HasScheduledNotification("idle"));
}

TEST_F(NotificationManagerTest, CancellingTheLastNotificationAlsoReachesThePlatform) {
  Manager.Schedule("idle", 600);
  EXPECT_EQ(CallsAfter(2), "cancel;idle;");
  Manager.CancelScheduledNotification("idle");
  EXPECT_EQ(CallsAfter(2), "cancel;");
}

TEST_F(NotificationManagerTest, SkipsDueAndDisabledNotifications) {
  // skipped, since the platform would get it less than 3 s before it is due
  Manager.Schedule("idle", 2);
  Manager.Schedule("daily", 4);
  Manager.Schedule("missions", 600);
  Manager.Schedule("unknown", 600);
  Enabled.Set({"idle", "daily"});
  EXPECT_EQ(CallsAfter(1.2), "cancel;daily;");
  EXPECT_TRUE(Manager.HasScheduledNotification("missions"))
      << "the notification stays scheduled, but isn't shown";

  Use.Set(false);
  Manager.Schedule("idle", 600);
  EXPECT_EQ(CallsAfter(1.2), "cancel;");
  EXPECT_FALSE(Manager.HasScheduledNotification("idle"));
}

TEST_F(NotificationManagerTest, ScheduledNotificationsFollowThePlayersLanguage) {
  Manager.Schedule("idle", 600);
  CallsAfter(2);
  Texts.Set("idle", NotificationText::FromText("Voll", "Deine Truhe ist voll"));
  Manager.Schedule("daily", 900);
  CallsAfter(2);
  EXPECT_EQ(Stored.Get().front().Title, "Voll");
  EXPECT_EQ(Stored.Get().front().Message, "Deine Truhe ist voll");
}

TEST_F(NotificationManagerTest, SendsTheTokenOnceAndNeverLogsIt) {
  Manager.SendToken();
  CanSendToken = true;
  Manager.SendToken();
  Manager.SendToken();
  EXPECT_EQ(Calls, "send token;");
  EXPECT_EQ(Logger->TakeLines().back(), "Info: [NOTIFICATIONS] sending the device token");
}

struct BrokenPushMessages final : Ports::IPushMessages {
  void Register(Base::Callback<void(std::string)>) override {
    throw std::runtime_error("no push messages");
  }
};

// If push messages don't work, the error must not be logged as an exception, since this would
// restart the game at every start.
TEST(AndroidNotificationsTest, WorkWithoutPushMessages) {
  Kernel::ProcessState::Reset();
  Platform::Runtime runtime;
  const auto logger = std::make_shared<Core::RecordingLogger>();
  const auto notifications = std::make_shared<Ports::RecordingNotifications>();
  Analytics::FirebaseService crashReports(logger,
                                          std::make_shared<Core::Threading::DispatcherMock>(),
                                          std::make_shared<Ports::RecordingCrashReports>());
  crashReports.Initialize();
  for (const bool isReady : {false, true}) {
    EXPECT_EQ(crashReports.IsInitialized(), isReady);
    logger->TakeLines();
    const VanticPackageAndroidNotificationManager manager(logger, crashReports, notifications,
                                                          std::make_shared<BrokenPushMessages>());
    EXPECT_EQ(notifications->Channels.size(), 1);
    for (int i = 0; i < 2; ++i)
      runtime.Step(0.1);
    EXPECT_EQ(logger->TakeLines(),
              (Core::IOstrelLogger::Lines{
                  "Error: no push messages | VanticPackageAndroidNotificationManager "
                  "initialization exception"}));
    notifications->Channels.clear();
  }
}

TEST(LocalTimeTest, IsStoredWithItsOffset) {
  Platform::ManualClock clock(1'700'000'000);
  clock.Advance(std::chrono::milliseconds(250));
  clock.SetLocalOffset(-std::chrono::minutes(210));
  const LocalTime time = LocalTime::In(std::chrono::seconds(60), clock);
  const std::string text = R"("2023-11-14T18:44:20.25-03:30")";
  EXPECT_EQ(Base::ToJson(time), text);
  EXPECT_EQ(Base::FromJson<LocalTime>(text), time);
  EXPECT_EQ(Base::ToJson(Base::FromJson<LocalTime>(R"("2024-02-29T00:00:01Z")")),
            R"("2024-02-29T00:00:01+00:00")");
  for (const char* broken : {"\"\"", "\"2023-02-29T00:00:00Z\"", "\"2023-02-28T00:00:00+x\"", "7"})
    EXPECT_THROW(Base::FromJson<LocalTime>(broken), Base::JsonError) << broken;
}

}  // namespace
}  // namespace Ostrel::Vantic
