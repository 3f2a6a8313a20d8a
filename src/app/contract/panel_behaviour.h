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

// Animates the opening and closing of a popup.
class IPopupTweener {
 public:
  virtual ~IPopupTweener() = default;
  virtual bool IsClosing() const = 0;
  virtual void Close(Base::Callback<void()> onClosed) = 0;
  // Called when an existing popup is opened again. If it was closing or closed, its opening
  // animation plays again.
  virtual void Reopen() = 0;
};

// Creates copies of a template. `Clear` returns them to their pool.
class ISpawner {
 public:
  virtual ~ISpawner() = default;
  virtual void Clear() = 0;
};

// The base class of all screens and popups. Screens that are opened with a config derive from
// `PanelOf` below. The others pass their type:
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

  // The config of the current opening; null before the first one.
  const PanelSetupConfigPointer& SetupConfig() const { return _setupConfig; }
  std::optional<PanelTab> CurrentTab() const;
  void SetCurrentTab(std::optional<PanelTab> tab) const;

  // Called by the panels manager for each opening.
  void BeginOpening(PanelSetupConfigPointer config);
  // Switches to the tab now, and again in the next frame, when all components of the screen are
  // awake.
  void OpenTab(std::optional<PanelTab> tab);

  // Plays the closing animation first, if there is one. The callback receives the screen to which
  // the player returns.
  void Close(PanelLoadedDelegate onPanelLoaded);
  virtual void Close();

  virtual void OnPanelShow() { PanelShowEvent.Invoke({}); }
  virtual void OnPanelHide();
  virtual void PanelLoaded() { PanelLoadedEvent.Invoke({}); }
  // Whether the player has finished with the popup, for example by answering its question. If a
  // full screen then covers the popup, the player doesn't return to the popup.
  virtual bool IsDone() const { return false; }
  // Whether the closing animation is running.
  bool IsClosing() const { return _tweener && _tweener->IsClosing(); }
  virtual void OnSystemBackButtonPressed();
  // Returns false if the screen keeps its own layer.
  virtual bool SetSortingLayerID(int sortingLayerId);

  // Components that the screen switches on and off itself, but that must also be off while it is
  // hidden.
  struct HiddenComponents {
    std::vector<Platform::CanvasGroup*> CanvasGroups;
    std::vector<Platform::RayCaster*> RayCasters;
  };
  virtual HiddenComponents GetComponentsToHide() { return {}; }

  // Returns all spawned objects to their pools.
  void BeforeDestroy();
  void SetupTweener(IPopupTweener& tweener, const Base::Living& life);
  // For developers: the next start of the game opens this screen. Returns false without the
  // developer tools.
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
  // Fills the screen each time it is opened, and when the player returns to it from a full screen.
  virtual void Setup() {}
  // Logs that the screen was opened with a config that it doesn't know.
  void WarnOfConfig() const;
  virtual void OpenTab(int32_t tabIndex);
  virtual void CleanupPanel() {}
  // False while the game waits or a tutorial is running.
  static bool AcceptsSystemBackButton();

  const Platform::Handle<Platform::Canvas>& MainCanvas() const { return _mainCanvas; }

  // Keeps touches from reaching what is behind the screen. Required, unless a subclass declares it
  // as `Optional` in its `Describe`, as tooltips do.
  Platform::Handle<Platform::InvisibleGraphic> _backdrop;

 private:
  Platform::Routine OpenTabTwice(int32_t tabIndex);
  void Hide(const PanelLoadedDelegate& onPanelLoaded) const;

  const Brannick::PanelType _panelType;
  const Brannick::PanelConfig _panelConfig;
  Platform::Handle<Platform::Canvas> _mainCanvas;
  Platform::Handle<Platform::RayCaster> _rayCaster;

  // Set at run time, not by layouts.
  PanelSetupConfigPointer _setupConfig;
  std::vector<Platform::Handle<Platform::Canvas>> _canvases;
  Base::Weak<IPopupTweener> _tweener;
  Platform::RoutineHandle _tabRoutine;
};

template <class Config>
class TakesConfig {
 protected:
  ~TakesConfig() = default;
  // Fills the screen each time it is opened. When the player returns to it from a full screen, this
  // is called again with the same `config` object, which keeps all changes that were made to it.
  virtual void Setup(Config& config) = 0;
};

// The base class of screens that derive from another screen and have their own config.
template <class Parent, class First, class... Others>
class PanelOn : public Parent, public TakesConfig<First>, public TakesConfig<Others>... {
 protected:
  using Parent::Setup;
  using TakesConfig<First>::Setup;
  using TakesConfig<Others>::Setup...;

  explicit PanelOn(PanelConfig flags) : Parent(OwnType(), flags) {}
  // Uses the flags of the parent class.
  PanelOn() : Parent(OwnType()) {}
  // Screens whose config can open several screens must say which one they are.
  explicit PanelOn(PanelType type) : Parent(type) {}
  PanelOn(PanelType type, PanelConfig flags) : Parent(type, flags) {}

  void Setup() override {
    if (SetupWith<First>() || (SetupWith<Others>() || ...)) return;
    if (this->SetupConfig()->HasConfig()) this->WarnOfConfig();
    this->SetupConfig()->Keep(std::make_shared<First>());
    SetupWith<First>();
  }

  // The config of the current opening.
  First& OpenedWith() const requires(sizeof...(Others) == 0) {
    const auto& opening = this->SetupConfig();
    const auto config = opening ? opening->template Find<First>() : nullptr;
    if (!config) throw Base::MissingReference("configuration");
    return *config;
  }

 private:
  template <class Config>
  bool SetupWith() {
    // Keeps the config alive, even if the screen is opened again in the meantime.
    const auto config = this->SetupConfig()->template Find<Config>();
    if (config) Setup(*config);
    return config != nullptr;
  }
  static constexpr PanelType OwnType() {
    static_assert(((First::Screen == Others::Screen) && ...), "They open different screens");
    return First::Screen;
  }
};

// The base class of screens that are opened with a config:
//
//   class LetterPopup : public PanelOf<LetterConfig> {
//    public:
//     LetterPopup() : PanelOf({.IsFullScreen = false}) {}
//
//    protected:
//     void Setup(LetterConfig& config) override { _text->SetText(config.Shown.Text); }
//
// A screen can accept several types of configs, and has a `Setup` for each.
template <class... Configs>
class PanelOf : public PanelOn<PanelBehaviour, Configs...> {
 protected:
  using PanelOn<PanelBehaviour, Configs...>::PanelOn;
};

}  // namespace Brannick
