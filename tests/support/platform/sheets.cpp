/*
 * Judges and draws the current screen in several sizes and languages, by changing the global
 * screen and language and putting both back at the end. After each change, Settle has to run
 * before the screen is judged, otherwise the old layout would be examined. The list of languages
 * and the function that switches between them are shared state that can be replaced: at first, the
 * list is empty and the switch changes nothing.
 */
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
  bool IsEnglish;
};
// The order matters: DrawSheet checks all languages in the size of the first entry, 540 x 1170.
constexpr Look kLooks[] = {{"1_phone", 540, 1170, true},
                           {"2_phone_translated", 540, 1170, false},
                           {"3_small", 360, 640, true},
                           {"4_small_translated", 360, 640, false},
                           {"5_wide", 1920, 1080, true}};

// Lets the screen adapt to a change, without letting time pass for the test.
void Settle(Runtime& runtime) {
  for (int i = 0; i < 8; ++i)
    runtime.Step(0);
}

// Lists texts with letters that are too small. Sizes are in units of a canvas that is 640 units
// wide.
std::string FindSmallLetters(const Runtime& runtime) {
  constexpr float kSmallest = 12.5F;
  std::string found;
  for (const Label* const label : runtime.FindAll<Label>()) {
    // Labels without characters have to be skipped, since front() below needs at least one.
    if (label->ShownColor().A < 0.05F || label->CharacterCount() == 0) continue;
    // Subtracting two points removes the position and leaves the scale: at a scale of 0.5, letters
    // of size 20 get 20 * 0.5 = 10, which is below 12.5.
    const Vector3 line = label->Transform().ToWorld({0, 1}) - label->Transform().ToWorld({0, 0});
    const float size = label->Characters().front().Item.Size * line.Y;
    if (size > 0 && size < kSmallest) {
      found += label->Object().Path() + " has small letters: " + label->ShownText() + '\n';
    }
  }
  return found;
}

}  // namespace

std::string TestedLanguage() {
  const char* const asked = std::getenv("TEXTS_IN");
  return asked ? asked : "de";
}

std::string FindFlawsInAllLanguages() {
  Runtime& runtime = Runtime::Current();
  const std::string before = LanguageSwitch()("en");
  std::string found;
  for (const std::string& language : Languages()) {
    LanguageSwitch()(language);
    Settle(runtime);
    const std::string flaws = FindFlaws();
    // Puts the language before each line. With "a\nb\n", start goes from 0 to 2 and then to 4,
    // where no line break is left. Only lines that end with a line break are taken.
    for (size_t start = 0, end = 0; (end = flaws.find('\n', start)) != flaws.npos; start = end + 1)
      found += language + ": " + flaws.substr(start, end + 1 - start);
  }
  LanguageSwitch()(before);
  Settle(runtime);
  return found;
}

std::vector<std::string>& Languages() {
  // Created by the first call, so it can be filled while the program starts, whatever the order in
  // which files are initialized.
  static std::vector<std::string> languages;
  return languages;
}

std::function<std::string(const std::string& language)>& LanguageSwitch() {
  static std::function<std::string(const std::string& language)> change = [](const auto& language) {
    return language;
  };
  return change;
}

bool DrawsSheets() {
  return std::getenv("SHEETS_LANGUAGE") != nullptr;
}

void DrawSheet(Runtime& runtime, const std::filesystem::path& folder) {
  std::filesystem::create_directories(folder);
  std::ofstream flaws(folder / "flaws.txt");
  const auto listFlaws = [&](const std::string& look) {
    const std::string found = FindFlaws() + FindSmallLetters(runtime);
    if (!found.empty()) flaws << look << ":\n" << found;
  };
  Screen& screen = Host::Current().Device().Screen;
  // A copy, since `screen` refers to the device's own screen, which each Resize changes.
  const Screen before = screen;
  const std::string language = LanguageSwitch()("en");
  for (const Look& look : kLooks) {
    screen.Resize(look.Width, look.Height);
    // Needs SHEETS_LANGUAGE to be set, since getenv returns null otherwise. The driver asks
    // DrawsSheets before it gets here.
    LanguageSwitch()(look.IsEnglish ? "en" : std::getenv("SHEETS_LANGUAGE"));
    Settle(runtime);
    ScreenPicture::Current().Save(folder / (std::string(look.Name) + ".png"));
    listFlaws(look.Name);
  }
  screen.Resize(kLooks[0].Width, kLooks[0].Height);
  for (const std::string& each : Languages()) {
    LanguageSwitch()(each);
    Settle(runtime);
    listFlaws(each);
  }
  screen = before;
  LanguageSwitch()(language);
  Settle(runtime);
}

}  // namespace Platform
