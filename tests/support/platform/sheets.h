#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <vector>

namespace Platform {

class Runtime;

// With the code of a language in SHEETS_LANGUAGE, such as "de", each picture that a test leaves is
// also drawn on other screens and in that language, to be seen side by side: tools/draw_sheets.sh.
bool DrawsSheets();
// Into the folder, with the flaws of each look and of all languages.
void DrawSheet(Runtime& runtime, const std::filesystem::path& folder);

// The one in which tests open screens to see whether texts fit: German, which has long ones, or
// what TEXTS_IN names: TEXTS_IN=ru ./test Fit
std::string TestedLanguage();
// The flaws of what is shown now, in each language.
std::string FindFlawsInAllLanguages();

// Both are set by the layer that knows languages: the codes of all that the game speaks, and what
// takes the code of one and returns that of the one before.
std::vector<std::string>& Languages();
std::function<std::string(const std::string& language)>& LanguageSwitch();

}  // namespace Platform
