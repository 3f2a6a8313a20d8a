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

// Plays the tutorials that the server defines, step by step. A step is a script: its "OnStart" may
// set `ShouldWait`, and then the step goes on until somebody takes that back or taps what carries
// its `TutorialTag`. Each change is told to the server with the next request.
//
// No tutorial locks the player out: one whose script fails or that makes no progress ends.
class TutorialManager final : public ITutorialManager, public Base::Living {
 public:
  enum class TutorialStepState : int32_t { Unknown, Started, Ended, Skipped };

  explicit TutorialManager(ServiceLocator& services);
  ~TutorialManager() override;

  void Initialize() override;
  void StartTutorial(std::string_view tutorialType,
                     Base::Callback<void()> onTutorialStart) override;
  void StopTutorial() override;
  // Tells the server why, and ends the tutorial for good.
  void SaveAndStopTutorial(std::string_view reason);
  void Pause() override;
  void Resume() override;

  bool IsTutorialCompleted(std::string_view tutorialType) const override;
  const TutorialSaveData* CurrentTutorialData() const override { return _saveData.get(); }

  void PlayTutorialStep();
  void OnFinish();
  // The player's tap on the skip button.
  void OnSkip();

  // For scripts, which may keep it.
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
  // The stories between the stages.
  DialogueManager& Dialogues() { return _dialogues; }
  const DialogueManager& Dialogues() const { return _dialogues; }

  void NotifyPanelSwitch(PanelType type) override;
  void NotifyBattleStarted() override { _utils.NotifyBattleStarted(); }
  void RegisterTag(Ui::TutorialTag& tag) override;
  void TutorialTagSelected(const Ui::TutorialTag& tag) override;

  // Null before the main scene has made them.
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

  void GoOn(int32_t steps);
  // False when the tutorial has ended meanwhile: then nothing follows.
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
  bool _isGoingOn = false;  // from step to step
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
