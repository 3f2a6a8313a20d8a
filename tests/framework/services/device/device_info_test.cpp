#include "framework/services/device/device_info.h"

#include <gtest/gtest.h>

#include "framework/core/kernel/process_state.h"
#include "framework/core/threading/background_worker.h"
#include "platform/device/host.h"
#include "tests/support/framework/recording_logger.h"

namespace Ostrel::Vantic {
namespace {

using Lines = Core::IOstrelLogger::Lines;

struct TestClock final : Core::IUnixTimeProvider {
  int64_t GetUnixTimeSeconds() override { return Now; }
  int64_t Now = 100 * 86400;
};

// Runs the job at once, on the calling thread.
struct ImmediateWorker final : Core::Threading::IBackgroundWorker {
  std::shared_ptr<Core::Threading::IThreadRun> TryExecuteOnBackgroundThread(
      Core::Threading::BackgroundAction action, std::string_view) override {
    const auto run = std::make_shared<Core::Threading::ThreadRun>(
        std::stop_source(), std::weak_ptr<Core::Threading::IThreadStatusNotifier>());
    action(std::make_shared<Core::Threading::DispatcherMock>(), run);
    return run;
  }
};

struct DeviceInfoTest : testing::Test, IGeoLocalizationStorage {
  ~DeviceInfoTest() override { Kernel::ProcessState::Reset(); }

  LocalDataSetting<std::string>& GeoLocalizationCountryCode() override { return Country; }
  LocalDataSetting<std::string>& GeoLocalizationRawData() override { return Raw; }
  LocalDataSetting<int64_t>& GeoLocalizationTimestamp() override { return Time; }

  // Looks up the country with this answer from the service, and returns the logged lines.
  Lines LookUp(const std::function<std::string()>& answer) {
    DeviceInfo(Logger).Locale().InitializeGeoLocalization(
        {.AccessKey = "secret",
         .ExpirationDays = 30,
         .UnixTimeProvider = Clock,
         .Storage = this,
         .BackgroundWorker = std::make_shared<ImmediateWorker>(),
         .Download = [&](const std::string& address) {
           Address = address;
           return answer();
         }});
    return Logger->TakeLines();
  }

  Platform::Runtime Runtime;
  Platform::Device& Device = Platform::Host::Current().Device();
  std::shared_ptr<Core::RecordingLogger> Logger = std::make_shared<Core::RecordingLogger>();
  PlayerPrefsLocalDataStorage Storage{Logger, "KP_", Platform::Host::Current().Settings(), nullptr};
  LocalDataGroup Shared{Logger, "shared", Storage};
  LocalDataSetting<std::string>& Country = Shared.Create<std::string>("country");
  LocalDataSetting<std::string>& Raw = Shared.Create<std::string>("raw");
  LocalDataSetting<int64_t>& Time = Shared.Create<int64_t>("time");
  std::shared_ptr<TestClock> Clock = std::make_shared<TestClock>();
  std::string Address;
};

TEST_F(DeviceInfoTest, ReturnsThePlayersLocale) {
  Device.CountryCode = "DE";
  Device.LanguageCode = "de";
  Device.TimeZoneId = "America/St_Johns";
  Device.TimeZoneOffsetSeconds = -12600;
  DeviceInfo info(Logger);
  EXPECT_EQ(info.PlatformName(), "android");
  EXPECT_EQ(info.Locale().CountryCode(), "DE");
  EXPECT_EQ(info.Locale().TimeZone().Id, "America/St_Johns");
  EXPECT_EQ(info.Locale().TimeZone().Name, "(GMT-03:30) Local Time");
  EXPECT_EQ(info.Locale().DecimalSeparator(), ",");
}

TEST_F(DeviceInfoTest, MemoryIsNeverZero) {
  for (const auto& [megabytes, gigabytes] : {std::pair(800, 1), {1536, 1}, {2048, 2}}) {
    Device.SystemMemoryMegabytes = megabytes;
    DeviceInfo::ResetRam();
    EXPECT_EQ(DeviceInfo::PhysicalMemoryMB(), megabytes);
    EXPECT_EQ(DeviceInfo::PhysicalMemoryGB(), gigabytes);
  }
}

TEST_F(DeviceInfoTest, LooksUpTheCountryUntilItIsKnown) {
  EXPECT_EQ(
      LookUp([]() -> std::string { throw std::runtime_error("no way to ?access_key=secret"); }),
      Lines{"Info: [GEO_LOC] cannot download data\nno way to ?access_key=..."});
  EXPECT_EQ(Address, "https://api.ipstack.com/check?access_key=secret&field&fields=country_code");
  EXPECT_EQ(LookUp([] { return "<html>"; }).size(), 2);
  EXPECT_EQ(LookUp([] { return R"({"success":false})"; }).back(),
            "Warning: [GEO_LOC] cannot find country code in data | {\"success\":false}");
  EXPECT_EQ(Raw.Get(), R"({"success":false})");
  EXPECT_EQ(Time.Get(), 0);

  LookUp([] { return R"({"country_code":"PL","ip":"1"})"; });
  EXPECT_EQ(Country.Get(), "PL");
  Clock->Now += 30 * 86400;
  EXPECT_EQ(LookUp([] { return ""; }), Lines{"Info: [GEO_LOC] data ready"});
  Clock->Now += 1;
  LookUp([]() -> std::string { throw std::runtime_error("offline"); });
  EXPECT_EQ(Country.Get(), "PL") << "the last known country is kept";
}

}  // namespace
}  // namespace Ostrel::Vantic
