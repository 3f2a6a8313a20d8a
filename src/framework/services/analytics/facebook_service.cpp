/*
 * Starts the social network and collects the player's links. Initialize asks the network to call
 * OnInitialized, which activates the app and requests the direct and the deferred link. Receive
 * turns each answer into JSON text and stores it in the matching DeepLink.
 */
#include "framework/services/analytics/facebook_service.h"

#include "base/callback.h"
#include "base/format.h"
#include "base/json.h"

namespace Ostrel::Analytics {
namespace {

using Vantic::Ports::AppLink;

// An absent text and an empty one count the same, so a link with an empty Url and nothing else is
// empty.
bool IsEmpty(const AppLink& link) {
  return link.Url.value_or("").empty() && link.TargetUrl.value_or("").empty() &&
         link.Ref.value_or("").empty() && link.Extras.empty();
}

std::string ToText(const AppLink& link) {
  Base::JsonWriter writer;
  writer.BeginObject();
  writer.Member("url", link.Url);
  writer.Member("target_url", link.TargetUrl);
  writer.Member("ref", link.Ref);
  writer.Member("extras", link.Extras);
  writer.EndObject();
  return writer.Take();
}

}  // namespace

void FacebookService::Initialize() {
  if (_network->IsInitialized()) return;
  _network->Initialize(Base::Callback<void()>(this, &FacebookService::OnInitialized));
}

void FacebookService::OnInitialized() {
  _logger.Info(Base::Format("logged status: {0}", _network->IsLoggedIn()));
  _logger.Info(Base::Format("init status: {0}", _network->IsInitialized()));
  _network->EnableAutomaticEvents();
  // Reuses the way back from a pause to activate the app at the start.
  OnAppPaused(false);
  if (!_network->IsInitialized()) return;
  using Receiver = Base::Callback<void(const std::optional<AppLink>&)>;
  _network->GetAppLink(Receiver(this, [this](const std::optional<AppLink>& link) {
    Receive("direct", *_directDeepLink, link);
  }));
  _network->FetchDeferredAppLink(Receiver(this, [this](const std::optional<AppLink>& link) {
    Receive("deferred", *_deferredDeepLink, link);
  }));
}

void FacebookService::OnAppPaused(bool isPaused) {
  if (!isPaused && _network->IsInitialized()) _network->ActivateApp();
}

void FacebookService::Receive(std::string_view kind, DeepLink& link,
                              const std::optional<AppLink>& appLink) {
  const std::string text = appLink && !IsEmpty(*appLink) ? ToText(*appLink) : "";
  _logger.Info(Base::Format("{0} deep link: {1}", kind, text));
  // A missing or empty link is logged but leaves the DeepLink's data and changed flag as they
  // were.
  if (!text.empty()) link.SetDeepLinkData(text);
}

}  // namespace Ostrel::Analytics
