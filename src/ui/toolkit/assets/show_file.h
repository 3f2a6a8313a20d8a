#pragma once

#include <cstdint>

namespace Ostrel::Vantic {
class OstrelImage;
}

namespace Brannick::Ui {

// Shows a picture from the game server, given the id of its file. If the id is 0, the image stays
// as it is.
void ShowFile(Ostrel::Vantic::OstrelImage& image, uint64_t fileId);
// Shows the icon of a skill, or the default icon if the id is 0.
void ShowSkillIcon(Ostrel::Vantic::OstrelImage& image, uint64_t fileId);
// Loads a file that is needed soon, so that it can be shown at once.
void PreloadFile(uint64_t fileId);

}  // namespace Brannick::Ui
