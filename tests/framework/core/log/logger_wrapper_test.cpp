/*
 * Puts one tagging wrapper around another and checks the lines that reach the recording logger.
 * The HTTP wrapper adds its tag first and passes the text to the NET wrapper, whose tag therefore
 * ends up in front.
 */
#include <gtest/gtest.h>

#include "tests/support/framework/recording_logger.h"

namespace Ostrel::Core {
namespace {

TEST(OstrelLoggerWrapperTest, PutsItsTagBeforeEachText) {
  const auto logger = std::make_shared<RecordingLogger>();
  OstrelLoggerWrapper inner(std::make_shared<OstrelLoggerWrapper>(logger, "NET"), "HTTP");
  inner.Info("sent");
  inner.Warning("slow", {"2 s"});
  inner.Error("lost");
  // An exception and its additional lines pass through both wrappers without a tag.
  inner.Exception(std::make_exception_ptr(std::runtime_error("broken")), {"twice"});
  EXPECT_EQ(logger->TakeLines(),
            (IOstrelLogger::Lines{"Info: [NET] [HTTP] sent", "Warning: [NET] [HTTP] slow | 2 s",
                                  "Error: [NET] [HTTP] lost", "Exception: broken | twice"}));
  // Without a logger behind it, the wrapper accepts the call and drops the text.
  OstrelLoggerWrapper(nullptr, "NET").Error("to nobody");
}

}  // namespace
}  // namespace Ostrel::Core
