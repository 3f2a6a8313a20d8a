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

// How far the running tutorial has come. Every request tells the server.
struct TutorialSaveData {
  int32_t Version = 0;
  std::string Type;
  std::string Status;
  int32_t StepNo = 0;  // from 0, as is the next one
  int32_t ReturnToStep = 0;
  int32_t TotalSteps = 0;
  bool SaveStep = false;
  std::string SaveStepOnRequestEndpoint;  // a request to it saves the step in any case
};

class ITutorialManager {
 public:
  virtual ~ITutorialManager() = default;

  virtual void Initialize() = 0;
  virtual void StartTutorial(std::string_view tutorialType,
                             Base::Callback<void()> onTutorialStart = {}) = 0;
  virtual void StopTutorial() = 0;
  // Puts the running tutorial aside, and brings it back.
  virtual void Pause() = 0;
  virtual void Resume() = 0;

  virtual bool IsTutorialCompleted(std::string_view tutorialType) const = 0;
  // Null while no tutorial runs.
  virtual const TutorialSaveData* CurrentTutorialData() const = 0;
  // Prompts, popups and the back button wait until it has ended.
  bool IsAnyTutorialActive() const { return CurrentTutorialData() != nullptr; }

  virtual bool ShowHeroCardTooltip() const = 0;
  virtual bool ShowBattleHints() const = 0;

  virtual void NotifyPanelSwitch(PanelType type) = 0;
  virtual void NotifyBattleStarted() = 0;

  // What a step may point at announces itself, and tells when it was tapped.
  virtual void RegisterTag(Ui::TutorialTag& tag) = 0;
  virtual void TutorialTagSelected(const Ui::TutorialTag& tag) = 0;
  // The tag of what the running step points at; empty for nothing.
  virtual const std::string& HandTag() const = 0;
  // Each time a step has begun.
  Ostrel::Core::BevitorWeakEvent<Ostrel::Core::EventArgs> StepChanged;
};

}  // namespace Brannick
