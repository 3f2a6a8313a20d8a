#include "ui/toolkit/lists/rows.h"

#include <gmock/gmock.h>

#include "app/contract/panel_behaviour.h"
#include "app/contract/panel_type.h"
#include "framework/core/kernel/code_statics.h"
#include "platform/content/content.h"
#include "platform/device/host.h"
#include "platform/fields/class_info.h"
#include "platform/ui/canvas.h"
#include "tests/support/paths.h"
#include "tests/support/platform/look_check.h"
#include "tests/support/platform/test_driver.h"
#include "ui/toolkit/buttons/text_button.h"

namespace Brannick::Ui {
namespace {

struct Letter {
  std::string Title;
  std::string Text;
};

// A popup without a layout.
class LettersPopup : public PanelBehaviour {
 public:
  LettersPopup() : PanelBehaviour(PanelType::Tests, {.IsFullScreen = false}) {}

  void Show(std::vector<Letter> letters) {
    _letters->Show(letters, [this](Row& row, const Letter& letter) {
      row.Title(letter.Title).Text(letter.Text).OnTap([this, letter] { Opened = letter.Title; });
    });
  }
  void ClaimAll() { Coins = 100; }
  void Describe(Platform::Fields& fields) override {
    PanelBehaviour::Describe(fields);
    fields(FIELDS(_letters));
    fields.Press("ClaimAll", &LettersPopup::ClaimAll);
  }

  std::string Opened;
  int Coins = 0;

 private:
  Platform::Handle<Rows> _letters;
};
const Platform::Registered<LettersPopup> registered;

TEST(RowsTest, AreFilledByAFunctionInAPopupWithoutALayout) {
  Platform::Runtime runtime;
  Platform::Host::Current().UsePackedFiles(BuildFolder() /
                                           Ostrel::Core::CodeStatics::PackedFolder());
  Platform::TestDriver driver(runtime);
  Platform::GameObject& object =
      Platform::Template::Load("UI/LettersPopup")->Instantiate(&Platform::Canvas::Create());
  auto& popup = *object.Get<LettersPopup>();
  popup.Show({{"Welcome", "with a gift"}, {"News", ""}, {"Thanks", "with a gift"}});
  driver.Advance(1);
  driver.Picture("rows_in_popup.png");
  EXPECT_EQ(FindFlaws(), "");

  EXPECT_TRUE(driver.Tap("Row[1]"));
  EXPECT_EQ(popup.Opened, "News");
  EXPECT_EQ(driver.TextOf("Row[0]/Text"), "with a gift");

  popup.Show({{"Only one", ""}});
  driver.Advance(0.1);
  EXPECT_EQ(driver.TextOf("Row/Title"), "Only one");
  EXPECT_FALSE(driver.IsSeen("Row/Text")) << "the row showed another letter before";
  EXPECT_FALSE(driver.IsSeen("Row[1]"));
  EXPECT_TRUE(driver.Tap("ClaimAll"));
  EXPECT_EQ(popup.Coins, 100);
}

TEST(TextButtonTest, CallsTheOperationAfterWhichItIsNamed) {
  Platform::Runtime runtime;
  Platform::TestDriver driver(runtime);
  Platform::GameObject& object = Platform::ReadObject(R"(
object "Popup" {
  RectTransform { _anchorMin: (0.05, 0.5) _anchorMax: (0.95, 0.5) _sizeDelta: (0, 300) }
  LettersPopup { _letters: none }
  object "Title" { TextSetter { _translationTag: "T_LETTERS" _textFormat: "Letters" } }
  object "ClaimAll" {
    RectTransform { _anchorMin: (0.2, 0.1) _anchorMax: (0.8, 0.35) _sizeDelta: (0, 0) }
    TextButton { _look: Green _tag: "T_CLAIM_ALL" _text: "Claim all" }
  }
})",
                                                      "popup", &Platform::Canvas::Create());
  driver.Advance(1);
  driver.Picture("text_button.png");
  EXPECT_EQ(driver.TextOf("Title"), "Letters");
  EXPECT_EQ(driver.TextOf("ClaimAll"), "Claim all");
  EXPECT_TRUE(driver.Tap("ClaimAll"));
  EXPECT_EQ(object.Get<LettersPopup>()->Coins, 100);
  EXPECT_EQ(FindFlaws(), "");
}

}  // namespace
}  // namespace Brannick::Ui
