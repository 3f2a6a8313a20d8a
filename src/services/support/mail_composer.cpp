/*
 * Opens links outside the game: mails to support and web pages. A mail starts at a button in the
 * scene, gets a block of facts about the player, the device and the store, and leaves as a mailto
 * link whose subject and body are escaped. A web address comes from the translated texts and is
 * checked first, with a fixed address to fall back on. Both paths end in the host's OpenLink, and
 * no state is kept between calls.
 */
#include "services/support/mail_composer.h"

#include <array>
#include <ctime>
#include <system_error>

#include "app/contract/app_info.h"
#include "app/contract/service_locator.h"
#include "base/format.h"
#include "data/root/player_profile.h"
#include "framework/services/device/device_info.h"
#include "model/texts/localization.h"
#include "platform/device/host.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/network/http_client.h"
#include "platform/network/local_address.h"
#include "services/log/glog.h"
#include "services/store/brannick_store.h"

namespace Brannick {
namespace {

const Platform::Registered<SupportMailSender, UrlOpener> registered;

constexpr std::string_view kSupportTitle = "Brannick support";

// Applies no time zone itself, so a caller who wants local time adds the offset first. For
// example, 0 gives "01/01/1970 00:00:00". The string takes its length from strftime, which returns
// 0 if the text doesn't fit.
std::string FormatTime(int64_t unixSeconds) {
  const std::time_t time = unixSeconds;
  std::tm parts = {};
  gmtime_r(&time, &parts);
  std::array<char, 32> text = {};
  return {text.data(), std::strftime(text.data(), text.size(), "%m/%d/%Y %H:%M:%S", &parts)};
}

std::string NetworkType() {
  // A failed lookup reads the same as having no address, so the mail can still be written.
  try {
    return Platform::FindLocalAddress().empty() ? "not reachable" : "local network";
  } catch (const std::system_error&) {
    return "not reachable";
  }
}

}  // namespace

std::string MailComposer::EscapeText(std::string_view text) {
  return Platform::EscapeForUrl(text);
}

std::string MailComposer::UserInfo(const ServiceLocator& services) {
  const Platform::Device& device = Platform::Host::Current().Device();
  const Platform::Clock& clock = Platform::Host::Current().Clock();
  const int64_t now = clock.UnixSeconds();
  const auto& products = services.Store()->Products();
  std::string info = "----- DO NOT DELETE -----\n";
  const auto add = [&info](std::string_view name, const std::string& value) {
    info += Base::Format("{0}: {1}\n", name, value);
  };
  // The offset is added as seconds before formatting: with an offset of 7200, 0 becomes
  // "01/01/1970 02:00:00".
  add("Time", FormatTime(now + clock.LocalOffset(clock.Now()).count()));
  add("Time UTC", FormatTime(now));
  add("Version", std::string(GameVersion::GetVersion()));
  add("Build no", std::to_string(GameVersion::GetBuildNumber()));
  add("Player ID", std::to_string(services.PlayerProfile()->PlayerID()));
  add("Player name", services.PlayerProfile()->DisplayName());
  add("Device", device.Model);
  add("Device ID", device.UniqueId);
  add("System", device.PlatformName);
  add("Memory", std::to_string(device.SystemMemoryMegabytes));
  add("Graphics", device.GraphicsDeviceName);
  // The list is empty until the store knows its products, and the line then stays without a value.
  // Otherwise the first product stands for the whole store.
  add("AppStore", products.empty() ? "" : products.front().CountryCode);
  add("Network type", NetworkType());
  return info + "-------------------------\n";
}

void MailComposer::SendMail(std::string_view mail, std::string_view title, std::string_view body) {
  // Without escaping, an "&" or a line break in the body would cut the link short. The mail
  // address is inserted as it is.
  const std::string link =
      Base::Format("mailto:{0}?subject={1}&body={2}", mail, EscapeText(title), EscapeText(body));
  GLog::Info("sending mail:\n" + link);
  Platform::Host::Current().OpenLink(link);
}

void MailComposer::SendToSupport(const ServiceLocator& services, std::string_view mail) {
  SendMail(mail, kSupportTitle, "\n\n\n" + UserInfo(services));
}

void SupportMailSender::SendMailToSupport() {
  const auto* const services = ServiceLocator();
  if (services) MailComposer::SendToSupport(*services, _address);
}

void SupportMailSender::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_address));
  fields.Press("SendMailToSupport", &SupportMailSender::SendMailToSupport);
}

bool UrlOpener::IsValidUrl(std::string_view path) {
  for (const std::string_view scheme : {"http://", "https://"}) {
    if (path.starts_with(scheme)) {
      return path.size() > scheme.size() && path.find(' ') == std::string_view::npos;
    }
  }
  return false;
}

void UrlOpener::OpenUrl() {
  const auto* const services = ServiceLocator();
  // Without services the text is empty, which fails the check below and leads to the default
  // address. The default itself isn't checked.
  std::string url = services ? services->Localization()->Translate(_urlTag) : "";
  if (!IsValidUrl(url)) {
    GLog::Warning(Base::Format("Invalid url: {0}, using default {1}", url, _urlDefault));
    url = _urlDefault;
  }
  Platform::Host::Current().OpenLink(url);
}

void UrlOpener::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_urlTag, _urlDefault));
  fields.Press("OpenUrl", &UrlOpener::OpenUrl);
}

}  // namespace Brannick
