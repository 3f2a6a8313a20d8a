#pragma once

#include <optional>
#include <string>

#include "base/callback.h"
#include "base/ordered_map.h"

namespace Ostrel::Vantic::Ports {

// A link of the network that leads into the game.
struct AppLink {
  std::optional<std::string> Url;
  std::optional<std::string> TargetUrl;
  std::optional<std::string> Ref;
  Base::OrderedMap<std::string, std::string> Extras;
};

class ISocialNetwork {
 public:
  using AppLinkReceiver = Base::Callback<void(const std::optional<AppLink>&)>;

  virtual ~ISocialNetwork() = default;
  // All callbacks are called later, on the main thread.
  virtual void Initialize(Base::Callback<void()> completed) = 0;
  virtual bool IsInitialized() const = 0;
  virtual bool IsLoggedIn() const = 0;
  virtual void EnableAutomaticEvents() = 0;
  virtual void ActivateApp() = 0;
  // GetAppLink finds the link that opened the application, and FetchDeferredAppLink the one that
  // first brought the player to it.
  virtual void GetAppLink(AppLinkReceiver receiver) = 0;
  virtual void FetchDeferredAppLink(AppLinkReceiver receiver) = 0;
};

}  // namespace Ostrel::Vantic::Ports
