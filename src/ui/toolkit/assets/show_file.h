#pragma once

#include <cstdint>

namespace Ostrel::Vantic {
class OstrelImage;
}

namespace Brannick::Ui {

// Shows a picture of the game server by the id of its file. Without one the image stays as it is.
void ShowFile(Ostrel::Vantic::OstrelImage& image, uint64_t fileId);
// The icon of a skill. One without has the usual icon.
void ShowSkillIcon(Ostrel::Vantic::OstrelImage& image, uint64_t fileId);
// Loads a picture that comes into view soon, so that it is there at once.
void BringFile(uint64_t fileId);

}  // namespace Brannick::Ui
