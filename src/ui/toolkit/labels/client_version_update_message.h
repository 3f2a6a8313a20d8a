#pragma once

#include <string>

#include "app/contract/extended_behaviour.h"
#include "platform/scene/handle.h"

namespace Brannick::Ui {

class TextSetter;

// Shows the server's message to a client that is too old.
class ClientVersionUpdateMessage : public ExtendedBehaviour {
 public:
  // Must be called before the scene with this component is loaded.
  static void SetMessage(std::string message);

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomOnEnable() override;

 private:
  Platform::Handle<TextSetter> _messageLabel;
};

}  // namespace Brannick::Ui
