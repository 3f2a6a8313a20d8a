#pragma once

#include <filesystem>
#include <functional>

namespace Platform {

class Runtime;

// With SHEETS in the environment each picture that a test leaves is also drawn on other screens and
// in German, to be seen side by side: tools/draw_sheets.sh.
bool DrawsSheets();
// Into the folder, with the flaws of each look.
void DrawSheet(Runtime& runtime, const std::filesystem::path& folder);

// Set by the layer that knows languages. Returns whether the game was in German before.
std::function<bool(bool isGerman)>& LanguageSwitch();

}  // namespace Platform
