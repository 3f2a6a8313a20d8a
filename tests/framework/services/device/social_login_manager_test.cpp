#include "framework/services/device/social_login_manager.h"

#include <gtest/gtest.h>

#include "framework/services/ports/recording_services.h"
#include "platform/device/host.h"
#include "tests/support/framework/recording_logger.h"

namespace Ostrel::Vantic {
namespace {

struct TestClock final : Core::IUnixTimeProvider {
  int64_t GetUnixTimeSeconds() override { return Now; }
  int64_t Now = 1'000'000;
};

struct SocialLoginManagerTest : testing::Test, ISocialLoginStorage, ISocialLoginReceiver {
  LocalDataSetting<Timestamps>& SocialLoginCheckTimestamp() override { return Next; }
  LocalDataSetting<std::set<std::string>>& SocialLoginIdsAsked() override { return Asked; }
  void SocialLoginUpdate(ISocialLogin& login) override { Received += login.GetIdentifier() + ";"; }

  void Answer() {
    Runtime.Step(1);
    Runtime.Step(1);
  }

  Platform::Runtime Runtime;
  std::shared_ptr<Core::RecordingLogger> Logger = std::make_shared<Core::RecordingLogger>();
  PlayerPrefsLocalDataStorage Storage{Logger, "KP_", Platform::Host::Current().Settings(), nullptr};
  LocalDataGroup Shared{Logger, "shared", Storage};
  LocalDataSetting<Timestamps>& Next = Shared.Create<Timestamps>("next");
  LocalDataSetting<std::set<std::string>>& Asked = Shared.Create<std::set<std::string>>("asked");
  std::shared_ptr<TestClock> Clock = std::make_shared<TestClock>();
  std::shared_ptr<Ports::RecordingPlatformAccount> Account =
      std::make_shared<Ports::RecordingPlatformAccount>();
  int Days = 3;
  SocialLoginManager Manager{
      Logger,
      *this,
      Clock,
      *this,
      {.SocialLogins = {std::make_shared<GooglePlaySocialLogin>(Logger, Account)},
       .DefaultSocialLoginType = "GooglePlay",
       .PostponeAutoLoginDays = [this] { return Days; }}};
  std::string Received;
};

TEST_F(SocialLoginManagerTest, APlayerWhoDeclinedIsAskedAgainAfterSomeDays) {
  Account->Error = "declined";
  Manager.TryLogin();
  Manager.TryLogin();  // ignored, since the first login still runs
  Answer();
  EXPECT_EQ(*Next.Get().Find("GooglePlay"), Clock->Now + 3 * 86400);
  EXPECT_EQ(Received, "");

  Account->Error = "";
  Clock->Now += 3 * 86400 - 1;
  Manager.TryLogin();
  Answer();
  EXPECT_EQ(Received, "");
  Manager.ForceLogin();
  Answer();
  EXPECT_EQ(Received, "recording-player;");
  EXPECT_EQ(*Next.Get().Find("GooglePlay"), 0);

  Manager.TryLogin();  // the player is already signed in
  EXPECT_EQ(Received, "recording-player;recording-player;");
}

TEST_F(SocialLoginManagerTest, PostponesByAtLeastOneDayIfTheDeviceHasNoService) {
  Account->HasService = false;
  Days = 0;
  Manager.TryLogin();
  EXPECT_EQ(*Next.Get().Find("GooglePlay"), Clock->Now + 86400);
  Logger->TakeLines();
  Manager.TryLogin("GameCenter");
  EXPECT_EQ(Logger->TakeLines().back(),
            "Error: [SOCIAL_LOGIN] unable to find social login type: GameCenter");
}

}  // namespace
}  // namespace Ostrel::Vantic
