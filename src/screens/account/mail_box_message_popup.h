#pragma once

#include <memory>
#include <optional>
#include <string>

#include "app/contract/panel_config.h"
#include "app/contract/panel_type.h"

namespace Brannick::Model {
class Localization;
class PlayerMessage;
}  // namespace Brannick::Model

namespace Brannick::Ui {

// One letter, with what it brings.
struct MailBoxMessagePopupConfig {
  static constexpr auto Screen = PanelType::MailBoxMessagePopup;
  std::shared_ptr<Model::PlayerMessage> Message;
};

// Letters of the game hold tags of texts, so that they follow the player's language; others are
// shown as they were written.
std::string TextOfLetter(Model::Localization& texts, const std::optional<std::string>& written);

}  // namespace Brannick::Ui
