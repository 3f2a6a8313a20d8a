#include "ui/toolkit/lists/hero_filters.h"

#include <gmock/gmock.h>

#include "platform/content/content.h"
#include "platform/ui/canvas.h"

namespace Brannick::Ui {
namespace {

// Records the selected colours whenever the player changes them.
class FilterListener : public Base::Living {
 public:
  explicit FilterListener(ColorFilter& filter) : _filter(filter) {
    filter.SelectedFiltersChangedEvent.SubscribeOnceAsWeak({this, &FilterListener::OnChanged});
  }
  std::vector<std::string> Heard;

 private:
  void OnChanged(const Ostrel::Core::EventArgs&) {
    std::string colors;
    for (const auto& chip : _filter.Selected())
      colors += std::string(Base::EnumText(chip->Color)) + ' ';
    Heard.push_back(colors);
  }
  ColorFilter& _filter;
};

TEST(ColorFilterTest, TheLastColorStaysSelectedIfOneIsRequired) {
  Platform::Runtime runtime;
  auto& filter = *Platform::ReadObject(R"(
    object "Colors" { ColorFilter { _alwaysOneMustBeSelected: true } })",
                                       "test", &Platform::Canvas::Create())
                      .Get<ColorFilter>();
  filter.Spawn();
  const auto chips =
      filter.Object().GetAllInChildren<ColorFilterSlotSelectableGridCollectionSlot>();
  ASSERT_EQ(chips.size(), 6U) << "all, and each of the five";
  FilterListener listener(filter);
  for (const int chip : {1, 1, 2, 1, 2})
    chips[chip]->OnClickToSelect();
  EXPECT_THAT(listener.Heard, testing::ElementsAre("Red ", "Red Green ", "Green "));
  EXPECT_EQ(chips[2]->CurrentSelectedState(), SelectedState::Selected);
  filter.Spawn();
  EXPECT_EQ(filter.Selected().size(), 1U) << "the choice outlives new chips";
}

TEST(ColorFilterTest, ALayoutCanAllowOnlyOneColor) {
  Platform::Runtime runtime;
  auto& filter = *Platform::ReadObject(R"(
    object "Colors" {
      ColorFilter { _filter: "./Chips" }
      object "Chips" {
        ColorFilterSlotGridCollection {}
        ColorFilterSlotSelectableGridCollectionExtension { _multipleSelection: false }
      }
    })",
                                       "test", &Platform::Canvas::Create())
                      .Get<ColorFilter>();
  filter.Spawn();
  const auto chips =
      filter.Object().GetAllInChildren<ColorFilterSlotSelectableGridCollectionSlot>();
  chips[1]->OnClickToSelect();
  chips[2]->OnClickToSelect();
  ASSERT_EQ(filter.Selected().size(), 1U);
  EXPECT_EQ(filter.Selected()[0]->Color, Tables::HeroColor::Green);
}

}  // namespace
}  // namespace Brannick::Ui
