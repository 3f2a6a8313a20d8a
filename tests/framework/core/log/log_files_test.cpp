/*
 * Writes real log files in a temporary folder made for each test and reads them back, covering
 * line order, encoding, clean-up, process exit and failing disks. StartRun plays one run of the
 * program, and its time in seconds names the file. GetContent on the log also returns lines that
 * were just added, while ReadLogFile reads a path without a log object. The second fixture adds a
 * way to collect warnings, which may come from another thread.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sys/resource.h>

#include <chrono>
#include <csignal>
#include <filesystem>
#include <fstream>
#include <thread>

#include "framework/core/kernel/clocks.h"
#include "framework/core/log/log_file_handle.h"
#include "framework/core/log/log_io.h"
#include "framework/core/log/log_remover.h"
#include "framework/core/threading/concurrent_list.h"
#include "platform/device/log.h"

namespace Ostrel::Core {
namespace {

namespace fs = std::filesystem;
using testing::ElementsAre;
using testing::Optional;
using testing::UnorderedElementsAre;

struct FixedTime : IUnixTimeProvider {
  explicit FixedTime(int64_t seconds) : Seconds(seconds) {}
  int64_t GetUnixTimeSeconds() override { return Seconds; }
  int64_t Seconds;
};

struct FixedPath : ILogPathProvider {
  explicit FixedPath(std::string path) : Path(std::move(path)) {}
  std::string GetPath() override { return Path; }
  std::string Path;
};

class LogFilesTest : public testing::Test {
 protected:
  LogFilesTest() {
    // `mkdtemp` replaces the six X in place, so the name has to be a writable string.
    std::string name = (fs::temp_directory_path() / "logs.XXXXXX").string();
    _root = mkdtemp(name.data());
    // This folder doesn't exist yet, so the log has to create both levels unless WriteFile did so
    // before.
    _folder = _root / "ostrel" / "logs";
  }
  ~LogFilesTest() override { fs::remove_all(_root); }

  std::shared_ptr<LogIO> StartRun(int64_t seconds) {
    return std::make_shared<LogIO>(std::make_shared<FixedPath>(_folder.string()),
                                   std::make_shared<FixedTime>(seconds));
  }
  void WriteFile(const std::string& name, const std::string& text) {
    fs::create_directories(_folder);
    std::ofstream(_folder / name) << text;
  }

  fs::path _root;
  fs::path _folder;
};

TEST_F(LogFilesTest, WritesEveryLineInOrderUpToTheShutdown) {
  const auto log = StartRun(1700000000);
  EXPECT_EQ(log->FullPath(), (_folder / "1700000000.log").string());
  std::string expected;
  for (int i = 0; i < 100'000; ++i) {
    log->Add("line " + std::to_string(i));
    expected += "line " + std::to_string(i) + "\n";
  }
  log->Shutdown();
  // Compared inside EXPECT_TRUE, so a failure doesn't print two texts of about a megabyte each.
  EXPECT_TRUE(ReadLogFile(log->FullPath()) == expected);
  EXPECT_EQ(fs::status(log->FullPath()).permissions(),
            fs::perms::owner_read | fs::perms::owner_write);
}

TEST_F(LogFilesTest, ReplacesInvalidUtf8WithABar) {
  const auto log = StartRun(1);
  // \xC3 lacks its second byte and \xF0\x9F\x98 its fourth. Each cut sequence becomes one bar, not
  // one bar per byte.
  log->Add("cut: \xC3, \xF0\x9F\x98");
  log->Add("whole: \xC3\xA4, \xF0\x9F\x98\x80");
  EXPECT_THAT(log->GetContent(log->FullPath()),
              Optional(std::string("cut: |, |\nwhole: \xC3\xA4, \xF0\x9F\x98\x80\n")));
}

TEST_F(LogFilesTest, RunsOfTheSameSecondShareAFile) {
  // The same second gives the same file name, so both objects append to one file.
  const auto first = StartRun(1), second = StartRun(1);
  first->Add("first");
  first->Shutdown();
  second->Add("second");
  // The first run has already shut down, but its line is still written in order because the second
  // keeps the file in use.
  first->Add("first again");
  second->Shutdown();
  // After the last shutdown, no log is registered under this path. A line added later is
  // nevertheless in the file when Add returns, without another shutdown.
  EXPECT_EQ(LogIO::Get(first->FullPath()), nullptr);
  EXPECT_THAT(ReadLogFile(first->FullPath()),
              Optional(std::string("first\nsecond\nfirst again\n")));
  first->Add("late");
  EXPECT_THAT(ReadLogFile(first->FullPath()),
              Optional(std::string("first\nsecond\nfirst again\nlate\n")));
}

TEST_F(LogFilesTest, ReadsTheLogsOfOtherRuns) {
  WriteFile("5.log", "old\n");
  const auto log = StartRun(6);
  log->Add("new");
  EXPECT_THAT(log->GetContent(log->FullPath()), Optional(std::string("new\n")));
  EXPECT_THAT(log->GetContent((_folder / "5.log").string()), Optional(std::string("old\n")));
  // A missing file, a folder and an empty path all give no value, which differs from the empty
  // text of an empty file.
  EXPECT_EQ(log->GetContent((_folder / "4.log").string()), std::nullopt);
  EXPECT_EQ(log->GetContent(_folder.string()), std::nullopt);
  EXPECT_EQ(log->GetContent(""), std::nullopt);
  EXPECT_THAT(log->GetLogsAbsolutePaths(),
              UnorderedElementsAre((_folder / "5.log").string(), log->FullPath()));
}

TEST_F(LogFilesTest, RemovesTheOldestFilesButNeverItsOwn) {
  for (const char* name : {"1.log", "2.log", "3.log", "4.log", "5.txt"})
    WriteFile(name, "");
  const auto log = StartRun(0);
  log->Add("now");
  log->Shutdown();
  LogRemover remover(log);
  // The run's own file isn't counted. The other five fit a limit of 5; with a limit of 3, two of
  // them go, 1.log and 2.log.
  EXPECT_EQ(remover.CleanUp(5), 0);
  EXPECT_EQ(remover.CleanUp(3), 2);
  EXPECT_THAT(log->GetLogsAbsolutePaths(),
              UnorderedElementsAre(log->FullPath(), (_folder / "3.log").string(),
                                   (_folder / "4.log").string(), (_folder / "5.txt").string()));
  // A negative limit removes the three other files that are left and still spares the run's own.
  EXPECT_EQ(remover.CleanUp(-1), 3);
}

// EXPECT_EXIT starts the test program again, which finds the folder in its environment.
TEST_F(LogFilesTest, NoLineIsLostWhenTheProcessEnds) {
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  // The final 0 keeps a value that is already set. The restarted process has a different
  // `_folder`, but it inherits the variable and so writes where the first process will look.
  setenv("TEST_LOG_FOLDER", _folder.c_str(), 0);
  const FixedPath folder(std::getenv("TEST_LOG_FOLDER"));
  EXPECT_EXIT(
      {
        const auto log = std::make_shared<LogIO>(std::make_shared<FixedPath>(folder),
                                                 std::make_shared<FixedTime>(1));
        std::thread([log] { std::this_thread::sleep_for(std::chrono::hours(1)); }).detach();
        for (int i = 0; i < 1000; ++i)
          log->Add("line");
        // Removes the folder that the fixture created in this death test's process.
        fs::remove_all(_root);
        std::exit(0);
      },
      testing::ExitedWithCode(0), "");
  unsetenv("TEST_LOG_FOLDER");
  // 1000 lines of "line" and a line break make 5 bytes each.
  EXPECT_EQ(ReadLogFile(folder.Path + "/1.log").value_or("").size(), 5000u);
}

class LogFaultsTest : public LogFilesTest {
 protected:
  // Returns the warnings that the call causes. Waits for at least one, which may come from the
  // thread that writes the file.
  template <class Call>
  std::vector<std::string> WarningsOf(Call call) {
    // The listener has its own reference to the list. The list is never emptied, so a second call
    // in one test would also return the earlier warnings.
    const auto log = Platform::Log::ListenOnAnyThread(
        [warnings = _warnings](std::string_view message, std::string_view, Platform::LogType) {
          warnings->Add(std::string(message));
        });
    call();
    AwaitWarning();
    return _warnings->Clone();
  }
  void AwaitWarning() const {
    // Gives up after 20 seconds, so a missing warning fails the test instead of hanging it.
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    while (_warnings->Count() == 0 && std::chrono::steady_clock::now() < end)
      std::this_thread::yield();
  }

 private:
  const std::shared_ptr<Threading::ConcurrentList<std::string>> _warnings =
      std::make_shared<Threading::ConcurrentList<std::string>>();
};

// Limits the size of files, to simulate a full disk.
class FullDisk {
 public:
  // Writing past the limit raises SIGXFSZ, which would end the process. With the signal ignored,
  // the write fails with "File too large" instead.
  explicit FullDisk(rlim_t size) : _signal(std::signal(SIGXFSZ, SIG_IGN)) {
    getrlimit(RLIMIT_FSIZE, &_before);
    // Lowers the soft limit alone. The hard limit stays, since an ordinary process couldn't raise
    // it again in the destructor.
    const rlimit limit{size, _before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &limit);
  }
  ~FullDisk() {
    setrlimit(RLIMIT_FSIZE, &_before);
    std::signal(SIGXFSZ, _signal);
  }

 private:
  void (*_signal)(int);
  rlimit _before;
};

TEST_F(LogFaultsTest, AFullDiskIsReportedOnceAndLeavesNoIncompleteLines) {
  const auto log = StartRun(1);
  const auto write = [&](const char* line) {
    log->Add(line);
    return log->GetContent(log->FullPath());
  };
  EXPECT_THAT(WarningsOf([&] {
                // "first" with its line break takes 6 of the 10 bytes. "second" needs 7 more, so
                // it may be written in part, and that part must not stay in the file. "third"
                // doesn't fit either but causes no second warning.
                const FullDisk disk(10);
                write("first");
                EXPECT_THAT(write("second"), Optional(std::string("first\n")));
                write("third");
              }),
              ElementsAre("Cannot write the log file " + log->FullPath() + ": File too large"));
  // The limit ended with the lambda, so the same log can write again.
  EXPECT_THAT(write("fourth"), Optional(std::string("first\nfourth\n")));
}

TEST_F(LogFaultsTest, ADeletedFolderIsReportedOnceAndCreatedAgain) {
  const auto log = StartRun(1);
  const std::string path = log->FullPath();
  const auto write = [&](const char* line) {
    log->Add(line);
    return log->GetContent(path);
  };
  EXPECT_THAT(WarningsOf([&] {
                write("lost");
                fs::remove_all(_folder);
                EXPECT_THAT(write("kept"), Optional(std::string("kept\n")));
                // Makes sure that the missing folder is reported before the next fault begins. The
                // expected list then shows that the second fault adds no warning.
                AwaitWarning();
                fs::remove_all(_folder);
                // A plain file under the folder's name prevents the folder from being created, so
                // the next line is lost.
                std::ofstream(_folder) << "in the way";
                EXPECT_EQ(write("dropped"), std::nullopt);
              }),
              ElementsAre("Cannot write the log file " + path + ": No such file or directory"));
}

}  // namespace
}  // namespace Ostrel::Core
