#include "platform/device/settings_store.h"

#include <gtest/gtest.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <fstream>
#include <random>
#include <thread>

#include "platform/device/log.h"

namespace Platform {
namespace {

namespace fs = std::filesystem;

class SettingsStoreTest : public testing::Test {
 protected:
  void SetUp() override { fs::remove_all(_folder); }
  void TearDown() override { fs::remove_all(_folder); }

  std::string ReadFile() const {
    std::ifstream file(_path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
  }
  void WriteFile(std::string_view text) const {
    std::ofstream(_path, std::ios::binary | std::ios::trunc) << text;
  }

  fs::path _folder = fs::path(testing::TempDir()) / ("settings_" + std::to_string(getpid()));
  fs::path _path = _folder / "below" / "settings";
};

TEST_F(SettingsStoreTest, KeepsTextsAndIntegers) {
  const std::string odd = "tab\tline\nback\\n\\ \"quote\" \xC3\xA9 \r\0end";
  {
    SettingsStore store(_path);
    store.SetText("a\tkey\n", odd);
    store.SetInteger("integer", INT32_MIN);
    store.SetText("gone", "x");
    store.Delete("gone");
    store.SetText("changed", "1");
    store.SetInteger("changed", 2);
  }
  const SettingsStore store(_path);
  EXPECT_EQ(store.GetText("a\tkey\n"), odd);
  EXPECT_EQ(store.GetInteger("integer"), INT32_MIN);
  EXPECT_FALSE(store.Has("gone"));
  EXPECT_EQ(store.GetText("changed", "none"), "none");
  EXPECT_EQ(store.GetInteger("changed", 5), 2);

  struct stat status {};
  ASSERT_EQ(stat(_path.c_str(), &status), 0);
  EXPECT_EQ(status.st_mode & 0777, 0600);
}

// Wherever a crash truncates the file, all changes except the last are kept, and new ones can be
// added.
TEST_F(SettingsStoreTest, ACrashCostsOnlyTheLastChange) {
  {
    SettingsStore store(_path);
    store.SetText("a", "first");
    store.SetText("b", "second");
  }
  const std::string whole = ReadFile();
  const size_t first = whole.find('\n') + 1;
  for (size_t size = first; size < whole.size(); ++size) {
    WriteFile(whole.substr(0, size));
    {
      SettingsStore store(_path);
      EXPECT_EQ(store.GetText("a"), "first");
      store.SetInteger("c", 3);
    }
    const SettingsStore store(_path);
    EXPECT_EQ(store.GetText("a"), "first");
    EXPECT_EQ(store.GetInteger("c"), 3);
  }
}

TEST_F(SettingsStoreTest, ADamagedLineHarmsNoOther) {
  {
    SettingsStore store(_path);
    for (const char* key : {"a", "b", "c"})
      store.SetText(key, "value");
  }
  std::string damaged = ReadFile();
  damaged[damaged.find("b\tvalue") + 3] ^= 1;
  WriteFile(damaged);
  fs::remove(_path.string() + ".copy");
  const SettingsStore store(_path);
  EXPECT_EQ(store.GetText("a"), "value");
  EXPECT_FALSE(store.Has("b"));
  EXPECT_EQ(store.GetText("c"), "value");
}

TEST_F(SettingsStoreTest, ADamagedFileIsReplacedByItsCopy) {
  const auto silence = Log::Listen([](auto, auto, LogType) {});
  std::mt19937 chance(1);
  const auto pick = [&](size_t count) { return chance() % count; };
  for (int i = 0; i < 90; ++i) {
    {
      SettingsStore store(_path);
      store.SetText("login", "x");
      store.SetInteger("run", i);
    }
    std::string text = ReadFile();
    if (i % 3 == 0) text[pick(text.size())] ^= static_cast<char>(1 + pick(255));
    if (i % 3 == 1) text.resize(pick(text.size()));
    if (i % 3 == 2) text.clear();
    WriteFile(text);
    const SettingsStore store(_path);
    ASSERT_EQ(store.GetText("login"), "x") << i;
    ASSERT_EQ(store.GetInteger("run"), i);
    ASSERT_TRUE(fs::exists(_path.string() + ".damaged"));
  }
}

TEST_F(SettingsStoreTest, DeletedEntriesDoNotReturnFromTheCopy) {
  const auto silence = Log::Listen([](auto, auto, LogType) {});
  {
    SettingsStore store(_path);
    store.SetText("login", "x");
    store.SetText("kept", "x");
    store.Delete("login");
  }
  WriteFile("");
  {
    SettingsStore store(_path);
    EXPECT_FALSE(store.Has("login"));
    EXPECT_TRUE(store.Has("kept"));
    store.DeleteAll();
  }
  EXPECT_FALSE(SettingsStore(_path).Has("kept"));
  SettingsStore(_path).SetText("kept", "x");
  fs::remove(_path);
  EXPECT_FALSE(SettingsStore(_path).Has("kept"));
}

// The player keeps his account, whenever the client is killed and however the file is damaged then.
TEST_F(SettingsStoreTest, TheLoginSurvivesKilledClientsAndDamage) {
  const auto silence = Log::Listen([](auto, auto, LogType) {});
  SettingsStore(_path).SetText("login", "x");
  std::mt19937 chance(1);
  for (int i = 0; i < 200; ++i) {
    const pid_t client = fork();
    if (client == 0) {
      if (!std::freopen("/dev/null", "w", stderr)) _exit(2);  // hides the warnings about the damage
      SettingsStore store(_path);
      if (store.GetText("login") != "x") _exit(1);
      for (int change = 0;; ++change) {
        store.SetText("key " + std::to_string(change % 50), std::string(500, 'x'));
        if (change % 20 == 0) store.Save();
      }
    }
    std::this_thread::sleep_for(std::chrono::microseconds(chance() % 8000));
    kill(client, SIGKILL);
    int status = 0;
    waitpid(client, &status, 0);
    ASSERT_TRUE(WIFSIGNALED(status)) << "The login is gone after " << i << " runs";
    std::string text = ReadFile();
    if (text.empty()) continue;  // the last client was killed before it wrote anything
    if (i % 2 == 0) text[chance() % text.size()] ^= 1;
    if (i % 4 == 1) text.resize(chance() % text.size());
    WriteFile(text);
  }
  EXPECT_EQ(SettingsStore(_path).GetText("login"), "x");
}

TEST_F(SettingsStoreTest, TheFileStaysSmall) {
  {
    SettingsStore store(_path);
    store.SetText("kept", "x");
    for (int i = 0; i < 20'000; ++i)
      store.SetInteger("counter", i);
    store.Save();
  }
  EXPECT_LT(fs::file_size(_path), 100'000);
  SettingsStore store(_path);
  EXPECT_EQ(store.GetInteger("counter"), 19'999);
  EXPECT_EQ(store.GetText("kept"), "x");
  store.DeleteAll();
  EXPECT_EQ(fs::file_size(_path), 0);
}

TEST_F(SettingsStoreTest, NothingIsLostWhileAnotherThreadSaves) {
  SettingsStore store(_path);
  {
    const std::jthread job([&](const std::stop_token& stop) {
      while (!stop.stop_requested())
        store.Save();
    });
    for (int i = 0; i < 20'000; ++i)
      store.SetText("key " + std::to_string(i % 10), std::to_string(i));
  }
  const SettingsStore afterACrash(_path);
  for (int i = 0; i < 10; ++i)
    EXPECT_EQ(afterACrash.GetText("key " + std::to_string(i)), std::to_string(19'990 + i));
}

// If the deletion weren't repeated, the old file would log in a player who has already logged out.
TEST_F(SettingsStoreTest, ADeletionIsRepeatedWhenTheDiskWorksAgain) {
  const auto silence = Log::Listen([](auto, auto, LogType) {});
  SettingsStore store(_path);
  store.SetText("login", "x");
  const fs::path obstacle = _path.string() + ".new";
  fs::create_directories(obstacle);
  store.DeleteAll();
  EXPECT_TRUE(SettingsStore(_path).Has("login"));
  fs::remove(obstacle);
  store.Save();
  EXPECT_FALSE(SettingsStore(_path).Has("login"));
}

TEST_F(SettingsStoreTest, WorksWithoutAReadableFile) {
  int warnings = 0;
  const auto log = Log::Listen([&](auto, auto, LogType type) {
    if (type == LogType::Warning) ++warnings;
  });
  SettingsStore(_path).SetText("login", "known");
  fs::remove(_path);
  fs::create_directories(_path);  // a folder is in the place of the file
  SettingsStore store(_path);
  EXPECT_EQ(store.GetText("login"), "known") << "the settings can still be read from the copy";
  store.SetText("a", "x");
  store.SetText("b", "y");
  store.Save();
  EXPECT_EQ(store.GetText("a"), "x");
  EXPECT_EQ(warnings, 1);
  EXPECT_TRUE(fs::is_directory(_path));
}

}  // namespace
}  // namespace Platform
