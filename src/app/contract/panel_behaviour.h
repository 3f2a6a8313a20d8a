#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "app/contract/panel_config.h"
#include "app/contract/panel_type.h"
#include "app/contract/scene_object.h"
#include "base/weak.h"
#include "platform/scene/handle.h"

namespace Platform {
class Canvas;
class CanvasGroup;
class InvisibleGraphic;
class RayCaster;
}  // namespace Platform

namespace Brannick {

// Animates a popup open and closed.
class IPopupTweener {
 public:
  virtual ~IPopupTweener() = default;
  virtual bool IsClosing() const = 0;
  virtual void Close(Base::Callback<void()> onClosed) = 0;
  // The popup is asked for again: one that closes, or was closed and kept, grows anew.
  virtual void Reopen() = 0;
};

// Makes copies of a template; they go back to their pool when it is cleared.
class ISpawner {
 public:
  virtual ~ISpawner() = default;
  virtual void Clear() = 0;
};

// The base of every screen and popup. A screen says in its constructor what it is:
//
//   RewardsPopup() : PanelBehaviour(PanelType::RewardsPopup, {.IsFullScreen = false}) {}
//
// and its template is the packed file "UI/Panels/RewardsPopup".
class PanelBehaviour : public SceneObject {
 public:
  ~PanelBehaviour() override = 0;

  using PanelLoadedDelegate = IPanelsManager::PanelLoadedDelegate;
  using Event = Ostrel::Core::BevitorWeakEvent<Ostrel::Core::EventArgs>;

  virtual Brannick::PanelType PanelType() const { return _panelType; }
  const Brannick::PanelConfig& PanelConfig() const { return _panelConfig; }

  // What this opening is about; null before the first one.
  const PanelSetupConfigPointer& SetupConfig() const { return _setupConfig; }
  std::optional<PanelTab> CurrentTab() const;
  void SetCurrentTab(std::optional<PanelTab> tab) const;

  // Opens the screen with its configuration, whatever an override of `Setup` does with it.
  void Open(PanelSetupConfigPointer config);
  // Switches to the tab, now and again a frame later, when all of the screen has woken.
  void OpenTab(std::optional<PanelTab> tab);

  // Plays the closing animation first, if there is one. The callback gets the screen that is shown
  // instead.
  void Close(PanelLoadedDelegate onPanelLoaded);
  virtual void Close();

  virtual void OnPanelShow() { PanelShowEvent.Invoke({}); }
  virtual void OnPanelHide();
  virtual void PanelLoaded() { PanelLoadedEvent.Invoke({}); }
  // Whether this opening is over: when a full screen covers it then, nobody returns to it.
  virtual bool IsDone() const { return false; }
  virtual void OnSystemBackButtonPressed();
  // False when the screen keeps a layer of its own.
  virtual bool SetSortingLayerID(int sortingLayerId);

  // What the screen switches by itself and what must be off all the same while it is hidden.
  struct HiddenComponents {
    std::vector<Platform::CanvasGroup*> CanvasGroups;
    std::vector<Platform::RayCaster*> RayCasters;
  };
  virtual HiddenComponents GetComponentsToHide() { return {}; }

  // Gives back what was spawned.
  void BeforeDestroy();
  void SetupTweener(IPopupTweener& tweener, const Base::Living& life);
  // For developers: the next start begins with this screen. False without their tools.
  bool DEBUG_LaunchToPanel() const;

  void Describe(Platform::Fields& fields) override;

  Event PanelShowEvent;
  Event PanelLoadedEvent;
  Event PanelHideEvent;
  Ostrel::Core::BevitorWeakEvent<Ostrel::Core::GenericEventArgs<PanelTab>> CurrentTabChanged;

 protected:
  explicit PanelBehaviour(Brannick::PanelType panelType, Brannick::PanelConfig panelConfig = {})
      : _panelType(panelType), _panelConfig(panelConfig) {}

  void CustomAwake() override;
  // Fills the screen for one opening. The configuration is also there as `SetupConfig`.
  virtual void Setup(const PanelSetupConfigPointer& config);
  virtual void OpenTab(int32_t tabIndex);
  virtual void CleanupPanel() {}
  // Not while the game waits or a tutorial runs.
  static bool AcceptsSystemBackButton();

  // The configuration of this opening as the screen's own type; null when it is another one.
  template <class Config>
  std::shared_ptr<Config> ConfigAs() const {
    return std::dynamic_pointer_cast<Config>(_setupConfig);
  }
  const Platform::Handle<Platform::Canvas>& MainCanvas() const { return _mainCanvas; }

  // Keeps touches from what lies below the screen. One that only shows something, such as a toast,
  // makes it `Optional` in its `Describe`.
  Platform::Handle<Platform::InvisibleGraphic> _backdrop;

 private:
  Platform::Routine OpenTabTwice(int32_t tabIndex);
  void Hide(const PanelLoadedDelegate& onPanelLoaded) const;

  const Brannick::PanelType _panelType;
  const Brannick::PanelConfig _panelConfig;
  Platform::Handle<Platform::Canvas> _mainCanvas;
  Platform::Handle<Platform::RayCaster> _rayCaster;

  // At run time: neither scenes nor copies know of it.
  PanelSetupConfigPointer _setupConfig;
  std::vector<Platform::Handle<Platform::Canvas>> _canvases;
  Base::Weak<IPopupTweener> _tweener;
  Platform::RoutineHandle _tabRoutine;
};

}  // namespace Brannick
