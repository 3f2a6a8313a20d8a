#pragma once

namespace Brannick {

class ServiceLocator;

// Prompts, popups and the back button wait until it has ended. Without services there is none.
bool IsTutorialActive(const ServiceLocator* services);

}  // namespace Brannick
