#include <gmock/gmock.h>

#include "platform/content/content.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/canvas.h"
#include "tests/support/platform/test_driver.h"
#include "ui/toolkit/tabs/tabs_view.h"

namespace Brannick::Ui {
namespace {

enum class Page : int32_t { News = 1, Ranking = 4 };
constexpr auto EnumNames(Page) {
  return std::to_array<Base::EnumEntry>({{Page::News, "News"}, {Page::Ranking, "Ranking"}});
}

const Platform::Registered<TabInstanceWithEnum<Page>> registeredTab("PageTab");
const Platform::Registered<TabButtonWithEnum<Page>> registeredButton("PageButton");

TEST(TabsTest, OnlyOneTabIsVisible) {
  Platform::Runtime runtime;
  Platform::TestDriver driver(runtime);
  TabsViewConstant& tabs = *Platform::ReadObject(R"(object "Tabs" {
    TabsViewConstantNoScroll {}
    TabsViewGenericTabSet { _tabs: ["./News" "./Ranking"] }
    TabViewGenericButtonSet { _buttons: ["./NewsButton" "./RankingButton"] }
    object "News" { PageTab { _type: News } }
    object "Ranking" { PageTab { _type: Ranking } }
    object "NewsButton" { PageButton { _type: News } }
    object "RankingButton" { PageButton { _type: Ranking } }
  })",
                                                 "tabs", &Platform::Canvas::Create())
                                .Get<TabsViewConstant>();
  const auto isSeen = [&](Page page) {
    return tabs.FindTab<Page>(static_cast<int>(page))->Object().IsActive();
  };
  EXPECT_TRUE(tabs.TrySwitchingToTabWithEnum(Page::News, true));
  driver.Step();
  EXPECT_TRUE(isSeen(Page::News));
  EXPECT_FALSE(isSeen(Page::Ranking));
  EXPECT_TRUE(driver.Tap("RankingButton"));
  EXPECT_TRUE(isSeen(Page::Ranking));
  EXPECT_FALSE(isSeen(Page::News));
  driver.ExpectError("Could not snap to tab: could not find tab with given index");
  EXPECT_FALSE(tabs.SwitchToTab(2, false));
  EXPECT_TRUE(isSeen(Page::Ranking));
}

}  // namespace
}  // namespace Brannick::Ui
