/*
 * Checks that the user's information names one moment twice, in the device's local time and in
 * UTC.
 */
#include "services/support/mail_composer.h"

#include <gmock/gmock.h>

#include "platform/device/host.h"
#include "tests/support/app/screen_test.h"

namespace Brannick {
namespace {

class MailComposerTest : public ScreenTest {};

TEST_F(MailComposerTest, ContainsTheLocalTimeAndUtc) {
  constexpr auto summerTime = std::chrono::hours(2);
  Platform::ManualClock& clock = Platform::Host::Current().ManualClock();
  // This is 09:46:40 UTC on 3 July 2024, so two hours of offset give 11:46:40.
  clock.SetNow(Platform::Clock::Moment(std::chrono::seconds(1'720'000'000)));
  clock.SetLocalOffset(summerTime);
  EXPECT_THAT(MailComposer::UserInfo(Services),
              testing::HasSubstr("\nTime: 07/03/2024 11:46:40\n"
                                 "Time UTC: 07/03/2024 09:46:40\n"));
}

}  // namespace
}  // namespace Brannick
