#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <vector>

#include "app/contract/forward.h"
#include "base/callback.h"
#include "base/liveness.h"
#include "base/weak.h"
#include "battle/engine/core/element_color.h"
#include "framework/core/events/weak_event.h"
#include "platform/frame/routine.h"
#include "scripting/host_class.h"

namespace Brannick {

class ServiceLocator;

// The functions of a running battle that tutorials need. The battle's screen implements them.
class ITutorialBattle {
 public:
  virtual ~ITutorialBattle() = default;
  // Changes the mana of the player's first living hero of this colour.
  virtual void ChangeHeroMana(float manaPercent, Core::Battle::ElementColor color) = 0;
  // Raises the cards of the player's heroes above the blocker, or puts them back.
  virtual void HighlightBattleHeroes(bool active) = 0;
  // Raises a tile and its group above the blocker, until the player acts or the tutorial ends.
  virtual void HighlightTiles(int32_t column, int32_t row) = 0;
  virtual void OnTutorialEnded() = 0;
  // Whether the battle waits for the player's next action.
  virtual bool IsPlayersTurn() const = 0;
};

// Functions for the scripts of tutorials. Each call of a script has a new interpreter, so
// everything that has to outlast the call is kept here.
class TutorialUtils : public Base::Living {
 public:
  using Action = Base::Callback<void()>;
  using ScriptFunction = Scripting::ScriptFunction;

  explicit TutorialUtils(ServiceLocator& services) : _services(services) {}

  // Calls `predicate` once per frame.
  void WaitUntil(Base::Callback<bool()> predicate, Action onFinish);
  void Wait(int32_t frames, Action onFinish);
  void WaitSeconds(float seconds, Action onFinish);
  // Stops everything that the tutorial was waiting for, and notifies the battle.
  void OnTutorialEnded();
  // Calls the action when the tutorial has moved on by this number of steps.
  void InvokeInStep(int32_t stepDelay, Action action);
  void OnStepChanged();

  // These two functions call `function` each time that the screen has been loaded, or a battle has
  // started, until the game restarts. Subscribing the same function again has no effect.
  void SubscribeOnPanelLoaded(PanelType panelType, const std::optional<ScriptFunction>& function);
  void SubscribeOnBattleStarted(const std::optional<ScriptFunction>& function);
  void NotifyPanelSwitch(PanelType currentPanel);
  void NotifyBattleStarted();

  void SetBattle(ITutorialBattle* battle, const Base::LivenessToken& life) {
    _battle = Base::Weak<ITutorialBattle>(battle, life);
  }
  // The next three functions do nothing unless the battle is the topmost screen.
  void ChangeHeroMana(float manaPercent, Core::Battle::ElementColor color);
  void HighlightBattleHeroes(bool active);
  void HighlightTiles(int32_t column, int32_t row);
  bool IsPlayersTurn() const { return _battle && _battle->IsPlayersTurn(); }

 private:
  struct InvokeInStepConfig {
    int32_t Delay = 0;
    TutorialUtils::Action Action;
  };

  void Run(Platform::Routine routine);

  ServiceLocator& _services;
  std::map<PanelType, std::vector<ScriptFunction>> _screenFunctions;
  std::vector<ScriptFunction> _battleStartFunctions;
  std::vector<InvokeInStepConfig> _delayedActions;
  std::vector<Platform::RoutineHandle> _waitsOfTutorial;
  Base::Weak<ITutorialBattle> _battle;
};

}  // namespace Brannick
