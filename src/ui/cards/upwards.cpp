#include "ui/cards/upwards.h"

#include "app/contract/panel_instance.h"
#include "app/contract/service_locator.h"
#include "platform/scene/game_object.h"
#include "ui/cards/flights/idle_rewards_animation_manager.h"

namespace Brannick::Ui {
namespace {

IPanelsManager* Panels() {
  return SceneObject::Services().PanelsManager();
}

void EnterUpgradeMode(const PanelInstance* panel) {
  auto* const screen = panel ? panel->PanelBehaviour() : nullptr;
  auto* const heroes = screen ? screen->Object().GetInChildren<IHeroesScreen>(true) : nullptr;
  if (heroes) heroes->EnterUpgradeMode(true, false, {});
}

}  // namespace

void OpenHeroesInUpgradeMode() {
  auto* const panels = Panels();
  if (!panels) return;
  panels->Open(MainScreenTabToOpenSetupConfig{MainScreenType::Heroes},
               {.OnLoaded = EnterUpgradeMode});
}

IdleRewardsAnimationManager* FindRewardsAnimationManager() {
  auto* const panels = Panels();
  const auto main = panels ? panels->GetVisiblePanelByType(PanelType::MainScreen) : nullptr;
  auto* const screen = main ? main->PanelBehaviour() : nullptr;
  return screen ? screen->Object().GetInChildren<IdleRewardsAnimationManager>(true) : nullptr;
}

}  // namespace Brannick::Ui
