#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "base/callback.h"
#include "framework/core/threading/coroutine_runner.h"
#include "framework/services/analytics/analytics_container.h"
#include "framework/services/analytics/apps_flyer_config.h"
#include "framework/services/analytics/deep_link.h"
#include "framework/services/ports/attribution.h"

namespace Ostrel::Analytics {

// Receives the links that brought the player into the game. It lives as long as the process, and
// notifies the receivers that were set last.
class AppsFlyerListener final : public Vantic::Ports::IAttributionListener {
 public:
  using Texts = Values;
  struct Receivers {
    Base::Callback<void(const std::string&)> OnConversionDataSuccess;
    Base::Callback<void(const std::string&)> OnAppOpenAttribution;
    Base::Callback<void(const Texts&)> OnDeepLinkReceived;
  };

  explicit AppsFlyerListener(std::shared_ptr<Vantic::Ports::IAttribution> attribution)
      : _attribution(std::move(attribution)) {}

  void SetReceivers(Receivers receivers) { _receivers = std::move(receivers); }

  // Later calls one of the two callbacks, with the link or with the error message.
  void GenerateInviteLink(const std::string& inviteCode,
                          Base::Callback<void(const std::string&)> onGenerated,
                          Base::Callback<void(const std::string&)> onFailure);

  void OnConversionDataSuccess(const std::string& data) override;
  void OnConversionDataFail(const std::string& error) override;
  void OnAppOpenAttribution(const std::string& data) override;
  void OnAppOpenAttributionFailure(const std::string& error) override;
  void OnDeepLinkReceived(std::string_view status, const Values& values) override;

 private:
  const std::shared_ptr<Vantic::Ports::IAttribution> _attribution;
  Receivers _receivers;
};

// Sends the id of this installation to the game server, and repeats that until it succeeds.
class AppsFlyerDataSender : public Base::Living {
 public:
  using SendAppsFlyerData = Base::Callback<void(const std::string& appsFlyerId,
                                                Base::Callback<void(bool success)> completed)>;

  AppsFlyerDataSender(Vantic::Wrappers::ICoroutineRunner& coroutineRunner,
                      std::shared_ptr<Vantic::Ports::IAttribution> attribution,
                      SendAppsFlyerData sendDelegate);

 private:
  Platform::Routine SendInLoop();
  void TrySend();

  const std::shared_ptr<Vantic::Ports::IAttribution> _attribution;
  const SendAppsFlyerData _sendDelegate;
  bool _isSending = false;
  bool _wasSend = false;
};

// Reports the player's payments to the attribution service, and passes on the links that brought
// the player into the game.
class AppsFlyerService final : public IAnalyticsService, public Base::Living {
 public:
  using Texts = AppsFlyerListener::Texts;
  using LinkReceiver = Base::Callback<void(const Texts&)>;

  struct Settings {
    AppsFlyerConfig Config;
    // Both callbacks receive the values of a link, such as the code of the player who sent the
    // invitation.
    LinkReceiver InviteCodeCallback;
    LinkReceiver DeepLinkCallback;
  };

  AppsFlyerService(std::shared_ptr<Vantic::Ports::IAttribution> attribution, Settings settings);

  void Initialize() override;
  // Only sends events for payment milestones (AnalyticsThresholdEvent).
  void SendEvent(const AnalyticsEvent& event) override;
  void SendPurchaseEvent(const AnalyticsPurchaseEvent& event) override;

  const std::shared_ptr<DeepLink>& DeferredDeepLink() const { return _deferredDeepLink; }
  const std::shared_ptr<DeepLink>& DirectDeepLink() const { return _directDeepLink; }
  std::string GetAppId() const;
  // Null until the service has been started in this process.
  static AppsFlyerListener* Listener();

 private:
  void Receive(DeepLink& link, const std::string& data);

  const std::shared_ptr<Vantic::Ports::IAttribution> _attribution;
  const Settings _settings;
  const std::shared_ptr<DeepLink> _deferredDeepLink =
      std::make_shared<DeepLink>("af_deferred_deep_link");
  const std::shared_ptr<DeepLink> _directDeepLink =
      std::make_shared<DeepLink>("af_direct_deep_link");
};

}  // namespace Ostrel::Analytics
