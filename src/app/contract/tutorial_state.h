#pragma once

namespace Brannick {

class ServiceLocator;

// Prompts, popups and the back button wait until it has ended.
bool IsTutorialActive(const ServiceLocator& services);

}  // namespace Brannick
