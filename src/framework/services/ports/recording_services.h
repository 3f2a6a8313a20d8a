/*
 * Replaces each outside service by a struct with public fields of two kinds: answers that the
 * owner sets in advance, such as Status, Token or Error, and records that the methods fill, such
 * as Events or Activations. Plain queries answer at once from these fields, while methods that
 * take a completion callback go through CallLater. Nothing is locked, so a service must not be
 * used on several threads at the same time.
 */
#pragma once

#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "base/callback.h"
#include "framework/services/ports/attribution.h"
#include "framework/services/ports/crash_reports.h"
#include "framework/services/ports/frame_telemetry.h"
#include "framework/services/ports/game_analytics.h"
#include "framework/services/ports/notifications.h"
#include "framework/services/ports/platform_account.h"
#include "framework/services/ports/share_sheet.h"
#include "framework/services/ports/social_network.h"

// The outside services for tests, and for the game if there are no real ones. Each one records its
// calls. Its fields determine the answers, which come in the next frame.
namespace Ostrel::Vantic::Ports {

// Only the last user id is kept. The key and value are copied, because the views may not outlive
// the call.
struct RecordingCrashReports final : ICrashReports {
  void CheckDependencies(Base::Callback<void(DependencyStatus)> completed) override;
  void SetUserId(std::string_view id) override { UserId = id; }
  void SetCustomKey(std::string_view key, std::string_view value) override {
    CustomKeys.Set(key, std::string(value));
  }

  DependencyStatus Status = DependencyStatus::Available;
  std::string UserId;
  Base::OrderedMap<std::string, std::string> CustomKeys;
};

struct RecordingNotifications final : INotifications {
  void RegisterChannel(const NotificationChannel& channel) override {
    Channels[channel.Id] = channel;
  }
  void Schedule(const ScheduledNotification& notification) override {
    Scheduled.push_back(notification);
  }
  // Scheduled thus holds only what is still to come, while the counter also rises when there was
  // nothing to cancel.
  void CancelAllScheduled() override { Scheduled.clear(), ++Cancellations; }
  // Displayed notifications aren't modelled, so there is nothing to remove, only a call to count.
  void CancelAllDisplayed() override { ++TrayClearings; }
  std::string GetLastOpenedTitle() override { return LastOpenedTitle; }

  // No method changes this title, so it is returned again until the owner sets another.
  std::string LastOpenedTitle;
  // By id, because each start of the game registers the same channels again.
  std::map<std::string, NotificationChannel> Channels;
  std::vector<ScheduledNotification> Scheduled;
  int Cancellations = 0;
  int TrayClearings = 0;
};

struct RecordingPushMessages final : IPushMessages {
  void Register(Base::Callback<void(std::string token)> tokenReceived) override;

  std::string Token;  // if empty, no token is received
};

struct RecordingAttribution final : IAttribution {
  // Keeps a plain pointer to the listener, which must outlive its use. No method here calls it,
  // but whoever holds this object can do so through the field, to play the events of the service.
  void Start(const IAttribution::Settings& settings, IAttributionListener& listener) override {
    Settings = settings;
    Listener = &listener;
  }
  void SendEvent(std::string_view name, const Values& values) override {
    Events.emplace_back(name, values);
  }
  std::string GetId() override { return Id; }
  void GenerateInviteLink(const Values& parameters,
                          Base::Callback<void(const std::string&)> generated,
                          Base::Callback<void(const std::string&)> failed) override;

  std::string Id;
  std::string InviteLinkError;  // if empty, links are generated
  // The type needs its qualified name, because the field of the same name hides it in this struct.
  IAttribution::Settings Settings;
  IAttributionListener* Listener = nullptr;
  std::vector<std::pair<std::string, Values>> Events;
};

struct RecordingSocialNetwork final : ISocialNetwork {
  void Initialize(Base::Callback<void()> completed) override;
  bool IsInitialized() const override { return HasInitialized; }
  // Fixed, with no field to change it, so code for logged-in players can't be reached through this
  // service.
  bool IsLoggedIn() const override { return false; }
  void EnableAutomaticEvents() override { HasAutomaticEvents = true; }
  void ActivateApp() override { ++Activations; }
  void GetAppLink(AppLinkReceiver receiver) override;
  void FetchDeferredAppLink(AppLinkReceiver receiver) override;

  // Without a link, the receiver is still called, with nullopt. The same holds for DeferredLink.
  std::optional<AppLink> DirectLink;
  std::optional<AppLink> DeferredLink;
  bool HasInitialized = false;
  bool HasAutomaticEvents = false;
  int Activations = 0;
};

struct RecordingGameAnalytics final : IGameAnalytics {
  // The last call wins: a call without keys also clears the keys of an earlier one. The counter
  // shows whether there were several.
  void Initialize(const std::optional<Keys>& keys) override {
    ++Initializations;
    DevelopmentKeys = keys;
  }
  void AddBusinessEvent(const BusinessEvent& event) override { Events.push_back(event); }

  int Initializations = 0;
  std::optional<Keys> DevelopmentKeys;
  std::vector<BusinessEvent> Events;
};

// The order of calls isn't enforced: Authenticate checks neither HasService nor whether Activate
// was called. A test must look at these itself.
struct RecordingPlatformAccount final : IPlatformAccount {
  bool IsAvailable() override { return HasService; }
  void Activate(bool /*writesDebugLog*/) override { ++Activations; }
  void Authenticate(
      Base::Callback<void(bool success, const std::string& error)> completed) override;
  bool IsAuthenticated() override { return HasSignedIn; }
  std::string GetUserId() override { return HasSignedIn ? UserId : ""; }

  bool HasService = true;
  std::string Error;  // if empty, signing in succeeds
  std::string UserId = "recording-player";
  // Changes only when the callback of Authenticate is due, so it is still false right after a
  // first call.
  bool HasSignedIn = false;
  int Activations = 0;
};

struct RecordingShareSheet final : IShareSheet {
  void Open(const SharedText& text) override { Texts.push_back(text); }

  std::vector<SharedText> Texts;
};

struct RecordingFrameTelemetry final : IFrameTelemetry {
  // Only keeps the callback, and a second Start replaces it. Uploads are played by calling
  // Uploaded from outside.
  int32_t Start(Base::Callback<void(const std::string& requestName)> uploaded) override {
    ++Starts;
    Uploaded = std::move(uploaded);
    return 0;
  }

  int Starts = 0;
  Base::Callback<void(const std::string& requestName)> Uploaded;
};

// Runs the callback in the next frame.
void CallLater(Base::Callback<void()> call);

}  // namespace Ostrel::Vantic::Ports
