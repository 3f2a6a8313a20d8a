/*
 * Connects the attribution service with the game in both directions. Links arrive at the
 * process-wide listener, which passes them to the receivers set by Initialize, and these call the
 * callbacks in the settings; conversion and app-open data are also stored in a DeepLink. Payments
 * go the other way through SendEvent and SendPurchaseEvent. Separately, AppsFlyerDataSender runs a
 * loop that offers the installation's id to its delegate until one attempt succeeds.
 */
#include "framework/services/analytics/apps_flyer_service.h"

#include <utility>

#include "base/json.h"
#include "framework/core/kernel/code_statics.h"
#include "framework/core/kernel/process_state.h"
#include "framework/services/analytics/analytics_threshold_event.h"
#include "platform/device/log.h"

namespace Ostrel::Analytics {
namespace {

using Platform::Log;

// Returns the members of the JSON object that are strings, and ignores all others.
AppsFlyerListener::Texts ReadTexts(const std::string& json) {
  AppsFlyerListener::Texts texts;
  try {
    const Base::JsonDocument document(json);
    for (const Base::JsonValue value : document.Root()) {
      if (value.Kind() == Base::JsonKind::Text) texts.Set(value.Name(), std::string(value.Text()));
    }
  } catch (const Base::JsonError& error) {
    // Malformed JSON is not an error for the caller, which gets the texts read so far, possibly
    // none.
    Log::Warning(std::string("[AppsFlyer] ") + error.what());
  }
  return texts;
}

// The slot belongs to the process state and not to a service, so a later AppsFlyerService finds
// the same listener. The returned reference lets Initialize fill the slot.
std::unique_ptr<AppsFlyerListener>& TheListener() {
  return Kernel::ProcessState::Current().Slot<std::unique_ptr<AppsFlyerListener>>();
}

}  // namespace

void AppsFlyerListener::GenerateInviteLink(const std::string& inviteCode,
                                           Base::Callback<void(const std::string&)> onGenerated,
                                           Base::Callback<void(const std::string&)> onFailure) {
  // The lambdas own the callbacks, because the answer can arrive after this method has returned.
  _attribution->GenerateInviteLink(
      {{"af_sub1", inviteCode}, {"is_retargeting", "true"}},
      [onGenerated = std::move(onGenerated)](const std::string& link) {
        Log::Info("Generated invite link: " + link);
        onGenerated(link);
      },
      [onFailure = std::move(onFailure)](const std::string& error) {
        Log::Info("Generating invite link error: " + error);
        onFailure(error);
      });
}

void AppsFlyerListener::OnConversionDataSuccess(const std::string& data) {
  Log::Info("[AppsFlyer] conversion data success\n" + data);
  // Empty data is logged but not passed on, so it does not overwrite data that a DeepLink already
  // holds.
  if (!data.empty()) _receivers.OnConversionDataSuccess(data);
}

void AppsFlyerListener::OnConversionDataFail(const std::string& error) {
  Log::Info("[AppsFlyer] onConversionDataFail error\n" + error);
}

void AppsFlyerListener::OnAppOpenAttribution(const std::string& data) {
  Log::Info("[AppsFlyer] app open attribute\n" + data);
  if (!data.empty()) _receivers.OnAppOpenAttribution(data);
}

void AppsFlyerListener::OnAppOpenAttributionFailure(const std::string& error) {
  Log::Info("[AppsFlyer] onAppOpenAttributionFailure error\n" + error);
}

void AppsFlyerListener::OnDeepLinkReceived(std::string_view status, const Values& values) {
  Log::Info("[AppsFlyer] OnDeepLinkReceived status: " + std::string(status));
  if (!values.empty()) _receivers.OnDeepLinkReceived(values);
}

AppsFlyerDataSender::AppsFlyerDataSender(Vantic::Wrappers::ICoroutineRunner& coroutineRunner,
                                         std::shared_ptr<Vantic::Ports::IAttribution> attribution,
                                         SendAppsFlyerData sendDelegate)
    : _attribution(std::move(attribution)), _sendDelegate(std::move(sendDelegate)) {
  coroutineRunner.Run(SendInLoop());
}

Platform::Routine AppsFlyerDataSender::SendInLoop() {
  // Tries after 1 second and then every 2 seconds, at about 1, 3, 5 and so on. A turn passes
  // without a try while an answer is outstanding, so two requests never overlap.
  co_await Platform::WaitSeconds(1);
  while (!_wasSend) {
    if (!_isSending) TrySend();
    co_await Platform::WaitSeconds(2);
  }
}

void AppsFlyerDataSender::TrySend() {
  const std::string id = _attribution->GetId();
  // Without an id there is nothing to send yet. The loop asks again at its next turn.
  if (id.empty()) return;
  // Set before the delegate is called, because an answer during that call would clear the flag
  // first, and setting it afterwards would stop all further tries.
  _isSending = true;
  _sendDelegate(id, Base::Callback<void(bool)>(this, [this](bool success) {
                  _isSending = false;
                  _wasSend = _wasSend || success;
                }));
}

AppsFlyerService::AppsFlyerService(std::shared_ptr<Vantic::Ports::IAttribution> attribution,
                                   Settings settings)
    : _attribution(std::move(attribution)), _settings(std::move(settings)) {}

AppsFlyerListener* AppsFlyerService::Listener() {
  return TheListener().get();
}

std::string AppsFlyerService::GetAppId() const {
  return Core::CodeStatics::IsDevelopmentBuild() ? _settings.Config.DevelopmentApplicationId
                                                 : _settings.Config.ApplicationId;
}

// The service is started only once per process. Later runs only replace the receivers of its
// listener.
void AppsFlyerService::Initialize() {
  // Read before the listener is created, since afterwards the pointer is no longer null and the
  // service would never be started.
  const bool isStarted = Listener();
  if (!isStarted) TheListener() = std::make_unique<AppsFlyerListener>(_attribution);
  // The receivers are set before Start, so that a link reported during the start already finds
  // them.
  Listener()->SetReceivers({.OnConversionDataSuccess = {this,
                                                        [this](const std::string& data) {
                                                          Receive(*_deferredDeepLink, data);
                                                        }},
                            .OnAppOpenAttribution = {this,
                                                     [this](const std::string& data) {
                                                       Receive(*_directDeepLink, data);
                                                     }},
                            .OnDeepLinkReceived = {this, [this](const Texts& values) {
                                                     _settings.DeepLinkCallback(values);
                                                   }}});
  if (isStarted) return;
  _attribution->Start({.DeveloperKey = _settings.Config.DeveloperKey,
                       .ApplicationId = GetAppId(),
                       .InviteLinkTemplateId = _settings.Config.InviteLinkTemplateId},
                      *Listener());
}

void AppsFlyerService::Receive(DeepLink& link, const std::string& data) {
  _settings.InviteCodeCallback(ReadTexts(data));
  // The link keeps the raw text, even if ReadTexts found no strings in it.
  link.SetDeepLinkData(data);
}

void AppsFlyerService::SendEvent(const AnalyticsEvent& event) {
  const auto* const milestone = dynamic_cast<const Properties::AnalyticsThresholdEvent*>(&event);
  // Null for other events and for a milestone whose revenue text is gone; neither is sent.
  const std::string* const revenue = milestone ? milestone->Revenue() : nullptr;
  if (!revenue) return;
  _attribution->SendEvent(event.Name, {{"af_currency", "USD"}, {"af_price", *revenue}});
}

void AppsFlyerService::SendPurchaseEvent(const AnalyticsPurchaseEvent& event) {
  // The currency comes from the purchase here, while SendEvent reports milestones in "USD".
  _attribution->SendEvent("af_purchase", {{"af_currency", event.Currency},
                                          {"af_revenue", event.Amount.ToText()},
                                          {"af_quantity", "1"}});
}

}  // namespace Ostrel::Analytics
