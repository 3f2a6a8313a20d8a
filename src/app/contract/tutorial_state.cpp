#include "app/contract/tutorial_state.h"

#include "app/contract/service_locator.h"
#include "app/contract/tutorials.h"

namespace Brannick {

bool IsTutorialActive(const ServiceLocator& services) {
  const auto* const tutorials = services.TutorialManager();
  return tutorials && tutorials->IsAnyTutorialActive();
}

}  // namespace Brannick
