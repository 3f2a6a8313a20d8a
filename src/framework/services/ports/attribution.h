#pragma once

#include <string>
#include <string_view>

#include "base/callback.h"
#include "base/ordered_map.h"

namespace Ostrel::Vantic::Ports {

// Receives the links that brought the player into the game. Called on the main thread.
class IAttributionListener {
 public:
  using Values = Base::OrderedMap<std::string, std::string>;

  virtual ~IAttributionListener() = default;
  // `data` is JSON.
  virtual void OnConversionDataSuccess(const std::string& data) = 0;
  virtual void OnConversionDataFail(const std::string& error) = 0;
  virtual void OnAppOpenAttribution(const std::string& data) = 0;
  virtual void OnAppOpenAttributionFailure(const std::string& error) = 0;
  // The values are empty unless a link was found.
  virtual void OnDeepLinkReceived(std::string_view status, const Values& values) = 0;
};

// The service that knows which advertisement or invitation brought the player to the game.
class IAttribution {
 public:
  using Values = IAttributionListener::Values;

  struct Settings {
    std::string DeveloperKey;
    std::string ApplicationId;
    std::string InviteLinkTemplateId;
  };

  virtual ~IAttribution() = default;
  virtual void Start(const Settings& settings, IAttributionListener& listener) = 0;
  virtual void SendEvent(std::string_view name, const Values& values) = 0;
  // Returns the id of this installation, or an empty string until the service knows it.
  virtual std::string GetId() = 0;
  // Later calls one of the two callbacks, with the link or with the error message.
  virtual void GenerateInviteLink(const Values& parameters,
                                  Base::Callback<void(const std::string&)> generated,
                                  Base::Callback<void(const std::string&)> failed) = 0;
};

}  // namespace Ostrel::Vantic::Ports
