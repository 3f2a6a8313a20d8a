/*
 * Stands in for the panels manager where only the wish to open a screen matters. Opened screens
 * gather in a private list that `Take` empties, while toasts, hidden panels and the last tab are
 * public and stay until the test clears them. No panel ever counts as visible.
 */
#pragma once

#include <memory>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

#include "app/contract/panels_manager.h"
#include "base/liveness.h"

// Records which screens are opened, but shows none.
class RecordingPanels final : public Brannick::IPanelsManager, public Base::Living {
 public:
  struct Shown {
    Brannick::PanelType Type;
    Brannick::PanelSetupConfigPointer Config;
  };

  void Open(Brannick::PanelOpening opening, Brannick::PanelOptions options) override {
    // The setup is moved out of the opening, so the record owns it from here on.
    _shown.push_back({opening.Type, std::move(opening.Setup)});
    // Each opening overwrites the tab, and one without a tab resets it to null.
    LastTab = options.Tab;
  }
  void HidePanel(Brannick::PanelType type, PanelLoadedDelegate) override { Hidden.push_back(type); }
  bool IsVisible(Brannick::PanelType) const override { return false; }
  std::shared_ptr<Brannick::PanelInstance> GetVisiblePanelByType(
      Brannick::PanelType) const override {
    return nullptr;
  }
  std::shared_ptr<Brannick::PanelInstance> GetTopMostPanel() const override { return nullptr; }
  // A reference can't be null, so a test that gets here by surprise fails with an exception.
  Brannick::IPanelsOpenGuard& PanelsOpenGuard() override { throw std::logic_error("No guard"); }
  Brannick::IInputBlocker* InputBlocker() const override { return nullptr; }
  Brannick::IAlertManager* AlertManager() const override { return nullptr; }
  Brannick::Ui::QuestProgressNotificationManager* QuestProgressNotificationManager()
      const override {
    return nullptr;
  }
  void Toast(std::string_view tag) override { Toasts.emplace_back(tag); }
  Platform::Camera* Camera() const override { return nullptr; }
  Platform::RectTransform& RectTransform() const override {
    throw std::logic_error("No rectangle");
  }

  // Returns the screens that were opened since the last call.
  std::vector<Shown> Take() { return std::exchange(_shown, {}); }

  std::vector<std::string> Toasts;
  std::vector<Brannick::PanelType> Hidden;
  std::optional<Brannick::PanelTab> LastTab;

 private:
  std::vector<Shown> _shown;
};
