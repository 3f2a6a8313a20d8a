#pragma once

#include <memory>

#include "app/contract/panel_config.h"
#include "app/contract/panel_type.h"

namespace Brannick::Model {
class PlayerMessage;
}  // namespace Brannick::Model

namespace Brannick::Ui {

// Opens a letter with its rewards.
struct MailBoxMessagePopupConfig {
  static constexpr auto Screen = PanelType::MailBoxMessagePopup;
  std::shared_ptr<Model::PlayerMessage> Message;
};

}  // namespace Brannick::Ui
