#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "app/contract/forward.h"
#include "app/contract/panel_config.h"
#include "app/contract/scene_object.h"
#include "base/missing_reference.h"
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

// The base of every screen and popup. Those that are opened with something derive from `PanelOf`
// below; the others say which screen they are:
//
//   HelpPopup() : PanelBehaviour(PanelType::HelpPopup, {.IsFullScreen = false}) {}
//
// The template is the packed file "UI/Panels/HelpPopup".
class PanelBehaviour : public SceneObject {
 public:
  static constexpr bool kIsPanel = true;  // read by Platform::ClassInfo

  ~PanelBehaviour() override = 0;

  using PanelLoadedDelegate = IPanelsManager::PanelLoadedDelegate;
  using Event = Ostrel::Core::BevitorWeakEvent<Ostrel::Core::EventArgs>;

  virtual Brannick::PanelType PanelType() const { return _panelType; }
  const Brannick::PanelConfig& PanelConfig() const { return _panelConfig; }

  // What this opening is about; null before the first one.
  const PanelSetupConfigPointer& SetupConfig() const { return _setupConfig; }
  std::optional<PanelTab> CurrentTab() const;
  void SetCurrentTab(std::optional<PanelTab> tab) const;

  // The manager calls it for each opening.
  void BeginOpening(PanelSetupConfigPointer config);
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
  // Its closing animation runs.
  bool IsClosing() const { return _tweener && _tweener->IsClosing(); }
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
  // Fills the screen for one opening, also when the player returns to it from a full screen.
  virtual void Setup() {}
  // It was opened with something that it doesn't know, and goes on with its default.
  void WarnOfConfig() const;
  virtual void OpenTab(int32_t tabIndex);
  virtual void CleanupPanel() {}
  // Not while the game waits or a tutorial runs.
  static bool AcceptsSystemBackButton();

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

template <class Config>
class TakesConfig {
 protected:
  ~TakesConfig() = default;
  // Fills the screen for one opening, also when the player returns to it from a full screen. What
  // is changed in the configuration, now or later, is there again then.
  virtual void Setup(Config& config) = 0;
};

// A screen that derives from another one, and is opened with something of its own.
template <class Parent, class First, class... Others>
class PanelOn : public Parent, public TakesConfig<First>, public TakesConfig<Others>... {
 protected:
  using Parent::Setup;
  using TakesConfig<First>::Setup;
  using TakesConfig<Others>::Setup...;

  // Without flags the parent's own ones hold.
  explicit PanelOn(PanelConfig flags) : Parent(OwnType(), flags) {}
  PanelOn() : Parent(OwnType()) {}
  // For one of several screens that are opened with the same.
  explicit PanelOn(PanelType type) : Parent(type) {}
  PanelOn(PanelType type, PanelConfig flags) : Parent(type, flags) {}

  void Setup() override {
    if (SetupWith<First>() || (SetupWith<Others>() || ...)) return;
    if (this->SetupConfig()->HasConfig()) this->WarnOfConfig();
    this->SetupConfig()->Keep(std::make_shared<First>());
    SetupWith<First>();
  }

  // What the running opening is about.
  First& OpenedWith() const requires(sizeof...(Others) == 0) {
    const auto& opening = this->SetupConfig();
    const auto config = opening ? opening->template Find<First>() : nullptr;
    if (!config) throw Base::MissingReference("configuration");
    return *config;
  }

 private:
  template <class Config>
  bool SetupWith() {
    // It stays, also if the screen is opened anew meanwhile.
    const auto config = this->SetupConfig()->template Find<Config>();
    if (config) Setup(*config);
    return config != nullptr;
  }
  static constexpr PanelType OwnType() {
    static_assert(((First::Screen == Others::Screen) && ...), "They open different screens");
    return First::Screen;
  }
};

// A screen that is opened with something:
//
//   class LetterPopup : public PanelOf<LetterConfig> {
//    public:
//     LetterPopup() : PanelOf({.IsFullScreen = false}) {}
//
//    protected:
//     void Setup(LetterConfig& config) override { _text->SetText(config.Shown.Text); }
//
// It may be opened with several types, and has a `Setup` for each.
template <class... Configs>
class PanelOf : public PanelOn<PanelBehaviour, Configs...> {
 protected:
  using PanelOn<PanelBehaviour, Configs...>::PanelOn;
};

}  // namespace Brannick
