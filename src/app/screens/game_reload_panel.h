#pragma once

#include <string>

#include "app/contract/panel_behaviour.h"
#include "app/contract/panel_type.h"

namespace Platform {
class Label;
}
namespace Brannick::Ui {
class MultiSwitch;
}

namespace Brannick::App {

struct GameReloadPanelConfig {
  static constexpr auto Screen = PanelType::Reload;
  std::string Message;
};

// Tells the player why the game can't continue, and restarts it when he has confirmed.
class GameReloadPanel : public PanelOf<GameReloadPanelConfig> {
 public:
  GameReloadPanel() : PanelOf({.IsFullScreen = false, .AllowBackAction = false}) {}

  void OkButtonClicked();
  // Keeps the panel above everything else, even above the panel that blocks all input.
  bool SetSortingLayerID(int sortingLayerId) override;

  void Describe(Platform::Fields& fields) override;

 protected:
  void Setup(GameReloadPanelConfig& config) override;

 private:
  Platform::Handle<Platform::Label> _messageLabel;
  Platform::Handle<Ui::MultiSwitch> _messageSwitch;
  Platform::Handle<Ui::MultiSwitch> _errorLogSwitch;  // for developers
  std::string _sortingLayerName = "LoadingScreen";
};

}  // namespace Brannick::App
