// The classes that tutorial scripts may use.
#include "app/contract/game_master.h"
#include "app/contract/input_blocker.h"
#include "app/contract/main_screen.h"
#include "app/contract/panel_instance.h"
#include "app/contract/panels_manager.h"
#include "app/contract/service_locator.h"
#include "app/contract/time_scale_wrapper.h"
#include "data/root/data_root.h"
#include "model/heroes/heroes_inventory.h"
#include "model/player/current_player.h"
#include "scripting/host_type.h"
#include "tutorials/tooltips/tutorial_tooltips.h"
#include "tutorials/tutorial_manager.h"
#include "tutorials/tutorial_views.h"

namespace Brannick {
namespace {

using Scripting::HostEnum;
using Scripting::HostType;

constexpr const char* kModule = "Brannick.Vantic";

TutorialManager* Tutorials(ServiceLocator& services) {
  return dynamic_cast<TutorialManager*>(services.TutorialManager());
}

// A script's function that is called when a screen has been loaded. Its argument is the screen, or
// nil if there is none.
using ScreenLoaded = Base::Callback<void(PanelBehaviour*)>;

IPanelsManager::PanelLoadedDelegate WithScreen(ScreenLoaded onLoaded) {
  return [onLoaded = std::move(onLoaded)](PanelInstance* panel) {
    onLoaded(panel ? panel->PanelBehaviour() : nullptr);
  };
}

void ShowPanel(IPanelsManager& panels, PanelType type,
               std::shared_ptr<TutorialTooltipConfig> config, ScreenLoaded onLoaded,
               std::optional<int32_t> tab) {
  PanelOpening opening(type);
  if (config) opening.Setup->Keep(std::move(config));
  PanelOptions options{.OnLoaded = WithScreen(std::move(onLoaded))};
  if (tab) options.Tab = PanelTab(*tab);
  panels.Open(std::move(opening), std::move(options));
}

void HidePanel(IPanelsManager& panels, PanelType type, ScreenLoaded onLoaded) {
  panels.HidePanel(type, WithScreen(std::move(onLoaded)));
}

// Returns null while another screen covers the main screen.
IMainScreen* MainScreen(IPanelsManager& panels) {
  const auto panel = panels.GetVisiblePanelByType(PanelType::MainScreen);
  return panel ? dynamic_cast<IMainScreen*>(panel->PanelBehaviour()) : nullptr;
}

PanelBehaviour* GetVisiblePanelByType(IPanelsManager& panels, PanelType type) {
  const auto panel = panels.GetVisiblePanelByType(type);
  return panel ? panel->PanelBehaviour() : nullptr;
}

// Whether the screen is on top and input isn't blocked.
bool AwaitsPlayer(IPanelsManager& panels, PanelType type) {
  const auto top = panels.GetTopMostPanel();
  const auto* const blocker = panels.InputBlocker();
  return top && top->Type() == type && !(blocker && blocker->IsBlocking());
}

bool IsPanelLocked(IPanelsManager& panels, PanelType type) {
  return panels.PanelsOpenGuard().IsPanelLocked(type, false);
}

bool HasHero(Model::CurrentPlayer& /*player*/, int32_t kind) {
  const auto& heroes = SceneObject::Services().DataRoot()->HeroesInventory().Data();
  return std::ranges::any_of(
      heroes, [kind](const auto& each) { return each.second->Data().HeroTpl() == kind; });
}

const HostType<IMainScreen> mainScreen =
    HostType<IMainScreen>(kModule, "Brannick.Vantic.UI.General.MainScreenPanel")
        .Method("SetScrollEnabled",
                [](IMainScreen& screen, bool isEnabled) { screen.SetScrollEnabled(isEnabled); })
        .Method("FindTab", &IMainScreen::FindTab)
        .Property(
            "CurrentTab",
            [](IMainScreen& screen) {
              return screen.CurrentTab().value_or(MainScreenType::Unknown).As<MainScreenType>();
            })
        .Method("OpenTab", [](IMainScreen& screen, MainScreenType tab,
                              bool isInstant) { screen.OpenTab(tab, isInstant); })
        .Method("IsBetweenTabs", &IMainScreen::IsBetweenTabs)
        .Method("AnimationEnd", &IMainScreen::AnimationEnd);
const HostType<MainScreenTab> mainScreenTab(kModule, "Brannick.Vantic.UI.General.MainScreenTab");

const HostType<TutorialSaveData> tutorialSaveData =
    HostType<TutorialSaveData>(kModule, "Brannick.Vantic.UI.General.TutorialSaveData")
        .Property("Version", &TutorialSaveData::Version)
        .Property("Type", &TutorialSaveData::Type)
        .Property("Status", &TutorialSaveData::Status)
        .Property("StepNo", &TutorialSaveData::StepNo)
        .Property("TotalSteps", &TutorialSaveData::TotalSteps)
        .Property("SaveStep", &TutorialSaveData::SaveStep)
        .Property("ReturnToStep", &TutorialSaveData::ReturnToStep)
        .Property("SaveStepOnRequestEndpoint", &TutorialSaveData::SaveStepOnRequestEndpoint);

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
        .Property("ShowSkipButton", &TutorialManager::ShowSkipButton,
                  &TutorialManager::SetShowSkipButton)
        .Method("SetShowSkipButton", &TutorialManager::SetShowSkipButton)
        .Property("IsAnyTutorialActive", &TutorialManager::IsAnyTutorialActive)
        .Property("CurrentTutorialData", &TutorialManager::SharedTutorialData)
        .Method("ForceUpdateHand", &TutorialManager::ForceUpdateHand)
        .Method("StartTutorial", &TutorialManager::StartTutorial)
        .Method("PlayTutorialStep", &TutorialManager::PlayTutorialStep)
        .Method("OnFinish", &TutorialManager::OnFinish)
        .Method("OnSkip", &TutorialManager::OnSkip)
        .Method("Pause", &TutorialManager::Pause)
        .Method("Resume", &TutorialManager::Resume)
        .Method("StopTutorial", &TutorialManager::StopTutorial)
        .Method("SaveAndStopTutorial", &TutorialManager::SaveAndStopTutorial)
        .Method("IsTutorialCompleted", &TutorialManager::IsTutorialCompleted)
        .Property("Utils", &TutorialManager::Utils)
        .Property("Hand", &TutorialManager::Hand)
        .Property("Blocker", &TutorialManager::Blocker)
        .Property("SkipButton", &TutorialManager::SkipButton);

const HostType<TutorialHand> tutorialHand =
    HostType<TutorialHand>(kModule, "Brannick.Vantic.UI.General.TutorialHand")
        .Property("IsShown", &TutorialHand::IsShown)
        .Method("UpdatePosition", &TutorialHand::UpdatePosition)
        .Method("Deactivate", &TutorialHand::Deactivate);

const HostType<TutorialSkipButton> tutorialSkipButton =
    HostType<TutorialSkipButton>(kModule, "Brannick.Vantic.UI.General.TutorialSkipButton")
        .Method("Activate", &TutorialSkipButton::Activate)
        .Method("Deactivate", &TutorialSkipButton::Deactivate)
        .Method("OnClick", &TutorialSkipButton::OnClick)
        .Method("UpdatePosition", &TutorialSkipButton::UpdatePosition);
const HostEnum<TutorialSkipButton::Position> tutorialSkipButtonPosition(
    kModule, "Brannick.Vantic.UI.General.TutorialSkipButtonPosition");

const HostType<TutorialBlocker> tutorialBlocker =
    HostType<TutorialBlocker>(kModule, "Brannick.Vantic.UI.General.TutorialBlocker")
        .Method("ChangeActive", &TutorialBlocker::ChangeActive)
        .Method("MakeClear", &TutorialBlocker::MakeClear);

const HostType<TutorialUtils> tutorialUtils =
    HostType<TutorialUtils>(kModule, "Brannick.Vantic.UI.General.TutorialUtils")
        .Method("WaitUntil", &TutorialUtils::WaitUntil)
        .Method("Wait", &TutorialUtils::Wait)
        .Method("WaitSeconds", &TutorialUtils::WaitSeconds)
        .Method("InvokeInStep", &TutorialUtils::InvokeInStep)
        .Method("SubscribeOnPanelLoaded", &TutorialUtils::SubscribeOnPanelLoaded)
        .Method("SubscribeOnBattleStarted", &TutorialUtils::SubscribeOnBattleStarted)
        .Method("ChangeHeroMana", &TutorialUtils::ChangeHeroMana)
        .Method("HighlightBattleHeroes", &TutorialUtils::HighlightBattleHeroes)
        .Method("HighlightTiles", &TutorialUtils::HighlightTiles)
        .Method("IsPlayersTurn", &TutorialUtils::IsPlayersTurn)
        .Method("GetType", [](TutorialUtils&, Scripting::TypeName type) { return type.Text; });

const HostType<IPanelsManager> panelsManager =
    HostType<IPanelsManager>(kModule, "Brannick.Vantic.UI.General.PanelsManager")
        .Method("ShowPanel", &ShowPanel)
        .Method("HidePanel", &HidePanel)
        .Method("IsVisible", &IPanelsManager::IsVisible)
        .Method("AwaitsPlayer", &AwaitsPlayer)
        .Method("IsPanelLocked", &IsPanelLocked)
        .Property("MainScreen", &MainScreen)
        .Method("GetVisiblePanelByType", &GetVisiblePanelByType)
        .Method("Toast", &IPanelsManager::Toast);

// This base class of all screens lists no members. Screens list theirs next to their own classes.
const HostType<PanelBehaviour> panelBehaviour(kModule, "Brannick.Vantic.UI.General.PanelBehaviour");

const HostType<TimeScaleWrapper> timeScale =
    HostType<TimeScaleWrapper>(kModule, "Brannick.Vantic.TimeScaleWrapper")
        .Method("PauseTime", &TimeScaleWrapper::PauseTime)
        .Method("RestoreOriginalTimeScale", &TimeScaleWrapper::RestoreOriginalTimeScale);

const HostType<Model::CurrentPlayer> currentPlayer =
    HostType<Model::CurrentPlayer>(kModule, "Brannick.Vantic.CurrentPlayer")
        .Method("GetLevelNo", &Model::CurrentPlayer::GetLevelNo)
        .Method("HasHero", &HasHero);

// Only these services: no script reaches logins, requests, files, settings or the store.
const HostType<ServiceLocator> serviceLocator =
    HostType<ServiceLocator>(kModule, "Brannick.Vantic.ServiceLocator")
        .Property("TutorialManager", &Tutorials)
        .Property("DialogueManager",
                  [](ServiceLocator& services) {
                    TutorialManager* const tutorials = Tutorials(services);
                    return tutorials ? &tutorials->Dialogues() : nullptr;
                  })
        .Property("CurrentPlayer",
                  [](ServiceLocator& services) { return &services.DataRoot()->CurrentPlayer(); })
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
        .Property("AnchoredPosition", &TutorialTooltipConfig::AnchoredPosition);

const HostType<TutorialBlocksTooltipConfig> blocksTooltipConfig =
    HostType<TutorialBlocksTooltipConfig>(kModule,
                                          "Brannick.Vantic.UI.General.TutorialBlocksTooltipConfig")
        .Extends<TutorialTooltipConfig>()
        .Makes()
        .Property("Type", &TutorialBlocksTooltipConfig::Type)
        .Property("Color", &TutorialBlocksTooltipConfig::Color)
        .Property("MinAmount", &TutorialBlocksTooltipConfig::MinAmount)
        .Property("MaxAmount", &TutorialBlocksTooltipConfig::MaxAmount);

void ShowDialogue(DialogueManager& dialogues,
                  std::variant<uint16_t, std::shared_ptr<DialogueTree>> dialogue, bool animate,
                  Base::Callback<void()> onFinished, bool showsScreenAnimation) {
  if (auto* const tree = std::get_if<1>(&dialogue)) return dialogues.ShowDialogue(*tree);
  dialogues.ShowDialogue(std::get<0>(dialogue), animate, std::move(onFinished),
                         showsScreenAnimation);
}

const HostType<DialogueTree> dialogueTree =
    HostType<DialogueTree>(kModule, "Brannick.Vantic.UI.General.DialogueTree")
        .Property("Name", &DialogueTree::Name);
const HostType<ServerDialogueProvider> dialogueProvider =
    HostType<ServerDialogueProvider>(kModule, "Brannick.Vantic.UI.General.ServerDialogueProvider")
        .Method("GetDialogueAtStage", &ServerDialogueProvider::GetDialogueAtStage)
        .Method("GetDialogueById", &ServerDialogueProvider::GetDialogueById);
const HostType<DialogueManager> dialogueManager =
    HostType<DialogueManager>(kModule, "Brannick.Vantic.UI.General.DialogueManager")
        .Property("IsAnyDialogInQueue", &DialogueManager::IsAnyDialogInQueue)
        .Method("ShowAwaitingDialog", &DialogueManager::ShowAwaitingDialog)
        .Property("Provider", &DialogueManager::Provider)
        .Method("ShowDialogue", &ShowDialogue);

const HostEnum<TutorialBlocksTooltipType> blocksTooltipType(
    kModule, "Brannick.Vantic.UI.General.TutorialBlocksTooltipType");
const HostEnum<PanelType> panelType(kModule, "Brannick.Vantic.UI.General.PanelType");
const HostEnum<Core::Battle::ElementColor> elementColor(kModule, "Brannick.Vantic.ElementColor");
const HostEnum<MainScreenType> mainScreenType(kModule, "Brannick.Vantic.UI.General.MainScreenType");
const HostEnum<Tables::LevelType> levelType(kModule, "Brannick.Vantic.LevelType");

}  // namespace
}  // namespace Brannick
