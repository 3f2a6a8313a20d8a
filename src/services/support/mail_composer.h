#pragma once

#include <string>
#include <string_view>

#include "app/contract/scene_object.h"

namespace Brannick {

// Begins a mail in the player's own mail program.
struct MailComposer {
  static void SendMail(std::string_view mail, std::string_view title, std::string_view body);
  // With what support needs to know below the player's own words.
  static void SendToSupport(const ServiceLocator& services, std::string_view mail);
  static std::string UserInfo(const ServiceLocator& services);
  // As addresses hold it.
  static std::string EscapeText(std::string_view text);
};

// For buttons.
class SupportMailSender final : public SceneObject {
 public:
  void SendMailToSupport();
  void Describe(Platform::Fields& fields) override;

 private:
  std::string _address = "support@brannick.example";
};

// Opens a page whose address is a text of the game, or else the given one.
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
