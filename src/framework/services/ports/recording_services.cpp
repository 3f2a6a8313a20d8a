/*
 * Delays the answers of the recording services, so that callers never get a callback inside their
 * own call. Each method hands CallLater a lambda that reads the service's fields only when it
 * runs, so a field set after the call but before the next frame still counts. The lambdas hold
 * `this`, so the service must live until then.
 */
#include "framework/services/ports/recording_services.h"

#include "platform/frame/runtime.h"

namespace Ostrel::Vantic::Ports {
namespace {

// Takes the callback by value, because the coroutine must own it while it is suspended.
Platform::Routine CallInNextFrame(Base::Callback<void()> call) {
  co_await Platform::NextFrame();
  call();
}

}  // namespace

void CallLater(Base::Callback<void()> call) {
  Platform::Runtime::Current().Routines().Start(CallInNextFrame(std::move(call)));
}

void RecordingCrashReports::CheckDependencies(Base::Callback<void(DependencyStatus)> completed) {
  CallLater([this, completed = std::move(completed)] { completed(Status); });
}

void RecordingPushMessages::Register(Base::Callback<void(std::string token)> tokenReceived) {
  CallLater([this, tokenReceived = std::move(tokenReceived)] {
    if (!Token.empty()) tokenReceived(Token);
  });
}

void RecordingAttribution::GenerateInviteLink(const Values& parameters,
                                              Base::Callback<void(const std::string&)> generated,
                                              Base::Callback<void(const std::string&)> failed) {
  // Built now, because `parameters` is only a reference and may be gone in the next frame. The
  // parameters a=1 and b=2, in this order, append "?a=1&b=2".
  std::string link = "https://invite.invalid/";
  for (const auto& [name, value] : parameters)
    link.append(link.ends_with('/') ? "?" : "&").append(name).append("=").append(value);
  CallLater([this, link, generated = std::move(generated), failed = std::move(failed)] {
    InviteLinkError.empty() ? generated(link) : failed(InviteLinkError);
  });
}

void RecordingSocialNetwork::Initialize(Base::Callback<void()> completed) {
  CallLater([this, completed = std::move(completed)] {
    // Set first, so that IsInitialized() is already true inside the callback.
    HasInitialized = true;
    completed();
  });
}

void RecordingSocialNetwork::GetAppLink(AppLinkReceiver receiver) {
  CallLater([this, receiver = std::move(receiver)] { receiver(DirectLink); });
}

void RecordingSocialNetwork::FetchDeferredAppLink(AppLinkReceiver receiver) {
  CallLater([this, receiver = std::move(receiver)] { receiver(DeferredLink); });
}

void RecordingPlatformAccount::Authenticate(
    Base::Callback<void(bool success, const std::string& error)> completed) {
  CallLater([this, completed = std::move(completed)] {
    // A failed attempt also ends an earlier sign-in, and GetUserId() is then empty again.
    HasSignedIn = Error.empty();
    completed(HasSignedIn, Error);
  });
}

}  // namespace Ostrel::Vantic::Ports
