/*
 * Turns four text settings, one for each pairing of Android or iOS with HD or SD, into lists of
 * screens. The public methods differ only in the setting they pass to ReadScreens, and each call
 * parses it again.
 */
#include "model/player/preserve_screens.h"

#include <optional>
#include <string>

#include "app/contract/panel_type.h"
#include "base/text.h"
#include "data/tables/static/game_settings.h"
#include "framework/core/utils/collections_extensions.h"

namespace Brannick::Model {
namespace {

const Data::RegisteredObject<PreserveScreensCache> registered;

// Reads names or numbers of screens, separated by semicolons. Unknown names are ignored.
std::vector<PanelType> ReadScreens(const std::optional<std::string>& setting) {
  // The pieces below are views, so the text needs a named string that outlives the loop.
  const std::string text = setting.value_or("");
  std::vector<PanelType> screens;
  for (const std::string_view piece : Base::Split(text, ";")) {
    // Trimming allows spaces around the semicolons.
    if (const auto screen = Base::ParseEnum<PanelType>(Base::Trim(piece))) {
      // A screen that is listed twice is kept once, at its first position.
      Ostrel::Core::Utils::CollectionsExtensions::AddUnique(screens, *screen);
    }
  }
  return screens;
}

}  // namespace

std::vector<PanelType> PreserveScreensCache::KeepScreensAndroidHD() const {
  return ReadScreens(_dataRoot.GameSettings().PreserveScreensAndroidHd());
}

std::vector<PanelType> PreserveScreensCache::KeepScreensAndroidSD() const {
  return ReadScreens(_dataRoot.GameSettings().PreserveScreensAndroidSd());
}

std::vector<PanelType> PreserveScreensCache::KeepScreensIosHD() const {
  return ReadScreens(_dataRoot.GameSettings().PreserveScreensIosHd());
}

std::vector<PanelType> PreserveScreensCache::KeepScreensIosSD() const {
  return ReadScreens(_dataRoot.GameSettings().PreserveScreensIosSd());
}

}  // namespace Brannick::Model
