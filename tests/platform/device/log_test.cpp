#include "platform/device/log.h"

#include <gtest/gtest.h>

#include <atomic>
#include <chrono>
#include <stdexcept>
#include <thread>

#include "platform/device/trace.h"
#include "platform/frame/event.h"

namespace Platform {
namespace {

TEST(LogTest, ListenersReceiveMessagesOfTheirThreads) {
  std::string main, any;
  auto onMain = Log::Listen([&](auto message, auto, LogType) { main += message; });
  const auto onAny = Log::ListenOnAnyThread([&](auto message, auto stack, LogType type) {
    any += message;
    EXPECT_EQ(stack.empty(), type == LogType::Log);
  });
  Log::Info("a");
  std::thread([] { Log::Warning("b"); }).join();
  Log::Error("c");
  onMain.reset();
  Log::Write(LogType::Assert, "d");
  EXPECT_EQ(main, "ac");
  EXPECT_EQ(any, "abcd");
}

TEST(LogTest, ListenersMayLogFailOrUnsubscribe) {
  std::string heard;
  Subscription leaving;
  const auto logging = Log::Listen([&](auto, auto, LogType) { Log::Info("again"); });
  const auto failing = Log::Listen([](auto, auto, LogType) { throw std::runtime_error("x"); });
  leaving = Log::Listen([&](auto, auto, LogType) { leaving.reset(); });
  const auto last = Log::Listen([&](auto message, auto, LogType) { heard.append(message) += ' '; });
  Log::Info("one");
  Log::Info("two");
  EXPECT_EQ(heard, "again one again two ");
}

TEST(LogTest, GuardLogsExceptions) {
  std::string heard;
  const auto log = Log::Listen([&](auto message, auto, LogType type) {
    if (type == LogType::Exception) heard.append(message) += '\n';
  });
  EXPECT_TRUE(Log::Guard([] {}));
  EXPECT_FALSE(Log::Guard([] { throw std::out_of_range("far"); }));
  EXPECT_FALSE(Log::Guard([] { throw 5; }));
  EXPECT_EQ(heard, "out_of_range: far\nint\n");
}

TEST(EventTest, HandlersMayComeAndGoDuringAnEvent) {
  const auto silence = Log::Listen([](auto, auto, LogType) {});
  Event<int> event;
  std::string heard;
  Subscription second, late;
  const auto first = event.Subscribe([&](int value) {
    heard += std::to_string(value);
    second.reset();
    late = event.Subscribe([&](int) { heard += "late"; });
    throw std::runtime_error("x");
  });
  second = event.Subscribe([&](int) { heard += "gone"; });
  const auto third = event.Subscribe([&](int) { heard += "third "; });
  event.Raise(1);
  event.Raise(2);
  EXPECT_EQ(heard, "1third 2third ");
}

TEST(TraceTest, AllListenersReceiveAllLines) {
  struct Lines : TraceListener {
    void Write(std::string_view message) override { Text += message; }
    void WriteLine(std::string_view message) override { Text.append(message) += '\n'; }
    std::string Text;
  };
  const auto first = std::make_shared<Lines>(), second = std::make_shared<Lines>();
  Trace::AddListener(first);
  Trace::AddListener(second);
  Trace::WriteLine("a");
  Trace::RemoveListener(first);
  Trace::Write("b");
  Trace::RemoveListener(second);
  Trace::Write("c");
  EXPECT_EQ(first->Text, "a\n");
  EXPECT_EQ(second->Text, "a\nb");
}

}  // namespace
}  // namespace Platform
