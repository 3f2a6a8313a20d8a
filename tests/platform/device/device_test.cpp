#include "platform/device/device.h"

#include <gtest/gtest.h>
#include <pwd.h>
#include <sys/resource.h>
#include <unistd.h>

#include <cstdlib>
#include <fstream>
#include <set>

#include "platform/device/clock.h"
#include "platform/device/host.h"
#include "platform/device/log.h"
#include "platform/device/packed_files.h"
#include "platform/effects/png.h"
#include "platform/math/random.h"

namespace Platform {
namespace {

namespace fs = std::filesystem;

class DeviceTest : public testing::Test {
 protected:
  void SetUp() override {
    fs::remove_all(_folder);
    fs::create_directories(_folder);
  }
  void TearDown() override { fs::remove_all(_folder); }

  fs::path _folder = fs::path(testing::TempDir()) / ("device_" + std::to_string(getpid()));
};

TEST_F(DeviceTest, DetectsThisDeviceAndKeepsItsId) {
  setenv("XDG_DATA_HOME", _folder.c_str(), 1);
  setenv("LC_ALL", "pt_BR.UTF-8@x", 1);
  setenv("TZ", ":America/St_Johns", 1);
  const Device device = Device::Detect(Device::UserDataFolder("game"));
  setenv("LC_ALL", "C.UTF-8", 1);
  const Device again = Device::Detect(device.PersistentDataFolder);
  for (const char* name : {"XDG_DATA_HOME", "LC_ALL", "TZ"})
    unsetenv(name);

  EXPECT_EQ(device.PersistentDataFolder, _folder / "game");
  EXPECT_EQ(device.UniqueId.size(), 32);
  EXPECT_EQ(device.UniqueId, again.UniqueId);
  EXPECT_EQ(device.LanguageCode + device.CountryCode, "ptBR");
  EXPECT_EQ(again.LanguageCode + again.CountryCode, "en") << "no country is named";
  EXPECT_EQ(device.PlatformName.find("Linux "), 0) << "with its version";
  EXPECT_EQ(device.TimeZoneId, "America/St_Johns");
  EXPECT_EQ(device.TimeZoneOffsetSeconds, -12'600);
  EXPECT_GT(device.SystemMemoryMegabytes, 100);
  EXPECT_GT(device.MemoryInUse().TotalBytes, 0);
  EXPECT_GE(device.Battery().Level, 0);
}

TEST_F(DeviceTest, FindsTheHomeFolderWithoutTheEnvironment) {
  const char* const home = std::getenv("HOME");
  const std::string before = home ? home : "";
  unsetenv("HOME");
  const fs::path folder = Device::UserDataFolder("game");
  if (home) setenv("HOME", before.c_str(), 1);
  EXPECT_EQ(folder, fs::path(getpwuid(getuid())->pw_dir) / ".local/share/game");
}

TEST_F(DeviceTest, TheDeviceIdStaysTheSame) {
  const auto silence = Log::Listen([](auto, auto, LogType) {});
  const fs::path file = _folder / "device_id";
  std::ofstream(file) << "0f";  // a truncated id
  const std::string id = Device::Detect(_folder).UniqueId;
  EXPECT_EQ(id.size(), 32);
  EXPECT_EQ(Device::Detect(_folder).UniqueId, id);

  if (!fs::exists("/etc/machine-id") || fs::is_empty("/etc/machine-id")) return;
  fs::remove(file);
  fs::create_directories(file / "obstacle");  // so that no file can be saved there
  const std::string madeUp = Device::Detect(_folder).UniqueId;
  EXPECT_EQ(madeUp.size(), 32);
  EXPECT_EQ(Device::Detect(_folder).UniqueId, madeUp);
}

TEST_F(DeviceTest, PackedFilesStayInTheirFolder) {
  fs::create_directories(_folder / "packed" / "texts");
  std::ofstream(_folder / "secret") << "no";
  std::ofstream(_folder / "packed" / "texts" / "b") << "bytes";
  std::ofstream(_folder / "packed" / "a") << "";
  const PackedFiles files(_folder / "packed");
  EXPECT_EQ(files.ReadText("texts/b"), "bytes");
  EXPECT_EQ(files.Read("texts/../texts/b").size(), 5);
  EXPECT_EQ(files.Read("a").size(), 0);
  EXPECT_EQ(files.List(), (std::vector<std::string>{"a", "texts/b"}));
  EXPECT_EQ(files.List("texts"), std::vector<std::string>{"texts/b"});
  const std::string absolute = (_folder / "secret").string();
  for (const std::string& name :
       {std::string("../secret"), std::string("texts/../../secret"), absolute, std::string("texts"),
        std::string("none"), std::string("a\0b", 3)}) {
    EXPECT_FALSE(files.Has(name)) << name;
    EXPECT_THROW(files.ReadText(name), fs::filesystem_error) << name;
  }
}

TEST(PngTest, EncodedImagesDecodeToTheSamePixels) {
  Bitmap image{3, 2, {}};
  for (int i = 0; i < 24; ++i)
    image.Pixels.push_back(static_cast<uint8_t>(i * 11));
  const auto bytes = EncodePng(image);
  const auto decoded = DecodePng(bytes);
  ASSERT_TRUE(decoded);
  EXPECT_EQ(decoded->Width, 3);
  EXPECT_EQ(decoded->Height, 2);
  EXPECT_EQ(decoded->Pixels, image.Pixels);

  for (size_t size = 0; size < bytes.size() - 12; ++size) {  // the last 12 bytes only mark the end
    EXPECT_FALSE(DecodePng(std::span(bytes).first(size))) << size;
  }
  image.Pixels.pop_back();
  EXPECT_THROW(EncodePng(image), std::invalid_argument);
}

TEST(PngTest, AFalseSizeAllocatesNoMemory) {
  // The data claims to be an image of 16384 by 16384 pixels.
  const uint8_t trap[] = {0x89, 0x50, 0x4E, 0x47, 0x0D, 0x0A, 0x1A, 0x0A, 0x00, 0x00, 0x00,
                          0x0D, 0x49, 0x48, 0x44, 0x52, 0x00, 0x00, 0x40, 0x00, 0x00, 0x00,
                          0x40, 0x00, 0x08, 0x06, 0x00, 0x00, 0x00, 0xA9, 0xC8, 0x10, 0x84,
                          0x00, 0x00, 0x00, 0x09, 0x49, 0x44, 0x41, 0x54, 0x78, 0x9C, 0x63,
                          0x00, 0x00, 0x00, 0x01, 0x00, 0x01, 0x5E, 0xFF, 0x7D, 0xF9};
  const auto mostKilobytes = [] {
    rusage used;
    getrusage(RUSAGE_SELF, &used);
    return used.ru_maxrss;
  };
  const long before = mostKilobytes();
  EXPECT_FALSE(DecodePng(trap));
  std::vector<uint8_t> larger(std::begin(trap), std::end(trap));
  larger.resize(100'000);  // enough bytes for that many compressed pixels
  EXPECT_FALSE(DecodePng(larger));
  EXPECT_LT(mostKilobytes() - before, 100'000);

  const Bitmap plain{1500, 1500, std::vector<uint8_t>(4 * 1500 * 1500)};
  EXPECT_TRUE(DecodePng(EncodePng(plain)));
}

TEST(RandomTest, TheSameSeedGivesTheSameNumbersInRange) {
  Random first(7), second(7);
  std::set<int32_t> drawn;
  for (int i = 0; i < 200; ++i) {
    const int32_t number = first.Range(-2, 3);
    EXPECT_EQ(number, second.Range(-2, 3));
    drawn.insert(number);
    const float real = first.Range(1.5f, 2.5f);
    EXPECT_TRUE(real >= 1.5f && real <= 2.5f);
    second.Range(0.f, 1.f);
  }
  EXPECT_EQ(drawn, (std::set<int32_t>{-2, -1, 0, 1, 2}));
  EXPECT_EQ(first.Range(4, 4), 4);
  EXPECT_EQ(first.Range(4, -4), 4);
  const int32_t any = first.Range(INT32_MIN, INT32_MAX);
  EXPECT_LT(any, INT32_MAX);
}

TEST(ClockTest, AManualClockOnlyMovesWhenAdvanced) {
  ManualClock clock(100);
  const Stopwatch watch(clock);
  clock.AdvanceSeconds(1.5);
  clock.SetNow(Clock::Moment(std::chrono::seconds(-7)));
  EXPECT_EQ(watch.ElapsedSeconds(), 1.5);
  EXPECT_EQ(clock.UnixSeconds(), -7);
  clock.Sleep(std::chrono::seconds(10));
  EXPECT_EQ(watch.ElapsedSeconds(), 1.5);
  EXPECT_EQ(clock.UptimeWithSleep(), std::chrono::milliseconds(11'500));
  EXPECT_EQ(clock.UnixSeconds(), 3);
}

TEST(HostTest, WorksWithoutATemporaryFolder) {
  setenv("TMPDIR", "/missing", 1);
  EXPECT_EQ(TemporaryFolder(), "/tmp");
  EXPECT_NO_THROW(Runtime().System<Host>());
  unsetenv("TMPDIR");
}

TEST(HostTest, AMadeUpHostLeavesNothingBehind) {
  fs::path folder;
  {
    Runtime runtime;
    Host& host = Host::Current();
    folder = host.Device().PersistentDataFolder;
    fs::create_directories(folder);
    std::ofstream(folder / "file") << "x";
    host.Settings()->SetText("a", "x");
    host.ReplaceSite("https://game.example/", "http://127.0.0.1:80/");
    EXPECT_EQ(host.OpenLink("https://example.org"), "https://example.org");
    EXPECT_EQ(host.OpenLink("https://game.example/a?b"), "http://127.0.0.1:80/a?b");
    EXPECT_EQ(host.OpenedLinks().size(), 2);
    const Stopwatch watch(host.Clock());
    runtime.SetTimeScale(0);
    runtime.Step(0.25);
    runtime.Step(0.5);
    EXPECT_EQ(watch.ElapsedSeconds(), 0.75);
  }
  EXPECT_FALSE(fs::exists(folder));
  const Runtime next;
  EXPECT_FALSE(Host::Current().Settings()->Has("a"));
}

}  // namespace
}  // namespace Platform
