#include "framework/services/device/notification_data.h"

#include "framework/core/kernel/localization.h"

namespace Ostrel::Vantic {

NotificationText NotificationText::FromLexiconTags(Core::ILocalization& localization,
                                                   std::string titleTag, std::string messageTag) {
  return {&localization, std::move(titleTag), std::move(messageTag)};
}

NotificationText NotificationText::FromText(std::string title, std::string message) {
  return {nullptr, std::move(title), std::move(message)};
}

std::string NotificationText::Read(const std::string& text) const {
  return _localization ? _localization->Translate(text, {}) : text;
}

}  // namespace Ostrel::Vantic
