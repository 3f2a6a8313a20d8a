/*
 * Declares a service that uses the analytics interface just for its start: events and purchases
 * are ignored, and the results are two DeepLink objects. They exist from construction on, still
 * empty, so they can be given to a DeepLinkProvider before the network has answered.
 */
#pragma once

#include <memory>
#include <optional>

#include "base/liveness.h"
#include "framework/core/log/logger.h"
#include "framework/services/analytics/analytics_container.h"
#include "framework/services/analytics/deep_link.h"
#include "framework/services/ports/social_network.h"

namespace Ostrel::Analytics {

// Notifies the social network when the game is played, and asks it for the links that brought the
// player into the game.
class FacebookService final : public IAnalyticsService, public Base::Living {
 public:
  FacebookService(std::shared_ptr<Core::IOstrelLogger> logger,
                  std::shared_ptr<Vantic::Ports::ISocialNetwork> network)
      : _logger(std::move(logger), "FACEBOOK"), _network(std::move(network)) {}

  void Initialize() override;
  void SendEvent(const AnalyticsEvent&) override {}
  void SendPurchaseEvent(const AnalyticsPurchaseEvent&) override {}

  // Pass false when the app becomes active again. A pause itself has no effect.
  void OnAppPaused(bool isPaused);

  const std::shared_ptr<DeepLink>& DeferredDeepLink() const { return _deferredDeepLink; }
  const std::shared_ptr<DeepLink>& DirectDeepLink() const { return _directDeepLink; }

 private:
  void OnInitialized();
  // The kind appears in the log, and the link is the object that receives the text.
  void Receive(std::string_view kind, DeepLink& link,
               const std::optional<Vantic::Ports::AppLink>& appLink);

  Core::OstrelLoggerWrapper _logger;
  const std::shared_ptr<Vantic::Ports::ISocialNetwork> _network;
  // The two tags differ, as DeepLinkProvider files the data under them.
  const std::shared_ptr<DeepLink> _deferredDeepLink =
      std::make_shared<DeepLink>("fb_deferred_deep_link");
  const std::shared_ptr<DeepLink> _directDeepLink =
      std::make_shared<DeepLink>("fb_direct_deep_link");
};

}  // namespace Ostrel::Analytics
