#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <vector>

namespace Platform {

class Runtime;

// Returns whether tests draw sheets. They do if SHEETS_LANGUAGE contains the code of a language,
// such as "de". Then each picture that a test saves is also drawn on other screens and in that
// language. tools/draw_sheets.sh puts these pictures side by side.
bool DrawsSheets();
// Saves pictures of the current screen in several sizes to the folder, and lists the flaws of each
// picture and of all languages there.
void DrawSheet(Runtime& runtime, const std::filesystem::path& folder);

// Returns the language in which tests check whether texts fit. It is German, which has long texts,
// unless TEXTS_IN names another one: TEXTS_IN=ru ./test Fit
std::string TestedLanguage();
// Returns the flaws of the current screen in each language.
std::string FindFlawsInAllLanguages();

// The codes of the game's languages, and a function that switches to a language and returns the
// code of the previous one. Both are set by the support code of the layer that knows languages.
std::vector<std::string>& Languages();
std::function<std::string(const std::string& language)>& LanguageSwitch();

}  // namespace Platform
