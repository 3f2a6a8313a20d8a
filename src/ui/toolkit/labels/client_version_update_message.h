#pragma once

#include <string>

#include "app/contract/extended_behaviour.h"
#include "platform/scene/handle.h"

namespace Brannick::Ui {

class TextSetter;

// Shows what the server says to a client that is too old for it.
class ClientVersionUpdateMessage : public ExtendedBehaviour {
 public:
  // Before its scene is loaded.
  static void SetMessage(std::string message);

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomOnEnable() override;

 private:
  Platform::Handle<TextSetter> _messageLabel;
};

}  // namespace Brannick::Ui
