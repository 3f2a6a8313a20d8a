#pragma once

#include <memory>

#include "app/contract/panel_config.h"
#include "app/contract/panel_type.h"

namespace Brannick::Model {
class PlayerMessage;
}  // namespace Brannick::Model

namespace Brannick::Ui {

// One letter, with what it brings.
struct MailBoxMessagePopupConfig {
  static constexpr auto Screen = PanelType::MailBoxMessagePopup;
  std::shared_ptr<Model::PlayerMessage> Message;
};

}  // namespace Brannick::Ui
