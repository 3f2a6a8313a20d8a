/*
 * Runs the waits, delayed actions and event subscriptions that tutorial scripts ask for. A wait
 * becomes a routine that goes through Run, which keeps its handle if a tutorial is active, so that
 * OnTutorialEnded can stop it. Delayed actions count down with each OnStepChanged, which the
 * tutorial manager calls when a step has started. Subscriptions survive the end of a tutorial, and
 * calls for the battle go through a weak pointer and do nothing without a battle.
 */
#include "tutorials/tutorial_utils.h"

#include <algorithm>

#include "app/contract/panel_instance.h"
#include "app/contract/panel_type.h"
#include "app/contract/panels_manager.h"
#include "app/contract/service_locator.h"
#include "app/contract/tutorials.h"
#include "framework/core/threading/coroutine_runner.h"
#include "platform/scene/component.h"

namespace Brannick {
namespace {

// The arguments are taken by value, because the routine goes on after the caller has returned.
Platform::Routine CallWhen(Base::Callback<bool()> predicate, TutorialUtils::Action onFinish) {
  while (!predicate())
    co_await Platform::NextFrame();
  if (onFinish) onFinish();
}

Platform::Routine CallAfterFrames(int32_t frames, TutorialUtils::Action onFinish) {
  co_await Platform::WaitFrames(frames);
  if (onFinish) onFinish();
}

Platform::Routine CallAfterSeconds(float seconds, TutorialUtils::Action onFinish) {
  co_await Platform::WaitSeconds(seconds);
  if (onFinish) onFinish();
}

void Add(std::vector<Scripting::ScriptFunction>& functions,
         const std::optional<Scripting::ScriptFunction>& added) {
  if (added && std::ranges::count(functions, *added) == 0) functions.push_back(*added);
}

// Takes a copy of the list, because a called function may add others. These are called from the
// next event on.
void CallAll(std::vector<Scripting::ScriptFunction> functions) {
  for (const auto& function : functions)
    function.Call([](lua_State*) {});
}

}  // namespace

void TutorialUtils::Run(Platform::Routine routine) {
  auto* const runner = _services.CoroutineRunner();
  if (!runner) return;
  // The wait belongs to the main scene, which is destroyed before the services. So it never uses a
  // service that no longer exists.
  auto* const scene = dynamic_cast<Platform::Component*>(_services.PanelsManager());
  const Platform::RoutineHandle wait =
      scene ? runner->Run(std::move(routine), scene) : runner->Run(std::move(routine));
  const auto* const tutorials = _services.TutorialManager();
  // A wait begun outside a tutorial isn't recorded, so the end of a later tutorial doesn't stop
  // it.
  if (!tutorials || !tutorials->IsAnyTutorialActive()) return;
  // Forgets finished waits, or the list would grow for as long as a tutorial runs.
  std::erase_if(_waitsOfTutorial, [](const auto& each) { return !each.IsRunning(); });
  _waitsOfTutorial.push_back(wait);
}

void TutorialUtils::OnTutorialEnded() {
  for (const Platform::RoutineHandle& wait : std::exchange(_waitsOfTutorial, {}))
    wait.Stop();
  if (_battle) _battle->OnTutorialEnded();
}

void TutorialUtils::WaitUntil(Base::Callback<bool()> predicate, Action onFinish) {
  if (predicate) Run(CallWhen(std::move(predicate), std::move(onFinish)));
}

void TutorialUtils::Wait(int32_t frames, Action onFinish) {
  // Wait(3, f) calls f after 3 frames. With 0 or less, f runs at once, before this function
  // returns.
  if (frames > 0) return Run(CallAfterFrames(frames, std::move(onFinish)));
  if (onFinish) onFinish();
}

void TutorialUtils::WaitSeconds(float seconds, Action onFinish) {
  Run(CallAfterSeconds(seconds, std::move(onFinish)));
}

void TutorialUtils::InvokeInStep(int32_t stepDelay, Action action) {
  _delayedActions.push_back({stepDelay, std::move(action)});
}

// Calls the delayed actions that are due, the last added one first.
void TutorialUtils::OnStepChanged() {
  std::vector<Action> due;
  // Goes backwards, so that erasing an entry doesn't move those still to be visited.
  for (size_t i = _delayedActions.size(); i-- > 0;) {
    // A delay of 2 added while a step waits drops to 1 at the next step, and the action runs at
    // the one after. Added during "OnStart", it counts that same step too and so runs one step
    // earlier.
    if (--_delayedActions[i].Delay > 0) continue;
    due.push_back(std::move(_delayedActions[i].Action));
    _delayedActions.erase(_delayedActions.begin() + static_cast<std::ptrdiff_t>(i));
  }
  // Runs outside the loop above, since an action may add further delayed actions.
  for (const Action& action : due)
    action();
}

void TutorialUtils::SubscribeOnPanelLoaded(PanelType panelType,
                                           const std::optional<ScriptFunction>& function) {
  Add(_screenFunctions[panelType], function);
}

void TutorialUtils::SubscribeOnBattleStarted(const std::optional<ScriptFunction>& function) {
  Add(_battleStartFunctions, function);
}

void TutorialUtils::NotifyPanelSwitch(PanelType currentPanel) {
  const auto found = _screenFunctions.find(currentPanel);
  if (found != _screenFunctions.end()) CallAll(found->second);
}

void TutorialUtils::NotifyBattleStarted() {
  CallAll(_battleStartFunctions);
}

void TutorialUtils::ChangeHeroMana(float manaPercent, Core::Battle::ElementColor color) {
  if (_battle) _battle->ChangeHeroMana(manaPercent, color);
}

void TutorialUtils::HighlightBattleHeroes(bool active) {
  if (_battle) _battle->HighlightBattleHeroes(active);
}

void TutorialUtils::HighlightTiles(int32_t column, int32_t row) {
  if (_battle) _battle->HighlightTiles(column, row);
}

}  // namespace Brannick
