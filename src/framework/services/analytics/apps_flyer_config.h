#pragma once

#include <string>

#include "platform/fields/fields.h"

namespace Ostrel::Analytics {

// By what the attribution service knows the game.
struct AppsFlyerConfig {
  void Describe(Platform::Fields& fields) {
    fields(FIELDS(DeveloperKey, ApplicationId, DevelopmentApplicationId, InviteLinkTemplateId));
  }

  std::string DeveloperKey;
  std::string ApplicationId;
  std::string DevelopmentApplicationId;  // in place of the other one in development builds
  std::string InviteLinkTemplateId;
};

}  // namespace Ostrel::Analytics
