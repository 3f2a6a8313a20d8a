#pragma once

namespace Brannick {

class ServiceLocator;

// Whether a tutorial is running. Prompts, popups and the back button wait until it has ended.
bool IsTutorialActive(const ServiceLocator& services);

}  // namespace Brannick
