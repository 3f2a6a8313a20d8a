// What the scripts of tutorials may use.
#include "app/contract/game_master.h"
#include "app/contract/panels_manager.h"
#include "app/contract/service_locator.h"
#include "app/contract/time_scale_wrapper.h"
#include "scripting/host_type.h"
#include "tutorials/tooltips/tutorial_tooltips.h"
#include "tutorials/tutorial_manager.h"

namespace Brannick {
namespace {

using Scripting::HostEnum;
using Scripting::HostType;

constexpr const char* kModule = "Brannick.Vantic";

TutorialManager* Tutorials(ServiceLocator& services) {
  return dynamic_cast<TutorialManager*>(services.TutorialManager());
}

void ShowPanel(IPanelsManager& panels, PanelType type,
               std::shared_ptr<TutorialTooltipConfig> config) {
  PanelOpening opening(type);
  if (auto blocks = std::dynamic_pointer_cast<TutorialBlocksTooltipConfig>(config)) {
    opening.Setup->Keep(std::move(blocks));
  } else if (config) {
    opening.Setup->Keep(std::move(config));
  }
  panels.Open(std::move(opening));
}

const HostType<TutorialManager> tutorialManager =
    HostType<TutorialManager>(kModule, "Brannick.Vantic.UI.General.TutorialManager")
        .Property("ShouldWait", &TutorialManager::ShouldWait, &TutorialManager::SetShouldWait)
        .Property("TutorialTag", &TutorialManager::TutorialTag, &TutorialManager::SetTutorialTag)
        .Property("HandTag", &TutorialManager::HandTag, &TutorialManager::SetHandTag)
        .Property("ShowHand", &TutorialManager::ShowHand, &TutorialManager::SetShowHand)
        .Property("ShowHeroCardTooltip", &TutorialManager::ShowHeroCardTooltip,
                  &TutorialManager::SetShowHeroCardTooltip)
        .Property("ShowBattleHints", &TutorialManager::ShowBattleHints,
                  &TutorialManager::SetShowBattleHints)
        .Method("SetShowSkipButton", &TutorialManager::SetShowSkipButton)
        .Method("ForceUpdateHand", &TutorialManager::ForceUpdateHand)
        .Method("StartTutorial", [](TutorialManager& manager,
                                    const std::string& type) { manager.StartTutorial(type, {}); })
        .Method("StopTutorial", &TutorialManager::StopTutorial)
        .Method("SaveAndStopTutorial", &TutorialManager::SaveAndStopTutorial)
        .Method("IsTutorialCompleted", &TutorialManager::IsTutorialCompleted)
        .Property("Utils", &TutorialManager::Utils);

const HostType<TutorialUtils> tutorialUtils =
    HostType<TutorialUtils>(kModule, "Brannick.Vantic.UI.General.TutorialUtils")
        .Method("WaitUntil", &TutorialUtils::WaitUntil)
        .Method("Wait", &TutorialUtils::Wait)
        .Method("WaitSeconds", &TutorialUtils::WaitSeconds)
        .Method("InvokeInStep", &TutorialUtils::InvokeInStep)
        .Method("SubscribeOnPanelLoaded", &TutorialUtils::SubscribeOnPanelLoaded)
        .Method("SubscribeOnBattleStarted", &TutorialUtils::SubscribeOnBattleStarted)
        .Method("ChangeHeroMana", &TutorialUtils::ChangeHeroMana)
        .Method("HighlightBattleHeroes", &TutorialUtils::HighlightBattleHeroes);

const HostType<IPanelsManager> panelsManager =
    HostType<IPanelsManager>(kModule, "Brannick.Vantic.UI.General.PanelsManager")
        .Method("ShowPanel", &ShowPanel)
        .Method("HidePanel", [](IPanelsManager& panels, PanelType type) { panels.HidePanel(type); })
        .Method("IsVisible", &IPanelsManager::IsVisible)
        .Method("Toast", &IPanelsManager::Toast);

const HostType<TimeScaleWrapper> timeScale =
    HostType<TimeScaleWrapper>(kModule, "Brannick.Vantic.TimeScaleWrapper")
        .Method("PauseTime", &TimeScaleWrapper::PauseTime)
        .Method("RestoreOriginalTimeScale", &TimeScaleWrapper::RestoreOriginalTimeScale);

// Only these services: no script reaches logins, requests, files, settings or the store.
const HostType<ServiceLocator> serviceLocator =
    HostType<ServiceLocator>(kModule, "Brannick.Vantic.ServiceLocator")
        .Property("TutorialManager", &Tutorials)
        .Property("DialogueManager",
                  [](ServiceLocator& services) {
                    TutorialManager* const tutorials = Tutorials(services);
                    return tutorials ? &tutorials->Dialogues() : nullptr;
                  })
        .Property("PanelsManager", &ServiceLocator::PanelsManager)
        .Property("TimeScaleWrapper", &ServiceLocator::TimeScaleWrapper);

const HostType<IGameMaster> gameMaster =
    HostType<IGameMaster>(kModule, "Brannick.Vantic.GameMaster")
        .Static("FindGameMaster", &IGameMaster::FindGameMaster)
        .Property("ServiceLocator", &IGameMaster::ServiceLocator);

const HostType<TutorialTooltipConfig> tooltipConfig =
    HostType<TutorialTooltipConfig>(kModule, "Brannick.Vantic.UI.General.TutorialTooltipConfig")
        .Makes()
        .Property("TranslationTag", &TutorialTooltipConfig::TranslationTag)
        .Property("ButtonEnabled", &TutorialTooltipConfig::ButtonEnabled)
        .Property("VoiceOver", &TutorialTooltipConfig::VoiceOver)
        .Method("SetAnchoredPosition", [](TutorialTooltipConfig& config, float x, float y) {
          config.AnchoredPosition = {x, y};
        });

const HostType<TutorialBlocksTooltipConfig> blocksTooltipConfig =
    HostType<TutorialBlocksTooltipConfig>(kModule,
                                          "Brannick.Vantic.UI.General.TutorialBlocksTooltipConfig")
        .Extends<TutorialTooltipConfig>()
        .Makes()
        .Property("Type", &TutorialBlocksTooltipConfig::Type)
        .Property("Color", &TutorialBlocksTooltipConfig::Color)
        .Property("MinAmount", &TutorialBlocksTooltipConfig::MinAmount)
        .Property("MaxAmount", &TutorialBlocksTooltipConfig::MaxAmount);

const HostType<DialogueManager> dialogueManager =
    HostType<DialogueManager>(kModule, "Brannick.Vantic.UI.General.DialogueManager")
        .Method("ShowDialogue", &DialogueManager::ShowDialogue);

const HostEnum<TutorialBlocksTooltipType> blocksTooltipType(
    kModule, "Brannick.Vantic.UI.General.TutorialBlocksTooltipType");
const HostEnum<PanelType> panelType(kModule, "Brannick.Vantic.UI.General.PanelType");
const HostEnum<Tables::HeroColor> elementColor(kModule, "Brannick.Vantic.ElementColor");

}  // namespace
}  // namespace Brannick
