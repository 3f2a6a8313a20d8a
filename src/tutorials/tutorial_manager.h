#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "app/contract/tutorials.h"
#include "base/callback.h"
#include "base/liveness.h"
#include "platform/frame/routine.h"
#include "platform/scene/handle.h"
#include "scripting/lua_manager.h"
#include "tutorials/dialogues/dialogue_manager.h"
#include "tutorials/tutorial_utils.h"

namespace Brannick {

class ServiceLocator;
class TutorialBlocker;
class TutorialHand;
class TutorialSkipButton;

namespace Model {
class PlayerTutorial;
class PlayerTutorialStep;
}  // namespace Model

// Plays the tutorials that the server defines, step by step. A step is a script. If its "OnStart"
// sets `ShouldWait`, the step lasts until `ShouldWait` is reset, or until the player taps the
// object with the step's `TutorialTag`. The next request tells the server about each change.
//
// A tutorial never locks the player out: it ends if its script fails or if it makes no progress.
class TutorialManager final : public ITutorialManager, public Base::Living {
 public:
  enum class TutorialStepState : int32_t { Unknown, Started, Ended, Skipped };

  explicit TutorialManager(ServiceLocator& services);
  ~TutorialManager() override;

  void Initialize() override;
  void StartTutorial(std::string_view tutorialType,
                     Base::Callback<void()> onTutorialStart) override;
  void StopTutorial() override;
  // Ends the tutorial for good, and tells the server the reason.
  void SaveAndStopTutorial(std::string_view reason);
  void Pause() override;
  void Resume() override;

  bool IsTutorialCompleted(std::string_view tutorialType) const override;
  const TutorialSaveData* CurrentTutorialData() const override { return _saveData.get(); }

  void PlayTutorialStep();
  void OnFinish();
  // Called when the player taps the skip button.
  void OnSkip();

  // Shared, because scripts may keep it.
  const std::shared_ptr<TutorialSaveData>& SharedTutorialData() const { return _saveData; }
  bool ShouldWait() const { return _shouldWait; }
  void SetShouldWait(bool shouldWait);
  const std::string& TutorialTag() const { return _tutorialTag; }
  void SetTutorialTag(const std::string& tag) { _tutorialTag = tag; }
  const std::string& HandTag() const override { return _handTag; }
  void SetHandTag(const std::string& tag) { _handTag = tag; }
  bool ShowHand() const { return _showHand; }
  void SetShowHand(bool shows) { _showHand = shows; }
  void ForceUpdateHand();
  bool ShowHeroCardTooltip() const override { return _showHeroCardTooltip; }
  void SetShowHeroCardTooltip(bool shows) { _showHeroCardTooltip = shows; }
  bool ShowBattleHints() const override { return _showBattleHints; }
  void SetShowBattleHints(bool shows) { _showBattleHints = shows; }
  void SetShowSkipButton(bool shows);
  TutorialUtils& Utils() { return _utils; }
  // The story dialogues between the stages.
  DialogueManager& Dialogues() { return _dialogues; }
  const DialogueManager& Dialogues() const { return _dialogues; }

  void NotifyPanelSwitch(PanelType type) override;
  void NotifyBattleStarted() override { _utils.NotifyBattleStarted(); }
  void RegisterTag(Ui::TutorialTag& tag) override;
  void TutorialTagSelected(const Ui::TutorialTag& tag) override;

  // The next three functions return null until the main scene has created the objects.
  TutorialHand* Hand() const;
  TutorialBlocker* Blocker() const;
  TutorialSkipButton* SkipButton() const;
  bool ShowSkipButton() const;
  void SetHand(TutorialHand& hand);
  void SetBlocker(TutorialBlocker& blocker);
  void SetSkipButton(TutorialSkipButton& button);

 private:
  using Tutorial = std::shared_ptr<Model::PlayerTutorial>;
  using Step = std::shared_ptr<Model::PlayerTutorialStep>;
  struct TutorialPauseData {
    Tutorial PausedTutorial;
    std::shared_ptr<TutorialSaveData> SaveData;
  };

  void AdvanceSteps(int32_t steps);
  // Returns false if the tutorial ended during the script. The caller must then stop.
  bool RunScript(const char* function, const std::vector<Scripting::LuaManager::Argument>& = {});
  bool IsStale(const Model::PlayerTutorial& tutorial) const;
  void ReportAborted(Model::PlayerTutorial& tutorial);
  void SendProgress() const;
  void Block(bool blocks);
  bool IsOnScreen(const Ui::TutorialTag& tag) const;
  void DropCurrentTag();
  void HideHand();

  void RestartWatchdog();
  Platform::Routine EndWithoutProgress();
  Platform::Routine EndWhenStuck();
  bool CanTapAnything() const;

  ServiceLocator& _services;
  Scripting::LuaManager _scripts;
  TutorialUtils _utils;
  DialogueManager _dialogues;
  bool _isInitialized = false;

  Tutorial _tutorial;
  Step _step;
  std::shared_ptr<TutorialSaveData> _saveData;
  TutorialStepState _state = TutorialStepState::Unknown;
  bool _shouldWait = false;
  int _runningScripts = 0;
  bool _isAdvancing = false;  // whether AdvanceSteps is already running
  bool _isNextStepDue = false;
  int _run = 0;  // counts the tutorials that have ended
  std::optional<TutorialPauseData> _pauseData;

  std::string _tutorialTag;
  std::string _handTag;
  bool _showHand = true;
  bool _showHeroCardTooltip = true;
  bool _showBattleHints = false;

  Platform::Handle<Ui::TutorialTag> _currentTag;
  Platform::Handle<TutorialHand> _hand;
  Platform::Handle<TutorialBlocker> _blocker;
  Platform::Handle<TutorialSkipButton> _skipButton;
  Platform::RoutineHandle _watchdog;
  Platform::RoutineHandle _stuckWatchdog;
};

}  // namespace Brannick
