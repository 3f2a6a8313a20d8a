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

class TabbedScreen : public SceneObject {
 public:
  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields.TabsOf<TabInstanceWithEnum<Page>, TabButtonWithEnum<Page>>({Page::News, Page::Ranking},
                                                                      FIELDS(Tabs));
  }
  Platform::Handle<TabsViewConstantNoScroll> Tabs;
};
const Platform::Registered<TabInstanceWithEnum<Page>, TabButtonWithEnum<Page>, TabbedScreen>
    registered;

TEST(TabsTest, OnlyOneTabIsVisible) {
  Platform::Runtime runtime;
  Platform::TestDriver driver(runtime);
  TabsViewConstant& tabs = *Platform::Template::Load("UI/TabbedScreen")
                                ->Instantiate(&Platform::Canvas::Create())
                                .Get<TabbedScreen>()
                                ->Tabs;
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
