// What is wrong with a layout shows here, not when a player opens the screen.
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include "platform/content/content.h"
#include "platform/device/host.h"
#include "tests/support/paths.h"
#include "tests/support/platform/content_check.h"

namespace Platform {
namespace {

TEST(Layouts, AllClassesCanBeMadeWithWhatTheyNeed) {
  EXPECT_EQ(FindMissingClasses(), "");
}

// Ends the process, with zero if all went well.
[[noreturn]] void ReadAndExit(const PackedFiles& files, const std::string& file) {
  const Runtime runtime;
  Host::Current().UsePackedFiles(files.Folder());
  try {
    Scene scene(file);
    ReadScene(files.ReadText(file), file, scene);
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s: %s\n", file.c_str(), error.what());
    std::_Exit(1);
  }
  std::_Exit(0);
}

// Each in a process that has read no other, for what one layout makes known would help others.
void ReadEachAndExit(const PackedFiles& files) {
  int count = 0;
  int unread = 0;
  for (const char* const folder : {"scenes", "templates"}) {
    for (const std::string& file : files.List(folder)) {
      const pid_t reader = fork();
      if (reader == 0) ReadAndExit(files, file);
      int status = 1;
      const bool isOver = reader > 0 && waitpid(reader, &status, 0) == reader;
      if (!isOver || status != 0) ++unread;
      ++count;
    }
  }
  std::_Exit(count > 0 && unread == 0 ? 0 : 1);
}

// A new process forks the readers: this one has run other tests already.
TEST(Layouts, PackedOnesCanBeRead) {
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  const PackedFiles files(BuildFolder() / "packed");
  EXPECT_EXIT(ReadEachAndExit(files), testing::ExitedWithCode(0), "");
}

}  // namespace
}  // namespace Platform
