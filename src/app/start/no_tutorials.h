/*
 * Fulfils the tutorial interface with empty actions and fixed answers, and keeps no state.
 */
#pragma once

#include "app/contract/tutorials.h"

namespace Brannick::App {

// The game without tutorials: the player knows everything.
class NoTutorials final : public ITutorialManager {
 public:
  void Initialize() override {}
  // The callback is dropped without being called.
  void StartTutorial(std::string_view, std::function<void()>) override {}
  void StopTutorial() override {}
  void Pause() override {}
  void Resume() override {}

  // True for any name, even an unknown one, so conditions that require a finished tutorial hold
  // from the start.
  bool IsTutorialCompleted(std::string_view) const override { return true; }
  const TutorialSaveData* CurrentTutorialData() const override { return nullptr; }

  bool ShowHeroCardTooltip() const override { return false; }
  bool ShowBattleHints() const override { return false; }

  void NotifyPanelSwitch(PanelType) override {}
  void NotifyBattleStarted() override {}
};

}  // namespace Brannick::App
