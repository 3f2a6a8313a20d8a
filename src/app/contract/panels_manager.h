#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string_view>

#include "app/contract/forward.h"
#include "app/contract/panel_config.h"
#include "base/callback.h"
#include "framework/core/events/weak_event.h"

namespace Platform {
class Camera;
class RectTransform;
}  // namespace Platform

namespace Brannick {

// Knows which screens the player hasn't unlocked yet.
class IPanelsOpenGuard {
 public:
  virtual ~IPanelsOpenGuard() = default;

  // If `showAlert` is true, a message tells the player why the screen is locked.
  virtual bool IsPanelLocked(PanelType type, bool showAlert) = 0;
  virtual bool IsPanelTabLocked(PanelType type, PanelTab tab) = 0;
  // Returns nullopt if no level is required.
  virtual std::optional<uint16_t> GetUnlockLevel(PanelType type,
                                                 std::optional<PanelTab> tab = std::nullopt) = 0;
  // The number of the campaign level that the player has reached.
  virtual int32_t CampaignNo() = 0;

  Ostrel::Core::BevitorWeakEvent<Ostrel::Core::EventArgs> FlagsUpdated;
};

// Opens, stacks and closes all screens.
class IPanelsManager {
 public:
  // The developer setting with the name of the screen that the next start opens.
  static constexpr std::string_view DEBUG_PANEL_TO_LAUNCH_KEY_NAME = "DEBUG_PANEL_TO_LAUNCH";

  // Called with null if there is no such screen.
  using PanelLoadedDelegate = Base::Callback<void(PanelInstance*)>;
  struct PanelLoadedEventArgs : Ostrel::Core::EventArgs {
    explicit PanelLoadedEventArgs(std::shared_ptr<PanelInstance> panel)
        : LoadedPanel(std::move(panel)) {}
    std::shared_ptr<PanelInstance> LoadedPanel;
  };

  virtual ~IPanelsManager() = default;

  // Does nothing if the player hasn't unlocked the screen yet.
  virtual void Open(PanelOpening opening, PanelOptions options = {}) = 0;
  // The callback receives the screen to which the player returns.
  virtual void HidePanel(PanelType type, PanelLoadedDelegate onPanelLoaded = {}) = 0;

  virtual bool IsVisible(PanelType type) const = 0;
  // Returns null if no such screen is visible.
  virtual std::shared_ptr<PanelInstance> GetVisiblePanelByType(PanelType type) const = 0;
  virtual std::shared_ptr<PanelInstance> GetTopMostPanel() const = 0;

  virtual IPanelsOpenGuard& PanelsOpenGuard() = 0;
  // The next three functions return null after the scene has been destroyed.
  virtual IInputBlocker* InputBlocker() const = 0;
  virtual IAlertManager* AlertManager() const = 0;
  virtual Ui::QuestProgressNotificationManager* QuestProgressNotificationManager() const = 0;
  // Shows a short message. `tag` is the key of its translation.
  virtual void Toast(std::string_view tag) = 0;
  virtual Platform::Camera* Camera() const = 0;
  virtual Platform::RectTransform& RectTransform() const = 0;

  Ostrel::Core::BevitorWeakEvent<PanelLoadedEventArgs> PanelLoaded;
};

}  // namespace Brannick
