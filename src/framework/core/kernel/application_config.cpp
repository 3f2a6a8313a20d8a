/*
 * Returns the configured scene names and reports any that are missing. Each name getter passes its
 * field through GetSceneName, which logs an error for an empty name but still returns it, so
 * callers have to cope with an empty string. Describe lists the fields for Platform::Fields.
 */
#include "framework/core/kernel/application_config.h"

#include "platform/device/log.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"

namespace Ostrel::Kernel {
namespace {

const Platform::Registered<ApplicationConfig> registered;

// Returns a reference to its argument, so the argument must outlive the call; the getters pass
// members and copy the result. With an empty _mainSceneName, the log says "_mainSceneName is not
// defined".
const std::string& GetSceneName(const std::string& sceneName, const char* description) {
  if (sceneName.empty()) Platform::Log::Error(std::string(description) + " is not defined");
  return sceneName;
}

}  // namespace

std::string ApplicationConfig::GetBootSceneName() const {
  return GetSceneName(_bootSceneName, "_bootSceneName");
}
std::string ApplicationConfig::GetLoadingSceneName() const {
  return GetSceneName(_loadingSceneName, "_loadingSceneName");
}
std::string ApplicationConfig::GetMainSceneName() const {
  return GetSceneName(_mainSceneName, "_mainSceneName");
}
std::string ApplicationConfig::GetClientUpdateSceneName() const {
  return GetSceneName(_clientUpdateSceneName, "_clientUpdateSceneName");
}
std::string ApplicationConfig::GetDebugSceneName() const {
  return GetSceneName(_debugSceneName, "_debugSceneName");
}
std::string ApplicationConfig::GetClientMaintenanceSceneName() const {
  return GetSceneName(_maintenanceSceneName, "_maintenanceSceneName");
}

void ApplicationConfig::Describe(Platform::Fields& fields) {
  Component::Describe(fields);
  fields(FIELDS(_bootSceneName, _loadingSceneName, _mainSceneName, _clientUpdateSceneName,
                _debugSceneName, _maintenanceSceneName, _splashScreenDelay));
}

}  // namespace Ostrel::Kernel
