/*
 * Feeds loading events to a status display built from a small template and compares the texts it
 * shows for state, percentage and downloaded size.
 */
#include "app/start/loading_status_behaviour.h"

#include <gmock/gmock.h>

#include "platform/content/content.h"
#include "platform/scene/game_object.h"
#include "platform/ui/canvas.h"
#include "tests/support/platform/test_driver.h"

namespace Brannick::App {
namespace {

TEST(LoadingStatusTest, ShowsTheProgress) {
  Platform::Runtime runtime;
  Platform::TestDriver driver(runtime);
  // Only PlayerLogIn has a text in _tags, so the label is expected to be empty for Finished.
  auto& status = *Platform::Template::Read(R"(
object "Status" {
  LoadingStatusBehaviour {
    _labelText: "./Label" _debugText: "./Debug" _percentageText: "./Percentage"
    _downloadedDataText: "./Size" _tags: [{ State: PlayerLogIn Text: "Logging in" }]
  }
  object "Label" { Label {} }
  object "Debug" { Label {} }
  object "Percentage" { Label {} }
  object "Size" { Label {} }
})",
                                           "test")
                      ->Instantiate(&Platform::Canvas::Create())
                      .Get<LoadingStatusBehaviour>();
  driver.Step();

  // An empty optional leaves that value unset in the event.
  struct Case {
    GameLoadingState State;
    std::optional<float> Pct;
    std::optional<int64_t> Downloaded;
    std::optional<int64_t> Total;
    const char* Label;
    const char* Percentage;
    const char* Size;
  };
  using enum GameLoadingState;
  // The percentage is cut off, not rounded: 0.999 gives 99%. Sizes count 1024 bytes to the kB, so
  // 1536 is 1.5 kB, and 1029 shows as 1 kB, without a second part because the total is unset. A
  // progress of 0 shows 0%, while an unset one shows nothing, as does a download of 0 bytes. All
  // cases use the same display, so the last one also checks that earlier texts are cleared.
  for (const Case& each :
       {Case{PlayerLogIn, {}, {}, {}, "Logging in", "", ""},
        Case{Finished, 0.999F, 1536, 3072, "", "99%", "1.5 kB / 3 kB"},
        Case{Finished, 0.0F, 1029, {}, "", "0%", "1 kB"}, Case{Finished, {}, 0, 9, "", "", ""}}) {
    GameLoadingEventArgs args(each.State);
    args.Pct = each.Pct;
    args.DownloadedBytes = each.Downloaded;
    args.TotalBytes = each.Total;
    status.OnLoadingStateChanged(args);
    EXPECT_EQ(driver.TextOf("Status/Label"), each.Label);
    EXPECT_EQ(driver.TextOf("Status/Percentage"), each.Percentage);
    EXPECT_EQ(driver.TextOf("Status/Size"), each.Size);
  }
}

}  // namespace
}  // namespace Brannick::App
