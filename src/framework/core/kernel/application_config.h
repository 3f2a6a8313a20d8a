/*
 * Holds the scene names and the splash screen delay as plain fields, which Describe exposes and
 * the getters read.
 */
#pragma once

#include <string>

#include "platform/scene/component.h"

namespace Ostrel::Kernel {

// The names of the game's scenes. The boot scene sets them.
class ApplicationConfig : public Platform::Component {
 public:
  // Like the other name getters, logs an error on every call while the name is empty, and returns
  // the empty name.
  std::string GetBootSceneName() const;
  std::string GetLoadingSceneName() const;
  std::string GetMainSceneName() const;
  std::string GetClientUpdateSceneName() const;
  std::string GetDebugSceneName() const;
  std::string GetClientMaintenanceSceneName() const;
  // In seconds.
  float SplashScreenDelay() const { return _splashScreenDelay; }

  void Describe(Platform::Fields& fields) override;

 private:
  std::string _bootSceneName;
  std::string _loadingSceneName;
  std::string _mainSceneName;
  std::string _clientUpdateSceneName;
  std::string _debugSceneName;
  std::string _maintenanceSceneName;
  // Applies when nothing sets the field through Describe.
  float _splashScreenDelay = 2;
};

}  // namespace Ostrel::Kernel
