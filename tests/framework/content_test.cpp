#include <gtest/gtest.h>

#include "tests/support/platform/content_check.h"

namespace {

TEST(Content, AllClassesCanBeCreatedWithTheirDependencies) {
  EXPECT_EQ(FindMissingClasses(), "");
}

}  // namespace
