/*
 * Checks where log lines end up. Messages given to `GLog` go to the logger that was set, or to the
 * platform's console once that logger is gone, while lines collected by `LogsComposer` reach the
 * logger as one entry. Both tests install a `RecordingLogger` and read back what it received.
 */
#include "services/log/glog.h"

#include <gmock/gmock.h>

#include "base/format.h"
#include "platform/device/log.h"
#include "services/log/logs_composer.h"
#include "tests/support/framework/recording_logger.h"

namespace Brannick {
namespace {

using testing::ElementsAre;

TEST(GLog, WritesToTheConsoleWhileThereIsNoLogger) {
  std::vector<std::string> console;
  const auto listening =
      Platform::Log::Listen([&](auto message, auto, auto) { console.emplace_back(message); });

  auto logger = std::make_shared<Ostrel::Core::RecordingLogger>();
  GLog::SetLogger(logger);
  GLog::Warning("late", {"by 3 s"});
  EXPECT_THAT(logger->TakeLines(), ElementsAre("Warning: late | by 3 s"));
  EXPECT_THAT(console, ElementsAre());

  // `GLog` must not keep the logger alive: once the test gives up its pointer, the same warning
  // has to appear on the console.
  logger = nullptr;
  GLog::Warning("late", {"by 3 s"});
  EXPECT_THAT(console, ElementsAre("[<none>] WARNING INFO: by 3 s", "[<none>] late"));
}

TEST(LogsComposer, WritesTheNewestLinesAsOneBlock) {
  using enum LogsComposer::LogsBatchName;
  const auto logger = std::make_shared<Ostrel::Core::RecordingLogger>();
  GLog::SetLogger(logger);

  for (int i = 1; i <= 101; ++i)
    LogsComposer::AddToBatch(NeverLoadingOffers, Base::Format("line {0}", i));
  LogsComposer::AddToBatch(NeverLoadingOffers, "shop", "PLAYER_ACTIONS");
  LogsComposer::LogBatch(NeverLoadingOffers);

  const auto lines = logger->TakeLines();
  ASSERT_EQ(lines.size(), 1U);
  EXPECT_TRUE(lines[0].starts_with("Info: [0] - line 4\n")) << lines[0];
  EXPECT_TRUE(
      lines[0].ends_with("\n[0]:[PLAYER_ACTIONS] - shop\n"
                         "[0]:[LOGS_COMPOSER] - Logged batch: NeverLoadingOffers"))
      << lines[0];
}

}  // namespace
}  // namespace Brannick
