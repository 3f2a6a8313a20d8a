#include "app/panels/panels_manager.h"

#include <algorithm>
#include <ranges>

#include "app/contract/alerts.h"
#include "app/contract/audio.h"
#include "app/contract/input_blocker.h"
#include "app/contract/main_screen.h"
#include "app/contract/overlay.h"
#include "app/contract/service_locator.h"
#include "app/contract/tutorial_state.h"
#include "app/contract/tutorials.h"
#include "app/panels/loading_panels_manager.h"
#include "app/panels/panels_open_guard.h"
#include "app/panels/system_back_event_dispatcher.h"
#include "base/format.h"
#include "data/root/data_root.h"
#include "data/tables/static/game_settings.h"
#include "framework/core/kernel/code_statics.h"
#include "framework/core/kernel/localization.h"
#include "framework/core/utils/string_extensions.h"
#include "framework/services/analytics/analytics_container.h"
#include "framework/services/analytics/analytics_event.h"
#include "framework/services/assets/resource_cleaner.h"
#include "framework/services/device/device_info.h"
#include "framework/services/device/notification_manager.h"
#include "framework/services/performance/performance_monitor.h"
#include "model/player/current_player_services.h"
#include "model/player/preserve_screens.h"
#include "model/texts/localization.h"
#include "model/tutorials/tutorials.h"
#include "platform/content/content.h"
#include "platform/device/host.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/camera.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/sorting.h"
#include "services/log/glog.h"
#include "services/log/logs_composer.h"
#include "services/social/rate_us_manager.h"
#include "services/social/social_manager.h"
#include "services/store/brannick_store.h"
#include "services/support/support_desk.h"
#include "ui/toolkit/banners/quest_progress_notification_manager.h"

namespace Brannick::App {
namespace {

const Platform::Registered<IOverlay, PanelsManager> registered;

using Ostrel::Core::Utils::StringExtensions::ToUnderscore;

constexpr PanelType kFirstPanel = PanelType::MainScreen;

// Returns the ids of the layers "UI-1", "UI-2" and so on.
std::vector<int> FindSortingLayers() {
  std::vector<int> ids;
  for (int number = 1;; ++number) {
    const int id = Platform::SortingLayers::Current().IdOf(Base::Format("UI-{0}", number));
    if (id == 0) return ids;
    ids.push_back(id);
  }
}

}  // namespace

PanelsManager::PanelsManager() = default;
PanelsManager::~PanelsManager() = default;

void PanelsManager::CustomAwake() {
  SceneObject::CustomAwake();
  Services().SetPanelsManager(this);
  _panelsOpenGuard = std::make_unique<App::PanelsOpenGuard>(Services());
  _panelsSettings.emplace();
  _sortingLayerIds = FindSortingLayers();
  _camera = &Platform::Camera::Main();
  if (_systemBackEventDispatcher) {
    _systemBackEventDispatcher->BackButtonPressedEvent.SubscribeOnceAsWeak(
        {this, &PanelsManager::OnSystemBackButtonPressed});
  }
}

void PanelsManager::CustomStart() {
  SceneObject::CustomStart();
  ShowFirstScreen();
}

Platform::RectTransform& PanelsManager::RectTransform() const {
  return dynamic_cast<Platform::RectTransform&>(Transform());
}

Ui::QuestProgressNotificationManager* PanelsManager::QuestProgressNotificationManager() const {
  return _questProgressNotificationManager.Get();
}

void PanelsManager::Toast(std::string_view tag) {
  if (!_alertManager) return;
  _alertManager->Show({Services().Localization()->Translate(tag, {})});
}

void PanelsManager::ShowFirstScreen() {
  const auto& services = Services();
  const auto& settings = Platform::Host::Current().Settings();
  if (Ostrel::Core::CodeStatics::EnableDevelopmentTools() &&
      settings->Has(DEBUG_PANEL_TO_LAUNCH_KEY_NAME)) {
    const std::string name = settings->GetText(DEBUG_PANEL_TO_LAUNCH_KEY_NAME);
    settings->Delete(DEBUG_PANEL_TO_LAUNCH_KEY_NAME);
    const PanelType type = Base::ParseEnum<PanelType>(name).value_or(PanelType::Unknown);
    GLog::Info(Base::Format("Launching in debug mode to screen: {0}", type));
    return Show({.Type = type});
  }
  if (auto* const tutorials = services.TutorialManager()) tutorials->Initialize();
  services.CurrentPlayer()->CollectionManager().Initialize();
  auto* const social = services.SocialManager();
  if (StartInitialTutorial()) {
    if (social && social->Login()) social->Login()->TryLogin();
    return;
  }
  ShowDefaultPanel();
  if (auto* const notifications = services.NotificationManager()) notifications->AskForToken();
  if (auto* const rating = services.RateUsManager()) rating->Initialize();
  if (social) social->Connect();
  if (auto* const support = services.HelpshiftService()) support->Initialize();
}

// Returns false if there is no tutorial to start. The tutorial opens the screens that it needs, and
// ends on the main screen.
bool PanelsManager::StartInitialTutorial() {
  static constexpr std::string_view tutorialType = "Initial";
  auto& services = Services();
  ITutorialManager* const tutorials = services.TutorialManager();
  if (services.DataRoot()->GameSettings().TutorialEnabled() == 0 || !tutorials ||
      !services.DataRoot()->TutorialsCache().GetTutorial(tutorialType) ||
      tutorials->IsTutorialCompleted(tutorialType)) {
    return false;
  }
  const auto* const mainScreen =
      _panelsSettings->GetTemplate(kFirstPanel)->Object().Get<PanelBehaviour>();
  _history.AddPanel({kFirstPanel, mainScreen->PanelConfig(), std::make_shared<PanelSetupConfig>()});
  tutorials->StartTutorial(tutorialType);
  return true;
}

void PanelsManager::ShowDefaultPanel() {
  Show({.Type = kFirstPanel, .Tab = MainScreenType::Home, .ForcesSetup = false});
}

void PanelsManager::Open(PanelOpening opening, PanelOptions options) {
  Show({.Type = opening.Type,
        .Config = std::move(opening.Setup),
        .OnPanelLoaded = std::move(options.OnLoaded),
        .Tab = options.Tab});
}

void PanelsManager::Show(Opening opening) {
  // Once the player has been told that the game restarts, no other screen opens.
  if (opening.Type != PanelType::Reload && IsVisible(PanelType::Reload)) return;
  if (!opening.IsReturn && _panelsOpenGuard->IsPanelLocked(opening.Type, true)) return;
  const std::string line = Base::Format("showing panel: {0}", opening.Type);
  LogsComposer::AddToBatch(LogsComposer::LogsBatchName::NeverLoadingOffers, line, "PLAYER_ACTIONS");
  GLog::Info(line);

  const Panel panel = InstantiateOrReuse(opening.Type);
  if (!panel) {
    GLog::Error(Base::Format("Could not instantiated panel of type: {0}", opening.Type));
    return opening.OnPanelLoaded(nullptr);
  }
  Platform::Destroy(_startPicture.Get());
  if (!opening.IsReturn) SaveInHistory(opening, panel);
  const Panel previous = std::exchange(_currentPanel, panel);

  auto& services = Services();
  if (auto* const monitor = services.PerformanceMonitor()) {
    monitor->Mark("gui.panel." + ToUnderscore(Base::EnumText(opening.Type)));
  }
  CleanMemory(*panel);
  if (auto* const notifications = services.NotificationManager()) notifications->SendToken();

  const bool wasVisible = panel->IsVisible();
  if (wasVisible && panel->PanelBehaviour()) panel->PanelBehaviour()->PanelLoaded();
  // `PanelLoaded` above may have hidden the screen. It must then be set up again.
  const bool isNews = !wasVisible || !panel->IsVisible();
  SendAnalyticsEvent(*panel);
  panel->PrepareSetup();
  if ((isNews || opening.ForcesSetup) && panel->PanelBehaviour()) {
    panel->PanelBehaviour()->BeginOpening(opening.Config);
  }
  if (panel->PanelBehaviour()) panel->PanelBehaviour()->OpenTab(opening.Tab);
  AfterLoading(opening, panel, previous);
}

void PanelsManager::SaveInHistory(const Opening& opening, const Panel& panel) {
  if (panel->Config().IsFullScreen) {
    for (const Panel& covered : _instantiatedPanels) {
      const auto* const behaviour = covered->PanelBehaviour();
      if (behaviour && covered->IsVisible() && (behaviour->IsDone() || behaviour->IsClosing())) {
        _history.RemovePanel(covered->Type());
      }
    }
  }
  const bool isOpenedOverItself = _currentPanel && _currentPanel->Type() == opening.Type;
  if (opening.Type == kFirstPanel) {
    _history.Clear();
  } else if (isOpenedOverItself && _history.HasPanel(opening.Type)) {
    _history.RemovePanel(opening.Type);
  }
  _history.AddPanel({opening.Type, panel->Config(), opening.Config});
}

PanelsManager::Panel PanelsManager::InstantiateOrReuse(PanelType type) {
  const auto known = std::ranges::find_if(_instantiatedPanels, [&](const Panel& panel) {
    return panel->PanelBehaviour() && panel->Type() == type;
  });
  if (known == _instantiatedPanels.end()) return Instantiate(type);
  std::rotate(known, known + 1, _instantiatedPanels.end());
  return _instantiatedPanels.back();
}

PanelsManager::Panel PanelsManager::Instantiate(PanelType type) {
  const std::string path = _panelsSettings->GetPanelAssetPath(type);
  if (path.empty()) {
    GLog::Error("cannot find panel prefab resource path", {std::string(Base::EnumText(type))});
  } else {
    GLog::Info("loading panel from resources: " + path);
  }
  const auto layout = _panelsSettings->GetTemplate(type);
  if (!layout || !layout->Object().Get<PanelBehaviour>()) {
    GLog::Error(Base::Format("Could not find panel of type: {0}", type));
    return nullptr;
  }
  Platform::GameObject& object = layout->Instantiate(_panelsRoot.Get());
  object.MakeFirst();
  using enum PanelInstance::SwitchMethod;
  const auto method =
      Services().DataRoot()->GameSettings().PanelSwitchingMethod() == 1 ? CanvasGroups : Activation;
  auto& behaviour = *object.Get<PanelBehaviour>();
  if (!_sortingLayerIds.empty()) behaviour.SetSortingLayerID(_sortingLayerIds.front());
  return _instantiatedPanels.emplace_back(std::make_shared<PanelInstance>(behaviour, method));
}

void PanelsManager::CleanMemory(const PanelInstance& panel) {
  const auto& services = Services();
  if (!panel.Config().IsFullScreen || panel.IsVisible() || !services.PerformanceMonitor()) return;
  if (++_fullScreenShowCounter < services.PerformanceMonitor()->MemoryCleanFrequency()) return;
  GLog::Info("Invoke Resource Cleaner");
  _fullScreenShowCounter = 0;
  services.ResourceCleaner()->Clean({.Force = true, .ForceUnload = true});
}

void PanelsManager::SendAnalyticsEvent(const PanelInstance& panel) const {
  if (!panel.PanelBehaviour() || !panel.Config().SendAnalytics) return;
  Ostrel::Analytics::AnalyticsEvent event("visited_panels");
  event.SetValue(std::string(Base::EnumText(panel.Type())));
  Services().Analytics()->SendEvent(event);
}

void PanelsManager::AfterLoading(const Opening& opening, const Panel& panel,
                                 const Panel& previous) {
  // While the screen was being opened, it may have opened another one or returned to the previous
  // one.
  const bool isOnTop = panel == _currentPanel && panel->PanelBehaviour();
  if (isOnTop && previous && previous != panel && panel->Config().IsFullScreen) {
    previous->SetVisible(false);
  }
  ValidatePanels();
  SortPanels();
  if (opening.TellsLoaded && !_loadingPanelsManager->IsVisible() && panel->PanelBehaviour()) {
    panel->PanelBehaviour()->PanelLoaded();
  }
  const auto& services = Services();
  services.AudioManager()->NotifyPanelSwitch(opening.Type);
  if (auto* const tutorials = services.TutorialManager()) {
    tutorials->NotifyPanelSwitch(opening.Type);
  }
  const bool isQuiet = opening.Type == PanelType::MainScreen && !IsTutorialActive(services);
  if (isQuiet && services.Store()) services.Store()->CheckUnverifiedTransactions();
  if (opening.TellsLoaded) TellLoaded(panel, opening.OnPanelLoaded);
}

void PanelsManager::TellLoaded(const Panel& panel, const PanelLoadedDelegate& onPanelLoaded) {
  onPanelLoaded(panel.get());
  PanelLoaded.Invoke(PanelLoadedEventArgs(panel));
}

// Shows all panels from the topmost one down to the first full screen, and hides those below it.
void PanelsManager::ValidatePanels() {
  bool isCovered = false;
  for (size_t i = _instantiatedPanels.size(); i-- > 0;) {
    if (i >= _instantiatedPanels.size()) continue;  // RemoveCovered may have removed several panels
    const Panel panel = _instantiatedPanels[i];
    if (isCovered || !panel->PanelBehaviour()) {
      RemoveCovered(i);
    } else {
      isCovered = panel->Config().IsFullScreen;
      panel->SetVisible(true);
    }
  }
}

void PanelsManager::RemoveCovered(size_t index) {
  const Panel panel = _instantiatedPanels[index];
  panel->SetVisible(false);
  if (panel->PanelBehaviour() && KeepsScreen(panel->Type())) return;
  std::erase(_instantiatedPanels, panel);
  if (!panel->PanelBehaviour()) return;
  panel->PanelBehaviour()->BeforeDestroy();
  Platform::Destroy(&panel->PanelBehaviour()->Object());
}

bool PanelsManager::KeepsScreen(PanelType type) const {
  using namespace Ostrel::Vantic;
  const auto& services = Services();
  auto* const monitor = services.PerformanceMonitor();
  const bool isHd =
      !monitor || monitor->GraphicQuality() == Performance::DeviceGraphicsQuality::Quality100;
  const Model::PreserveScreensCache& kept = services.DataRoot()->PreserveScreensCache();
  static_assert(DeviceInfo::Platform == Devices::Platform::Android,
                "Others have lists of their own");
  const auto screens = isHd ? kept.KeepScreensAndroidHD() : kept.KeepScreensAndroidSD();
  return std::ranges::find(screens, type) != screens.end();
}

void PanelsManager::SortPanels() const {
  const std::vector<Panel> panels = _instantiatedPanels;
  for (const Panel& panel : std::views::reverse(panels))
    panel->PanelBehaviour()->Object().MakeFirst();
  size_t layer = 0;
  for (const Panel& panel : panels) {
    if (_sortingLayerIds.empty()) return;
    if (!panel->PanelBehaviour()->SetSortingLayerID(_sortingLayerIds[layer])) continue;
    if (layer + 1 < _sortingLayerIds.size()) {
      ++layer;
    } else {
      GLog::Warning(
          Base::Format("max number of sorting layers for ui panels reached, index: {0}", layer));
    }
  }
}

void PanelsManager::HidePanel(PanelType type, PanelLoadedDelegate onPanelLoaded) {
  const auto removed = _history.RemovePanel(type);
  if (!removed) {
    const std::string name(Base::EnumText(type));
    if (!IsVisible(type)) {
      return GLog::Warning("Trying to hide panel, but panel is not visible", {name});
    }
    GLog::Error(Base::Format("Can't find panel to remove in last group, Showing default panel: {0}",
                             kFirstPanel),
                {name});
    return ShowDefaultPanel();
  }
  PushAtBack(type);
  const bool isFullScreen = removed->PanelConfig.IsFullScreen;
  if (const SavedPanelConfig* const last = _history.GetLastPanel()) {
    if (isFullScreen) return ReturnToLastGroup(onPanelLoaded);
    return Show({.Type = last->Type,
                 .Config = last->SetupConfig,
                 .OnPanelLoaded = std::move(onPanelLoaded),
                 .Tab = last->SetupConfig->CurrentTab,
                 // If a screen was opened over itself, this fills it again with its earlier
                 // content.
                 .ForcesSetup = last->Type == type,
                 .IsReturn = true});
  }
  GLog::Error(isFullScreen ? "Can't find saved fullscreen panel to open"
                           : "Can't find saved panels to open",
              {Base::Format("hiding panelType:{0}\nisFullScreen:{1}\nShowing default panel: {2}",
                            type, isFullScreen, kFirstPanel)});
  ShowDefaultPanel();
}

void PanelsManager::ReturnToLastGroup(const PanelLoadedDelegate& onPanelLoaded) {
  const PanelsGroups::PanelsGroup group = _history.LastGroup();
  for (const SavedPanelConfig& saved : group) {
    Show({.Type = saved.Type,
          .Config = saved.SetupConfig,
          .Tab = saved.SetupConfig->CurrentTab,
          .IsReturn = true,
          .TellsLoaded = false});
  }
  for (size_t i = 0; i < group.size(); ++i) {
    const Panel panel = GetVisiblePanelByType(group[i].Type);
    if (!panel) continue;
    panel->PanelBehaviour()->PanelLoaded();
    TellLoaded(panel, i + 1 == group.size() ? onPanelLoaded : PanelLoadedDelegate());
  }
}

void PanelsManager::PushAtBack(PanelType type) {
  const auto panel = std::ranges::find(_instantiatedPanels, GetVisiblePanelByType(type));
  if (panel == _instantiatedPanels.end()) return;
  std::rotate(_instantiatedPanels.begin(), panel, panel + 1);
}

bool PanelsManager::IsVisible(PanelType type) const {
  return GetVisiblePanelByType(type) != nullptr;
}

std::shared_ptr<PanelInstance> PanelsManager::GetVisiblePanelByType(PanelType type) const {
  for (const Panel& panel : _instantiatedPanels) {
    if (panel->PanelBehaviour() && panel->Type() == type && panel->IsVisible()) return panel;
  }
  return nullptr;
}

std::shared_ptr<PanelInstance> PanelsManager::GetTopMostPanel() const {
  return _instantiatedPanels.empty() ? nullptr : _instantiatedPanels.back();
}

// Closes the topmost overlay on a screen, and returns whether there was one.
bool PanelsManager::CloseOverlay(const Platform::GameObject& screen) const {
  if (_inputBlocker && _inputBlocker->IsBlocking()) return false;
  const auto overlays = screen.GetAllInChildren<IOverlay>();
  return std::any_of(overlays.rbegin(), overlays.rend(),
                     [](IOverlay* overlay) { return overlay->CloseOverlay(); });
}

void PanelsManager::OnSystemBackButtonPressed(const Ostrel::Core::EventArgs&) {
  if (IsTutorialActive(Services())) return;
  const SavedPanelConfig* const last = _history.GetLastPanel();
  if (!last) {
    return GLog::Error("Can't invoke OnSystemBackButtonPressed because last panel config is null");
  }
  if (!last->PanelConfig.AllowBackAction) return;
  const Panel panel = GetVisiblePanelByType(last->Type);
  if (!panel) {
    return GLog::Error("Can't invoke OnSystemBackButtonPressed because panelInstance is null");
  }
  if (CloseOverlay(panel->PanelBehaviour()->Object())) return;
  panel->PanelBehaviour()->OnSystemBackButtonPressed();
}

void PanelsManager::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_panelsRoot, _inputBlocker, _alertManager, _questProgressNotificationManager,
                _loadingPanelsManager));
  fields.Optional(FIELDS(_startPicture));
  fields.SameObject(FIELDS(_systemBackEventDispatcher));
}

}  // namespace Brannick::App
