// Ends a test that takes too long, for example because it waits for something that never comes.
#include <gtest/gtest.h>
#include <unistd.h>

namespace {

constexpr unsigned kLongestTest = 20 * 60;  // seconds, on a busy machine

class TimeLimit : public testing::EmptyTestEventListener {
  void OnTestStart(const testing::TestInfo&) override { alarm(kLongestTest); }
  void OnTestEnd(const testing::TestInfo&) override { alarm(0); }
};

[[maybe_unused]] const bool hasLimit = [] {
  testing::UnitTest::GetInstance()->listeners().Append(new TimeLimit);  // gtest owns it
  return true;
}();

}  // namespace
