#pragma once

#include <cstdint>

#include "platform/frame/routine.h"
#include "platform/scene/handle.h"

namespace Ostrel::Vantic {
class OstrelImage;
}
namespace Platform {
class GameObject;
}

namespace Brannick::Ui {

// Shows a picture of the game server by the id of its file. Without one the image stays as it is.
void ShowFile(Ostrel::Vantic::OstrelImage& image, uint64_t fileId);
// Loads a picture that comes into view soon, so that it is there at once.
void BringFile(uint64_t fileId);
// For what stands on the screen and shows other things from this frame on: it is seen as it was
// until their pictures are there, for a moment at most.
Platform::Routine ShowWithPictures(Platform::Handle<Platform::GameObject> changed);

}  // namespace Brannick::Ui
