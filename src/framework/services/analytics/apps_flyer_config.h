#pragma once

#include <string>

#include "platform/fields/fields.h"

namespace Ostrel::Analytics {

// The keys and ids of the game at the attribution service.
struct AppsFlyerConfig {
  void Describe(Platform::Fields& fields) {
    fields(FIELDS(DeveloperKey, ApplicationId, DevelopmentApplicationId, InviteLinkTemplateId));
  }

  std::string DeveloperKey;
  std::string ApplicationId;
  std::string DevelopmentApplicationId;  // replaces ApplicationId in development builds
  std::string InviteLinkTemplateId;
};

}  // namespace Ostrel::Analytics
