/*
 * Checks the text of log lines and where they go: to the file writer, to the subscribers of
 * LogMessageEvent or to the platform's console. The fixture records each destination in a list of
 * its own, so a test can see which of them received a line. A fixed clock supplies the seconds at
 * the start of each line. Whether a dispatcher is set and whether verbose mode is on decide
 * between subscribers and console.
 */
#include "framework/core/log/ostrel_logger.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "framework/core/kernel/clocks.h"
#include "framework/core/kernel/dispatcher.h"
#include "platform/device/log.h"
#include "platform/frame/runtime.h"
#include "platform/scene/transform.h"

namespace Ostrel::Core {
namespace {

using testing::ElementsAre;
using testing::MatchesRegex;
using testing::StartsWith;

struct FixedClock : ITimestampGenerator {
  double GetMillisecondsFromStartupDouble() override { return Seconds * 1000; }
  double GetSecondsFromStartup() override { return Seconds; }
  double Seconds = 1.5;
};

struct WrittenLines : ILogWriter {
  void Add(std::string_view message) override { Lines.emplace_back(message); }
  void Shutdown() override { IsShutDown = true; }
  std::vector<std::string> Lines;
  bool IsShutDown = false;
};

class OstrelLoggerTest : public testing::Test {
 protected:
  // Drops the line with the date that the logger wrote when it was constructed. The fields are
  // already initialized when this body runs.
  OstrelLoggerTest() { _log->Lines.clear(); }

  const std::shared_ptr<FixedClock> _clock = std::make_shared<FixedClock>();
  const std::shared_ptr<WrittenLines> _log = std::make_shared<WrittenLines>();
  std::shared_ptr<OstrelLogger> _logger = std::make_shared<OstrelLogger>(_clock, _log, nullptr);
  std::vector<std::string> _heard;
  // Declared after the list that it fills, so the subscription ends before the list is destroyed.
  // The same holds for the console below.
  const Base::Subscription _listening = _logger->LogMessageEvent.Subscribe(
      [this](const GLogMessageArgs& args) { _heard.emplace_back(args.FormattedMessage); });
  std::vector<std::string> _printed;
  const Platform::Subscription _console = Platform::Log::ListenOnAnyThread(
      [this](std::string_view message, std::string_view, Platform::LogType) {
        _printed.emplace_back(message);
      });
};

TEST(OstrelLogger, BeginsWithTheDateAndClosesItsFile) {
  const auto log = std::make_shared<WrittenLines>();
  // The logger is destroyed at the end of this statement, which is what shuts the writer down.
  std::make_shared<OstrelLogger>(std::make_shared<FixedClock>(), log, nullptr);
  // The dots match any character, so the shape of the date is checked but not its value.
  EXPECT_THAT(log->Lines, ElementsAre(MatchesRegex("LOG ../../.... ..:..:..")));
  EXPECT_TRUE(log->IsShutDown);
}

TEST(OstrelLogger, FormatsSecondsPriorityAndMessage) {
  // Seconds have at most 15 significant digits: 0.1 + 0.2 is slightly more than 0.3 but prints as
  // 0.3, and 123456.123456789123 keeps nine decimals. Below 0.0001 the exponent form begins, as in
  // 5.2E-05. Info, Debug and Trace add no tag.
  const struct {
    double Seconds;
    Core::Priority Priority;
    std::string Line;
  } cases[] = {
      {1.5, Priority::Info, "[1.5] x"},
      {1.5, Priority::Warning, "[1.5] [WARNING] x"},
      {0, Priority::Error, "[0] [ERROR] x"},
      {12, Priority::Exception, "[12] [EXCEPTION] x"},
      {0.000052, Priority::Info, "[5.2E-05] x"},
      {0.0001, Priority::Info, "[0.0001] x"},
      {3600.123456789, Priority::Info, "[3600.123456789] x"},
      {0.1 + 0.2, Priority::Debug, "[0.3] x"},
      {123456.123456789123, Priority::Trace, "[123456.123456789] x"},
  };
  FixedClock clock;
  for (const auto& [seconds, priority, line] : cases) {
    clock.Seconds = seconds;
    EXPECT_EQ(OstrelLogger::FormatMessage(priority, "x", clock), line);
  }
  // Compares the formatting with that of printf over 18 powers of ten, once with a raw value and
  // once rounded to nine decimals, where trailing zeros have to disappear.
  for (double any = 1e-9; any < 1e9; any *= 1.37) {
    for (const double seconds : {any, std::round(any * 1e9) / 1e9}) {
      clock.Seconds = seconds;
      char expected[32];
      std::snprintf(expected, sizeof(expected), "[%.15G] ", seconds);
      EXPECT_EQ(OstrelLogger::FormatMessage(Priority::Info, "", clock), expected);
    }
  }
}

TEST_F(OstrelLoggerTest, EachLineIsEitherPrintedOrSentToListeners) {
  // No dispatcher is set yet, so nothing is printed, and the subscribers get the same lines as the
  // file.
  _logger->Error("early");
  EXPECT_THAT(_heard, ElementsAre(StartsWith("[1.5] Stacktrace:\n"), "[1.5] [ERROR] early"));
  EXPECT_THAT(_printed, ElementsAre());
  EXPECT_EQ(_log->Lines, _heard);

  _heard.clear();
  _logger->SetDispatcher(std::make_shared<Threading::DispatcherMock>());
  // Outside verbose mode, the info and the warning's stack trace go to the subscribers, while the
  // warning itself is printed. The printed text has neither seconds nor tag.
  _logger->IsVerboseMode = false;
  _logger->Info("quiet");
  _logger->Warning("loud");
  EXPECT_THAT(_heard, ElementsAre("[1.5] quiet", StartsWith("[1.5] Stacktrace:")));
  EXPECT_THAT(_printed, ElementsAre("loud"));

  _logger->IsVerboseMode = true;
  _logger->Info("told");
  // Still the two lines from before: in verbose mode the info is printed and no longer sent to the
  // subscribers.
  EXPECT_EQ(_heard.size(), 2u);
  EXPECT_THAT(_printed, ElementsAre("loud", "told"));
}

TEST_F(OstrelLoggerTest, AdditionalLinesComeBeforeAWarning) {
  // The order in the file is the additional lines, the stack trace and then the warning, so the
  // message itself comes last.
  _logger->Warning("careful", {"one", "two"});
  EXPECT_THAT(_log->Lines,
              ElementsAre("[1.5] WARNING INFO: one", "[1.5] WARNING INFO: two",
                          StartsWith("[1.5] Stacktrace:\n"), "[1.5] [WARNING] careful"));
}

TEST_F(OstrelLoggerTest, LogsWhereTheContextIsInTheScene) {
  const Platform::Runtime runtime;
  auto& root = Platform::GameObject::Create("Root");
  auto& leaf = Platform::GameObject::Create("Leaf", &Platform::GameObject::Create("Child", &root));
  // The context is a component, and its line names the path from the topmost object down to it,
  // joined with dots. It comes before the message.
  _logger->Info("here", &leaf.Transform());
  EXPECT_THAT(_log->Lines, ElementsAre("[1.5] Context: Root.Child.Leaf", "[1.5] here"));
  EXPECT_EQ(OstrelLogger::GetHierarchy(&root), "Root");
  EXPECT_EQ(OstrelLogger::GetHierarchy(nullptr), "");
}

TEST_F(OstrelLoggerTest, AnExceptionFollowsADollarSign) {
  // The type is written without its namespace, and the exception's own text follows it.
  _logger->Exception(std::make_exception_ptr(std::out_of_range("too far")));
  EXPECT_THAT(_log->Lines, ElementsAre(StartsWith("[1.5] Stacktrace:\n"),
                                       "[1.5] [EXCEPTION] $out_of_range: too far"));
}

}  // namespace
}  // namespace Ostrel::Core
