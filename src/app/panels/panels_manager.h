#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "app/contract/alerts.h"
#include "app/contract/input_blocker.h"
#include "app/contract/panel_behaviour.h"
#include "app/contract/panel_instance.h"
#include "app/panels/panels_groups.h"
#include "app/panels/panels_settings.h"
#include "platform/ui/camera.h"

namespace Brannick::App {

class LoadingPanelsManager;
class SystemBackEventDispatcher;

// A component of the main scene. It creates screens from their templates, keeps or destroys the
// ones that are covered by others, and remembers the way back.
//
// Any call into a screen may open, close or destroy screens, even the caller's own. So nothing here
// holds a reference into its lists across such a call.
class PanelsManager : public SceneObject, public IPanelsManager {
 public:
  PanelsManager();
  ~PanelsManager() override;

  void Open(PanelOpening opening, PanelOptions options) override;
  void HidePanel(PanelType type, PanelLoadedDelegate onPanelLoaded) override;

  bool IsVisible(PanelType type) const override;
  std::shared_ptr<PanelInstance> GetVisiblePanelByType(PanelType type) const override;
  std::shared_ptr<PanelInstance> GetTopMostPanel() const override;

  IPanelsOpenGuard& PanelsOpenGuard() override { return *_panelsOpenGuard; }
  IInputBlocker* InputBlocker() const override { return _inputBlocker.Get(); }
  IAlertManager* AlertManager() const override { return _alertManager.Get(); }
  Ui::QuestProgressNotificationManager* QuestProgressNotificationManager() const override;
  void Toast(std::string_view tag) override;
  Platform::Camera* Camera() const override { return _camera.Get(); }
  Platform::RectTransform& RectTransform() const override;

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomStart() override;

 private:
  using Panel = std::shared_ptr<PanelInstance>;

  struct Opening {
    PanelType Type;
    PanelSetupConfigPointer Config = std::make_shared<PanelSetupConfig>();
    PanelLoadedDelegate OnPanelLoaded = {};
    std::optional<PanelTab> Tab = std::nullopt;
    bool ForcesSetup = true;  // sets up the screen even if it is already visible
    // Returns to a screen in the history, and leaves the history unchanged.
    bool IsReturn = false;
    bool TellsLoaded = true;
  };

  void ShowFirstScreen();
  bool StartInitialTutorial();
  void ShowDefaultPanel();

  void Show(Opening opening);
  void SaveInHistory(const Opening& opening, const Panel& panel);
  void AfterLoading(const Opening& opening, const Panel& panel, const Panel& previous);
  void TellLoaded(const Panel& panel, const PanelLoadedDelegate& onPanelLoaded);

  Panel InstantiateOrReuse(PanelType type);
  Panel Instantiate(PanelType type);
  void CleanMemory(const PanelInstance& panel);
  void SendAnalyticsEvent(const PanelInstance& panel) const;

  void ValidatePanels();
  void RemoveCovered(size_t index);
  bool KeepsScreen(PanelType type) const;
  void SortPanels() const;

  void ReturnToLastGroup(const PanelLoadedDelegate& onPanelLoaded);
  void PushAtBack(PanelType type);
  bool CloseOverlay(const Platform::GameObject& screen) const;
  void OnSystemBackButtonPressed(const Ostrel::Core::EventArgs& args);

  Platform::Handle<Platform::GameObject> _panelsRoot;
  Platform::Handle<Platform::GameObject> _startPicture;  // shown until the first screen opens
  Platform::Handle<IInputBlocker> _inputBlocker;
  Platform::Handle<IAlertManager> _alertManager;
  Platform::Handle<Ui::QuestProgressNotificationManager> _questProgressNotificationManager;
  Platform::Handle<LoadingPanelsManager> _loadingPanelsManager;
  Platform::Handle<SystemBackEventDispatcher> _systemBackEventDispatcher;

  // Set at run time, not by layouts.
  std::optional<PanelsSettings> _panelsSettings;
  std::unique_ptr<IPanelsOpenGuard> _panelsOpenGuard;
  Platform::Handle<Platform::Camera> _camera;
  std::vector<int> _sortingLayerIds;
  Panel _currentPanel;
  uint32_t _fullScreenShowCounter = 0;
  PanelsGroups _history;
  std::vector<Panel> _instantiatedPanels;  // from the lowest to the topmost
};

}  // namespace Brannick::App
