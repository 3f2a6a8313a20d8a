#pragma once

#include <string>

#include "app/contract/panel_behaviour.h"

namespace Platform {
class Label;
}
namespace Brannick::Ui {
class MultiSwitch;
}

namespace Brannick::App {

// Tells the player why the game can't go on, and starts it anew when he has read that.
class GameReloadPanel : public PanelBehaviour {
 public:
  struct Config : PanelSetupConfig {
    explicit Config(std::string message) : Message(std::move(message)) {}
    std::string Message;
  };

  GameReloadPanel() : PanelBehaviour(PanelType::Reload, {.IsFullScreen = false}) {}

  void OkButtonClicked();
  // It stays above everything, also above what blocks all input.
  bool SetSortingLayerID(int sortingLayerId) override;

  void Describe(Platform::Fields& fields) override;

 protected:
  void Setup(const PanelSetupConfigPointer& config) override;

 private:
  Platform::Handle<Platform::Label> _messageLabel;
  Platform::Handle<Ui::MultiSwitch> _messageSwitch;
  Platform::Handle<Ui::MultiSwitch> _errorLogSwitch;  // for developers
  std::string _sortingLayerName = "LoadingScreen";
};

}  // namespace Brannick::App
