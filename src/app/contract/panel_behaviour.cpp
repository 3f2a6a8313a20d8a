/*
 * Runs the life of a screen from opening to hiding. BeginOpening stores the config of this opening
 * and lets Setup fill the screen; Close plays the closing animation, if a tweener is attached, and
 * then asks the panels manager to hide the screen by its type. The current tab lives in that
 * shared config, not in the panel, so it belongs to one opening. CustomAwake must run before
 * SetSortingLayerID, which goes through the canvases collected there.
 */
#include "app/contract/panel_behaviour.h"

#include "app/contract/input_blocker.h"
#include "app/contract/panel_type.h"
#include "app/contract/service_locator.h"
#include "app/contract/tutorial_state.h"
#include "base/format.h"
#include "framework/core/kernel/code_statics.h"
#include "framework/core/threading/coroutine_runner.h"
#include "platform/device/host.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/theme/popup.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphic.h"
#include "services/log/glog.h"

namespace Brannick {
namespace {

const Platform::Registered<ISpawner, IPopupTweener, PanelBehaviour> registered;

const Platform::PopupTest popups([](const Platform::GameObject& root) {
  const auto* const panel = root.Get<PanelBehaviour>();
  return panel && !panel->PanelConfig().IsFullScreen;
});

}  // namespace

PanelBehaviour::~PanelBehaviour() = default;

std::optional<PanelTab> PanelBehaviour::CurrentTab() const {
  return _setupConfig ? _setupConfig->CurrentTab : std::nullopt;
}

// Const because only the shared config changes, not the panel. Before the first opening there is
// no config, and the tab is dropped.
void PanelBehaviour::SetCurrentTab(std::optional<PanelTab> tab) const {
  if (_setupConfig) _setupConfig->CurrentTab = tab;
}

void PanelBehaviour::CustomAwake() {
  SceneObject::CustomAwake();
  if (!_mainCanvas) {
    GLog::Warning(Base::Format("Main canvas is missing in panel: {0}", PanelType()));
  }
  // Popups whose layout has no opening and closing animation get the default one.
  const Platform::ClassInfo* const movement = Platform::ClassInfo::Of<IPopupTweener>().Default();
  if (!_panelConfig.IsFullScreen && movement && !Object().Get<IPopupTweener>())
    Object().Add(*movement);
  for (Platform::Canvas* const canvas : Object().GetAllInChildren<Platform::Canvas>(true))
    _canvases.emplace_back(canvas);
}

void PanelBehaviour::BeginOpening(PanelSetupConfigPointer config) {
  if (_tweener) _tweener->Reopen();
  // The config must be in place before Setup runs, because the Setup of PanelOn looks up its typed
  // config in it.
  _setupConfig = std::move(config);
  Setup();
}

void PanelBehaviour::WarnOfConfig() const {
  GLog::Error(Base::Format("{0} was opened with the configuration of another screen", PanelType()));
}

void PanelBehaviour::OpenTab(int32_t /*tabIndex*/) {}

void PanelBehaviour::OpenTab(std::optional<PanelTab> tab) {
  if (!tab) return;
  // Ends the second call of an earlier switch. When tabs 1 and 2 are requested in the same frame,
  // the calls are 1, 2 and then 2 in the next frame; otherwise tab 1 would also be opened again
  // there.
  _tabRoutine.Stop();
  // Routines of this runner continue while the screen is hidden.
  _tabRoutine = Services().CoroutineRunner()->Run(OpenTabTwice(tab->Index()), this);
}

Platform::Routine PanelBehaviour::OpenTabTwice(int32_t tabIndex) {
  OpenTab(tabIndex);
  co_await Platform::NextFrame();
  OpenTab(tabIndex);
}

void PanelBehaviour::OnPanelHide() {
  CleanupPanel();
  PanelHideEvent.Invoke({});
}

void PanelBehaviour::Close() {
  if (IsDestroyed() || Object().IsDestroyed()) return;
  // Further presses during the closing animation are dropped, so it isn't started again. Without a
  // tweener this is false and the screen is hidden at once.
  if (IsClosing()) return;
  Close({});
}

void PanelBehaviour::Close(PanelLoadedDelegate onPanelLoaded) {
  if (!_tweener) return Hide(onPanelLoaded);
  // Captures the delegate by value, since the lambda runs when the animation has ended, which may
  // be after this call has returned.
  _tweener->Close({this, [this, onPanelLoaded] { Hide(onPanelLoaded); }});
}

void PanelBehaviour::Hide(const PanelLoadedDelegate& onPanelLoaded) const {
  const auto* const services = ServiceLocator();
  if (!services || !services->PanelsManager()) return;  // the game is restarting
  services->PanelsManager()->HidePanel(PanelType(), onPanelLoaded);
}

bool PanelBehaviour::AcceptsSystemBackButton() {
  const auto& services = Services();
  const auto* const blocker = services.PanelsManager()->InputBlocker();
  // A missing blocker counts as not blocking.
  return !(blocker && blocker->IsBlocking()) && !IsTutorialActive(services);
}

void PanelBehaviour::OnSystemBackButtonPressed() {
  if (AcceptsSystemBackButton()) Close();
}

bool PanelBehaviour::SetSortingLayerID(int sortingLayerId) {
  for (const auto& canvas : _canvases) {
    // A canvas may have been destroyed since CustomAwake collected it.
    if (!canvas) continue;
    canvas->SetOverridesSorting(true);
    canvas->SetSortingLayerId(sortingLayerId);
  }
  return true;
}

void PanelBehaviour::BeforeDestroy() {
  for (ISpawner* const spawner : Object().GetAllInChildren<ISpawner>(true))
    spawner->Clear();
}

void PanelBehaviour::SetupTweener(IPopupTweener& tweener, const Base::Living& life) {
  _tweener = Base::Weak<IPopupTweener>(&tweener, life.Liveness());
}

bool PanelBehaviour::DEBUG_LaunchToPanel() const {
  if (!Ostrel::Core::CodeStatics::EnableDevelopmentTools()) return false;
  Platform::Host::Current().Settings()->SetText(IPanelsManager::DEBUG_PANEL_TO_LAUNCH_KEY_NAME,
                                                std::string(Base::EnumText(PanelType())));
  return true;
}

void PanelBehaviour::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.SameObject(FIELDS(_mainCanvas, _rayCaster, _backdrop));
  fields.Press<PanelBehaviour, void>("Close", &PanelBehaviour::Close);
}

}  // namespace Brannick
