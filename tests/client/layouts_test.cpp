// What is wrong with a layout shows here, not when a player opens the screen.
#include <gtest/gtest.h>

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
void ReadAndExit(const PackedFiles& files, const std::string& file) {
  const Runtime runtime;
  Host::Current().UsePackedFiles(files.Folder());
  try {
    Scene scene(file);
    ReadScene(files.ReadText(file), file, scene);
  } catch (const std::exception& error) {
    std::fputs(error.what(), stderr);
    std::_Exit(1);
  }
  std::_Exit(0);
}

// Each in a process that has done nothing else, for what one layout makes known would help others.
TEST(Layouts, PackedOnesCanBeRead) {
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  const PackedFiles files(BuildFolder() / "packed");
  size_t count = 0;
  for (const char* const folder : {"scenes", "templates"}) {
    for (const std::string& file : files.List(folder)) {
      EXPECT_EXIT(ReadAndExit(files, file), testing::ExitedWithCode(0), "") << file;
      ++count;
    }
  }
  EXPECT_GT(count, 0U);
}

}  // namespace
}  // namespace Platform
