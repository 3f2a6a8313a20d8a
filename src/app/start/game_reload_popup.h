#pragma once

#include <string>

#include "app/contract/extended_behaviour.h"
#include "base/callback.h"
#include "platform/scene/handle.h"

namespace Platform {
class CanvasGroup;
class Label;
}  // namespace Platform

namespace Brannick::App {

// Tells the player at the start why the last run had to end.
class GameReloadPopup : public ExtendedBehaviour {
 public:
  // `onContinue` is called once, when the player has confirmed the message.
  void Show(const std::string& reloadMessage, Base::Callback<void()> onContinue);
  void Hide();
  void OkButtonClicked() { Hide(); }

  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<Platform::Label> _reasonLabel;
  Platform::Handle<Platform::CanvasGroup> _progress;  // hidden while the message is shown
  Base::Callback<void()> _onContinue;
};

}  // namespace Brannick::App
