// Gives tests the list of the game's languages, and a function that switches the language.
#include "app/contract/game_master.h"
#include "app/contract/service_locator.h"
#include "data/root/language_codes.h"
#include "model/texts/language_manager.h"
#include "tests/support/platform/sheets.h"

namespace {

[[maybe_unused]] const bool isKnown = [] {
  for (const auto& [language, code] : Brannick::Data::kLanguageCodes)
    Platform::Languages().emplace_back(code);
  Platform::LanguageSwitch() = [](const std::string& code) {
    const auto* const game = Brannick::IGameMaster::FindGameMaster();
    const auto* const services = game ? game->ServiceLocator() : nullptr;
    auto* const languages = services ? services->LanguageManager() : nullptr;
    if (!languages) return code;
    const std::string before(Brannick::Data::CodeOf(languages->Language()));
    languages->SetLanguage(Brannick::Data::LanguageOf(code));
    return before;
  };
  return true;
}();

}  // namespace
