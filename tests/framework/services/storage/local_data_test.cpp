/*
 * Writes settings through a group and compares them with the raw text in the settings store, which
 * shows the exact keys and JSON. A key is the storage's prefix, the group's name and the setting's
 * tag, such as KP_player__stars. The fixture's members depend on each other in declaration order:
 * the storage takes the logger and settings, and the group takes the storage.
 */
#include "framework/services/storage/local_data.h"

#include <gtest/gtest.h>

#include "base/ordered_map.h"
#include "platform/device/host.h"
#include "tests/support/framework/recording_logger.h"

namespace Ostrel::Vantic {
namespace {

using Lines = Core::IOstrelLogger::Lines;

struct Team {
  std::string Name = "none";
  std::vector<uint64_t> Heroes;
  RECORD(Name, Heroes);
};

struct LocalDataTest : testing::Test {
  std::string Stored(std::string_view key) const { return Settings->GetText(key); }

  Platform::Runtime Runtime;
  std::shared_ptr<Platform::SettingsStore> Settings = Platform::Host::Current().Settings();
  std::shared_ptr<Core::RecordingLogger> Logger = std::make_shared<Core::RecordingLogger>();
  PlayerPrefsLocalDataStorage Storage{Logger, "KP_", Settings, nullptr};
  LocalDataGroup Player{Logger, "player", Storage};
  int Changes = 0;
};

TEST_F(LocalDataTest, StoresValuesAsJsonUnderTheirKeys) {
  Storage.SetOnDataChanged([this] { ++Changes; });
  auto& team = Player.Create<Team>("team", {"first", {}});
  auto& stars = Player.Create("stars", 5);
  EXPECT_EQ(team.Get().Name, "first");
  EXPECT_EQ(stars.Get(), 5);
  EXPECT_FALSE(Storage.HasKey("player__team")) << "reading a value doesn't store it";

  team.Modify([](Team& value) { value.Heroes = {7, 8}; });
  stars.Modify([](int value) { return value + 1; });
  EXPECT_EQ(Stored("KP_player__team"), R"({"Name":"first","Heroes":[7,8]})");
  EXPECT_EQ(Stored("KP_player__stars"), "6");
  // The key list is JSON too. stars comes first although team was written first, so the list isn't
  // in writing order.
  EXPECT_EQ(Stored("__SAVED_STORAGE_KEYS__"), R"(["KP_player__stars","KP_player__team"])");
  EXPECT_EQ(Changes, 2);

  // A second storage on the same settings knows the keys only from what the first one saved.
  PlayerPrefsLocalDataStorage nextRun(Logger, "KP_", Settings, nullptr);
  EXPECT_EQ(nextRun.GetAllKeys().size(), 2);
  EXPECT_EQ(nextRun.Load<Team>("player__team")->Heroes.size(), 2);

  // Deleting brings back the default of 5 and removes the key list, but doesn't count as a change.
  Player.DeleteAll();
  EXPECT_EQ(stars.Get(), 5);
  EXPECT_FALSE(Settings->Has("__SAVED_STORAGE_KEYS__"));
  EXPECT_EQ(Changes, 2);
}

TEST_F(LocalDataTest, NulloptCanBeStoredToo) {
  auto& token = Player.Create<std::optional<std::string>>("token", "default");
  token.Set(std::nullopt);
  EXPECT_EQ(Stored("KP_player__token"), "null");
  EXPECT_EQ(token.Get(), std::nullopt);
  // The function takes a plain string, so an empty optional becomes "" first, not the default.
  token.Modify([](std::string& text) { text += "new"; });
  EXPECT_EQ(token.Get(), "new");
  EXPECT_EQ(Player.Create<std::string>("other", "default").Get(), "default");
}

TEST_F(LocalDataTest, InvalidValuesReadAsEmptyAndAreNeverLogged) {
  auto& stars = Player.Create("stars", 5);
  // The JSON quotes count, so the logged length is 6 + 2 = 8. An unreadable value gives 0, not the
  // default of 5.
  Settings->SetText("KP_player__stars", R"("secret")");
  EXPECT_EQ(stars.Get(), 0);
  EXPECT_EQ(Logger->TakeLines(),
            Lines{"Warning: [PLAYER_PREFS] cannot load setting KP_player__stars of type int | "
                  "length: 8"});
  Settings->SetText("KP_player__stars", "");
  EXPECT_EQ(stars.Get(), 0);
  EXPECT_EQ(Stored("KP_player__stars"), "");
}

TEST_F(LocalDataTest, InvalidUtf8IsRemovedWithAWarning) {
  // The text has 7 bytes, 9 with quotes. Dropping the stray \xff and the cut-off \xc3 leaves 7.
  Player.Create<std::string>("name", "").Set("J\xc3\xb6rg\xff\xc3");
  EXPECT_EQ(Stored("KP_player__name"), "\"J\xc3\xb6rg\"");
  EXPECT_EQ(Logger->TakeLines(),
            Lines{"Warning: [PLAYER_PREFS] non-utf characters found in KP_player__name | "
                  "serialized: 9 bytes | utf: 7 bytes"});
}

TEST_F(LocalDataTest, SettingsWithTheSameNameShareTheirValue) {
  auto& first = Player.Create("stars", 1);
  auto& second = Player.Create("stars", 2);
  EXPECT_EQ(Logger->TakeLines(),
            Lines{"Error: creating local data setting with same tag player__stars"});
  first.Set(3);
  EXPECT_EQ(second.Get(), 3);
}

}  // namespace
}  // namespace Ostrel::Vantic
