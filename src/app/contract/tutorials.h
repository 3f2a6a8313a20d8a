#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "app/contract/forward.h"
#include "base/callback.h"
#include "framework/core/events/weak_event.h"

namespace Brannick {

namespace Ui {
class TutorialTag;
}

// The progress of the running tutorial. Every request to the server includes it.
struct TutorialSaveData {
  int32_t Version = 0;
  std::string Type;
  std::string Status;
  int32_t StepNo = 0;  // counted from 0, like ReturnToStep
  int32_t ReturnToStep = 0;
  int32_t TotalSteps = 0;
  bool SaveStep = false;
  // Requests to this endpoint save the step even if `SaveStep` is false.
  std::string SaveStepOnRequestEndpoint;
};

class ITutorialManager {
 public:
  virtual ~ITutorialManager() = default;

  virtual void Initialize() = 0;
  virtual void StartTutorial(std::string_view tutorialType,
                             Base::Callback<void()> onTutorialStart = {}) = 0;
  virtual void StopTutorial() = 0;
  virtual void Pause() = 0;
  // Starts the current step of the paused tutorial again.
  virtual void Resume() = 0;

  virtual bool IsTutorialCompleted(std::string_view tutorialType) const = 0;
  // Null while no tutorial runs.
  virtual const TutorialSaveData* CurrentTutorialData() const = 0;
  // While this is true, prompts, popups and the back button have to wait.
  bool IsAnyTutorialActive() const { return CurrentTutorialData() != nullptr; }

  virtual bool ShowHeroCardTooltip() const = 0;
  virtual bool ShowBattleHints() const = 0;

  virtual void NotifyPanelSwitch(PanelType type) = 0;
  virtual void NotifyBattleStarted() = 0;

  // Everything that a step can point at has a tag. Tags register themselves and report taps.
  virtual void RegisterTag(Ui::TutorialTag& tag) = 0;
  virtual void TutorialTagSelected(const Ui::TutorialTag& tag) = 0;
  // The tag that the running step points at, or an empty string.
  virtual const std::string& HandTag() const = 0;
  // Raised each time a step has begun.
  Ostrel::Core::BevitorWeakEvent<Ostrel::Core::EventArgs> StepChanged;
};

}  // namespace Brannick
