// Lets sheets of pictures be drawn in German.
#include "app/contract/game_master.h"
#include "app/contract/service_locator.h"
#include "model/texts/language_manager.h"
#include "tests/support/platform/sheets.h"

namespace {

using Brannick::Model::DeviceLanguage;

[[maybe_unused]] const bool isKnown = [] {
  Platform::LanguageSwitch() = [](bool isGerman) {
    const auto* const game = Brannick::IGameMaster::FindGameMaster();
    const auto* const services = game ? game->ServiceLocator() : nullptr;
    auto* const languages = services ? services->LanguageManager() : nullptr;
    if (!languages) return false;
    const bool wasGerman = languages->Language() == DeviceLanguage::German;
    languages->SetLanguage(isGerman ? DeviceLanguage::German : DeviceLanguage::English);
    return wasGerman;
  };
  return true;
}();

}  // namespace
