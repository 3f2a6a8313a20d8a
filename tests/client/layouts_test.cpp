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

TEST(Layouts, PackedOnesCanBeRead) {
  const Runtime runtime;
  Host::Current().UsePackedFiles(BuildFolder() / "packed");
  const PackedFiles& files = Host::Current().Packed();
  size_t count = 0;
  for (const char* const folder : {"scenes", "templates"}) {
    for (const std::string& file : files.List(folder)) {
      Scene scene(file);
      EXPECT_NO_THROW(ReadScene(files.ReadText(file), file, scene)) << file;
      ++count;
    }
  }
  EXPECT_GT(count, 0U);
}

}  // namespace
}  // namespace Platform
