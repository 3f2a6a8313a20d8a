#pragma once

#include <string>
#include <string_view>

#include "app/contract/scene_object.h"

namespace Brannick {

// Opens a new mail in the player's mail program.
struct MailComposer {
  static void SendMail(std::string_view mail, std::string_view title, std::string_view body);
  // Adds the data that support needs below the player's text.
  static void SendToSupport(const ServiceLocator& services, std::string_view mail);
  static std::string UserInfo(const ServiceLocator& services);
  // Escapes a text for use in a URL.
  static std::string EscapeText(std::string_view text);
};

// Writes to support when a button is pressed.
class SupportMailSender final : public SceneObject {
 public:
  void SendMailToSupport();
  void Describe(Platform::Fields& fields) override;

 private:
  std::string _address = "support@brannick.example";
};

// Opens a web page. Its address is a text of the game, or `_urlDefault` if that text isn't a valid
// address.
class UrlOpener final : public SceneObject {
 public:
  void OpenUrl();
  static bool IsValidUrl(std::string_view path);
  void Describe(Platform::Fields& fields) override;

 private:
  std::string _urlTag;
  std::string _urlDefault;
};

}  // namespace Brannick
