#include "tests/support/platform/sheets.h"

#include <cstdlib>
#include <fstream>

#include "platform/device/host.h"
#include "platform/frame/runtime.h"
#include "platform/picture/screen_picture.h"
#include "platform/scene/game_object.h"
#include "platform/ui/label.h"
#include "tests/support/platform/look_check.h"

namespace Platform {
namespace {

struct Look {
  const char* Name;
  int Width;
  int Height;
  bool IsGerman;
};
constexpr Look kLooks[] = {{"1_phone", 540, 1170, false},
                           {"2_phone_german", 540, 1170, true},
                           {"3_small", 360, 640, false},
                           {"4_small_german", 360, 640, true},
                           {"5_wide", 1920, 1080, false}};

// No time passes meanwhile, so that the test goes on where it was.
void Settle(Runtime& runtime) {
  for (int i = 0; i < 8; ++i)
    runtime.Step(0);
}

// On a canvas that is 640 wide.
std::string FindSmallLetters(const Runtime& runtime) {
  constexpr float kSmallest = 12.5F;
  std::string found;
  for (const Label* const label : runtime.FindAll<Label>()) {
    if (label->ShownColor().A < 0.05F || label->CharacterCount() == 0) continue;
    const Vector3 line = label->Transform().ToWorld({0, 1}) - label->Transform().ToWorld({0, 0});
    const float size = label->Characters().front().Item.Size * line.Y;
    if (size > 0 && size < kSmallest) {
      found += label->Object().Path() + " has small letters: " + label->ShownText() + '\n';
    }
  }
  return found;
}

}  // namespace

std::function<bool(bool isGerman)>& LanguageSwitch() {
  static std::function<bool(bool isGerman)> change;
  return change;
}

bool DrawsSheets() {
  return std::getenv("SHEETS") != nullptr;
}

void DrawSheet(Runtime& runtime, const std::filesystem::path& folder) {
  std::filesystem::create_directories(folder);
  std::ofstream flaws(folder / "flaws.txt");
  Screen& screen = Host::Current().Device().Screen;
  const Screen before = screen;
  const bool wasGerman = LanguageSwitch() && LanguageSwitch()(false);
  for (const Look& look : kLooks) {
    screen.Resize(look.Width, look.Height);
    if (LanguageSwitch()) LanguageSwitch()(look.IsGerman);
    Settle(runtime);
    ScreenPicture::Current().Save(folder / (std::string(look.Name) + ".png"));
    const std::string found = FindFlaws() + FindSmallLetters(runtime);
    if (!found.empty()) flaws << look.Name << ":\n" << found;
  }
  screen = before;
  if (LanguageSwitch()) LanguageSwitch()(wasGerman);
  Settle(runtime);
}

}  // namespace Platform
