/*
 * Drives the developer tools in an app with a prepared server: the fixture logs a player in and
 * sets the server's answers before each test. Drafts and reports are tested by direct calls, the
 * panels by tapping controls through their paths. `RunUntilIdle` has to follow a tap before the
 * visible panels are checked, because the screens change only while the app runs.
 */
#include <gmock/gmock.h>
#include <zip.h>

#include "app/contract/panel_type.h"
#include "data/tables/player/server_state.h"
#include "development/bug_reporter.h"
#include "development/static_data_drafts.h"
#include "framework/services/storage/file_storage.h"
#include "tests/support/app/screen_test.h"

using namespace Brannick;
using namespace Brannick::Development;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {

class DeveloperToolsTest : public ScreenTest {
 protected:
  DeveloperToolsTest() {
    LogIn("{Id: 7, Name: \"Marla\", NoCampaign: 3}");
    Server.On("api/idle/preview");
    Server.On("api/player/console");
    Server.On("unlogged/getdrafts", {AnsweringCommunicator::Written<Tables::VersionedDrafts>(
                                        "{Drafts: [\"heroes\", \"events\"]}")});
  }
};

TEST_F(DeveloperToolsTest, OnlyDraftsOfTheServerCanBeSubscribedTo) {
  StaticDataDrafts drafts(Services);
  EXPECT_FALSE(drafts.Subscribe("heroes")) << "the list of drafts isn't loaded yet";
  // Only sends the request. The list arrives with `AnswerAll`, and until then no draft can be
  // subscribed to.
  drafts.Download([] {});
  Server.AnswerAll();
  EXPECT_TRUE(drafts.Subscribe("heroes"));
  EXPECT_FALSE(drafts.Subscribe("gone"));
  EXPECT_TRUE(drafts.Subscribed().contains("heroes"));
  EXPECT_TRUE(drafts.Unsubscribe("heroes"));
  EXPECT_FALSE(drafts.Unsubscribe("heroes"));
}

TEST_F(DeveloperToolsTest, ReportsContainTheNewestLogs) {
  // The files are saved out of order, so the result shows that the names decide which logs are the
  // newest. The two with the highest names are returned, the older one first.
  for (const char* const name : {"3", "1", "2"})
    Services.FileStorage()->SaveFile(std::string("ostrel/logs/") + name, std::string(name) + "\n");
  EXPECT_THAT(BugReporter(Services).GetLogs(2), ElementsAre("2\n", "3\n"));

  std::string bytes = BugReporter::Compress({{"log.txt", "lines"}, {"battle/moves", "{}"}});
  zip_error_t error;
  // libzip reads directly from `bytes` and doesn't copy or free it (the 0 above), so the string
  // must outlive the archive.
  zip_t* const archive = zip_open_from_source(
      zip_source_buffer_create(bytes.data(), bytes.size(), 0, &error), ZIP_RDONLY, &error);
  ASSERT_NE(archive, nullptr);
  EXPECT_EQ(zip_get_num_entries(archive, 0), 2);
  std::string text(5, ' ');
  zip_file_t* const file = zip_fopen(archive, "log.txt", 0);
  EXPECT_EQ(zip_fread(file, text.data(), text.size()), 5);
  EXPECT_EQ(text, "lines");
  zip_fclose(file);
  // Closes the archive without writing anything back, and frees the source with it.
  zip_discard(archive);
}

TEST_F(DeveloperToolsTest, AReportNeedsATitleAndThenAName) {
  BugReporter(Services).ShowBugReporterWindow();
  EXPECT_TRUE(Driver.RunUntilIdle());
  Driver.Picture("bug_reporter.png");
  EXPECT_TRUE(Screens().IsVisible(PanelType::BugReporter));
  EXPECT_TRUE(Driver.Tap("BugReporterPanel/Sending/Buttons/Send"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_TRUE(Screens().IsVisible(PanelType::BugReporter)) << "a report without a title isn't sent";
  EXPECT_TRUE(Driver.Tap("BugReporterPanel/Sending/Buttons/Cancel"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_FALSE(Screens().IsVisible(PanelType::BugReporter));
}

TEST_F(DeveloperToolsTest, TheConsoleOpensByTapAndRunsOptions) {
  // Drops the lines logged so far, so that the check below sees only what opening the window logs.
  Logger->TakeLines();
  EXPECT_TRUE(Driver.Tap("DeveloperTools/Open"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  Driver.Picture("developer_tools.png");
  EXPECT_THAT(Logger->TakeLines(), Not(Contains(HasSubstr("empty translation tag"))));
  // The row is tapped by its index, so the test stops here if another option has taken that place.
  ASSERT_EQ(Driver.TextOf("DeveloperTools/Row[2]/Title"), "Reload");
  EXPECT_TRUE(Driver.Tap("DeveloperTools/Row[2]"));
  EXPECT_THAT(Application.Reloads, ElementsAre(" (forced)"));
  // A second tap on the same button closes the window again.
  EXPECT_TRUE(Driver.Tap("DeveloperTools/Open"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_FALSE(Driver.IsSeen("DeveloperTools/Window"));
}

}  // namespace
