/*
 * Runs one tutorial at a time as a chain of steps, each driven by the Lua functions of its script.
 * StartTutorial sets up `_saveData`, PlayTutorialStep runs "OnStart", OnFinish runs "OnFinish",
 * and AdvanceSteps moves `StepNo` on until a step waits or the steps run out and StopTutorial
 * clears the state. A tutorial is active while `_saveData` is set, and `_run` lets code notice
 * that a script or listener has ended the tutorial beneath it. Two routines end a tutorial that
 * hangs. Tags on screen objects place the hand and let a tap finish a step.
 */
#include "tutorials/tutorial_manager.h"

#include "app/contract/app_info.h"
#include "app/contract/main_screen.h"
#include "app/contract/panel_instance.h"
#include "app/contract/panels_manager.h"
#include "app/contract/service_locator.h"
#include "app/contract/time_scale_wrapper.h"
#include "base/format.h"
#include "data/root/data_root.h"
#include "data/root/local_data_manager.h"
#include "data/root/player_login_manager.h"
#include "data/tables/static/game_settings.h"
#include "framework/core/threading/coroutine_runner.h"
#include "model/player/player_level_up_presenter.h"
#include "model/tutorials/tutorials.h"
#include "net/contract/network_communicator.h"
#include "net/requests/start_requests.h"
#include "platform/frame/runtime.h"
#include "platform/scene/game_object.h"
#include "scripting/host_type.h"
#include "services/log/glog.h"
#include "tutorials/tooltips/tutorial_tooltips.h"
#include "tutorials/tutorial_views.h"
#include "ui/toolkit/tutorials/tutorial_tag.h"

namespace Brannick {
namespace {

constexpr int kBreakTutorialInSeconds = 21;
constexpr int kStuckSeconds = 120;
constexpr int kMaxScripts = 20;  // maximum depth of nested script calls

bool IsTooltip(PanelType type) {
  return type == PanelType::TutorialTooltip || type == PanelType::TutorialLegendTooltip ||
         type == PanelType::TutorialBlocksTooltip;
}

}  // namespace

TutorialManager::TutorialManager(ServiceLocator& services)
    : _services(services), _scripts(GLog::GetLogger()), _utils(services), _dialogues(services) {}

TutorialManager::~TutorialManager() = default;

void TutorialManager::Initialize() {
  if (std::exchange(_isInitialized, true)) return;
  Data::DataRoot& data = *_services.DataRoot();
  _scripts.Initialize(data.GameSettings().TutorialLuaConfig().value_or(""));
  std::vector<Tutorial> open = data.TutorialsCache().GetAllPerType();
  std::erase_if(open, [](const Tutorial& tutorial) { return tutorial->Completed(); });
  // Reports all aborted tutorials before any script runs. A script may start a tutorial at once,
  // and a later report would overwrite the `_saveData` of this tutorial.
  for (const Tutorial& tutorial : open)
    if (IsStale(*tutorial)) ReportAborted(*tutorial);
  for (const Tutorial& tutorial : open) {
    const auto startMoment = tutorial->StartMoment();
    if (startMoment && !startMoment->empty()) _scripts.ExecuteScript(*startMoment);
  }
}

// Stale means that another tutorial id was recorded for this type, or that the tutorial was
// started on another client version. With a recorded id of 7, a tutorial that now has id 8 is
// stale. With neither a recorded id nor a start version, it isn't.
bool TutorialManager::IsStale(const Model::PlayerTutorial& tutorial) const {
  const auto startedOn = tutorial.StartedOnClientVersion();
  const auto& started = _services.LocalData()->TutorialStartedId().Get();
  const uint16_t* const startedId = started.Find(tutorial.Type());
  return (startedId && *startedId != tutorial.Id()) ||
         (startedOn && !startedOn->empty() && *startedOn != AppInfo::AppVersion());
}

// Ends a tutorial that was started in another version of the tutorial or of the game, since it
// can't be continued.
void TutorialManager::ReportAborted(Model::PlayerTutorial& tutorial) {
  const auto total = static_cast<int32_t>(tutorial.Steps().size());
  // Filled only for the length of this call, because the request reports the progress from here.
  // With 6 steps and saved step 3, it holds step index 2 and return step 5.
  _saveData =
      std::make_shared<TutorialSaveData>(TutorialSaveData{.Version = tutorial.Version(),
                                                          .Type = tutorial.Type(),
                                                          .Status = "aborted",
                                                          .StepNo = tutorial.SavedStep() - 1,
                                                          .ReturnToStep = total - 1,
                                                          .TotalSteps = total,
                                                          .SaveStep = true});
  tutorial.SetCompleted(true);
  SendProgress();
  _saveData.reset();
}

// Sends an empty request. Every request includes the progress of the tutorial.
void TutorialManager::SendProgress() const {
  if (!_services.NetworkCommunicator()) return;
  _services.NetworkCommunicator()->SendRequest(
      std::make_shared<Net::EmptyRequest>(*_services.LoginManager(), false));
}

void TutorialManager::StartTutorial(std::string_view tutorialType,
                                    Base::Callback<void()> onTutorialStart) {
  Data::DataRoot& data = *_services.DataRoot();
  const Tutorial tutorial = data.TutorialsCache().GetTutorial(tutorialType);
  // A paused tutorial also blocks a new one, since Resume would overwrite the `_saveData` of the
  // new one.
  if (!tutorial || tutorial->Completed() || _saveData || _pauseData) return;
  if (data.GameSettings().TutorialEnabled() == 0) return;
  _tutorial = tutorial;
  // Remembers the id under the type, so that IsStale can notice in a later session that the type
  // now has another tutorial.
  auto& setting = _services.LocalData()->TutorialStartedId();
  auto started = setting.Get();
  started[std::string(tutorialType)] = tutorial->Id();
  setting.Set(std::move(started));
  // Saved steps count from 1, `StepNo` from 0: saved step 1 plays index 0. A saved step of 0 gives
  // -1, and PlayTutorialStep then stops the tutorial at once.
  _saveData = std::make_shared<TutorialSaveData>(
      TutorialSaveData{.Version = tutorial->Version(),
                       .Type = std::string(tutorialType),
                       .StepNo = tutorial->SavedStep() - 1,
                       .TotalSteps = static_cast<int32_t>(tutorial->Steps().size())});
  Block(true);
  if (onTutorialStart) onTutorialStart();
  PlayTutorialStep();
}

// Runs a function of the current step's script and tells the caller whether it may go on. It
// compares `_run` before and after the call: if the tutorial was stopped in between, `_step` and
// `_saveData` are null or belong to another tutorial.
bool TutorialManager::RunScript(const char* function,
                                const std::vector<Scripting::LuaManager::Argument>& arguments) {
  const int run = _run;
  // The 21st nested call is refused and handled like a failed script.
  const bool isTooDeep = ++_runningScripts > kMaxScripts;
  if (isTooDeep) GLog::Error("Tutorial scripts call each other endlessly");
  // Ends the tutorial, because its step may be waiting for the function that has failed. Does
  // nothing if that tutorial has already ended.
  const auto onCallbackError = [this, run] {
    if (run == _run) SaveAndStopTutorial("lua_script_error");
  };
  const bool hasWorked = !isTooDeep && _scripts.ExecuteScript(_step->LuaScript().value_or(""),
                                                              function, arguments, onCallbackError);
  --_runningScripts;
  // Comes before the failure check, so that an error in a script whose tutorial has ended can't
  // stop a tutorial that was started since.
  if (run != _run) return false;
  if (!hasWorked) SaveAndStopTutorial("lua_script_error");
  return hasWorked;
}

void TutorialManager::PlayTutorialStep() {
  if (!_saveData || _state == TutorialStepState::Started) return;
  const std::vector<Step> steps = _tutorial->Steps();
  const int32_t number = _saveData->StepNo;
  // Running past the last step is the normal end: with 5 steps, index 4 is the last, and index 5
  // stops the tutorial here.
  if (number < 0 || number >= std::ssize(steps)) return StopTutorial();
  _step = steps[number];
  _saveData->Status = "start";
  _saveData->SaveStep = _step->SaveStepOnStart();
  _saveData->ReturnToStep = _step->ReturnToStep();
  _saveData->SaveStepOnRequestEndpoint = _step->SaveStepOnRequestEndpoint();
  _shouldWait = false;
  Block(_step->BlockInput());

  const auto config = _step->Config();
  const auto push = [&config](lua_State* lua) {
    Scripting::PassedAs<decltype(config)>::Push(lua, config);
  };
  if (!RunScript("OnStart", {push})) return;
  SendProgress();
  // A step with a tutorial tag needs an object on the screen, and the watchdog limits the wait for
  // it. RegisterTag stops the watchdog once the hand has its object. A step without a tag has no
  // such limit.
  if (_tutorialTag.empty()) {
    _watchdog.Stop();
  } else {
    RestartWatchdog();
  }
  _state = TutorialStepState::Started;
  // A delayed action or a listener may end the tutorial, so each is followed by a check for that.
  // OnFinish needs no check of its own here, as it returns if the step waits.
  const int run = _run;
  _utils.OnStepChanged();
  if (run == _run) StepChanged.Invoke({});
  if (run == _run) OnFinish();
}

// Ends the step once it needs no more waiting. The state Ended keeps the "OnFinish" script from
// running again for the same step. That script may set `ShouldWait` once more; the step then stays
// Ended until SetShouldWait(false) moves on.
void TutorialManager::OnFinish() {
  if (!_saveData || _shouldWait || _state == TutorialStepState::Ended || !_step) return;
  _saveData->SaveStep = _step->SaveStepOnFinish();
  _saveData->Status = "finish";
  if (!RunScript("OnFinish")) return;
  SendProgress();
  RestartWatchdog();
  _state = TutorialStepState::Ended;
  if (!_shouldWait) AdvanceSteps(1);
}

void TutorialManager::OnSkip() {
  if (!_saveData || _state == TutorialStepState::Skipped || !_step) return;
  if (!RunScript("OnSkip")) return;
  _state = TutorialStepState::Skipped;
  SetShowSkipButton(false);
  if (!_shouldWait) AdvanceSteps(_step->AmountOfStepsToSkip());
}

// Playing a step that doesn't wait calls this function again. The inner call only marks the next
// step as due, and the loop of the outer call plays it.
void TutorialManager::AdvanceSteps(int32_t steps) {
  _saveData->StepNo += steps;
  _isNextStepDue = true;
  if (std::exchange(_isAdvancing, true)) return;
  while (std::exchange(_isNextStepDue, false))
    PlayTutorialStep();
  _isAdvancing = false;
}

// While a script of the step runs, only stores the value. It takes effect when the script has
// ended.
void TutorialManager::SetShouldWait(bool shouldWait) {
  if (!_saveData) return;
  _shouldWait = shouldWait;
  // The code that runs the script reads `_shouldWait` afterwards and continues by itself. Moving
  // on here would play the next step in the middle of the script.
  if (shouldWait || _runningScripts > 0) return;
  switch (_state) {
    case TutorialStepState::Started:
      return OnFinish();
    case TutorialStepState::Skipped:
      return AdvanceSteps(_step->AmountOfStepsToSkip());
    // In state Ended, the "OnFinish" script has already run, so only the move to the next step is
    // left.
    default:
      return AdvanceSteps(1);
  }
}

void TutorialManager::SaveAndStopTutorial(std::string_view reason) {
  if (!_saveData) return;
  _saveData->Status = reason;
  // Reports the last step, which is index 4 of 5 steps. The request has to precede StopTutorial,
  // which drops `_saveData`.
  _saveData->StepNo = _saveData->TotalSteps - 1;
  _saveData->SaveStep = true;
  SendProgress();
  StopTutorial();
}

void TutorialManager::StopTutorial() {
  if (!_saveData) return;
  // Comes first, so that pending comparisons with `_run` fail from here on, including those in the
  // error callbacks of earlier scripts.
  ++_run;
  Block(false);
  _watchdog.Stop();
  _stuckWatchdog.Stop();
  _utils.OnTutorialEnded();
  if (auto* const time = _services.TimeScaleWrapper()) time->RestoreOriginalTimeScale();
  GLog::Info("Tutorial completed, tutorial type " + _saveData->Type);
  _tutorial->SetCompleted(true);
  _saveData.reset();
  _state = TutorialStepState::Unknown;
  _isAdvancing = false;
  _tutorial = nullptr;
  _step = nullptr;
  _shouldWait = false;
  _tutorialTag.clear();
  _handTag.clear();
  _showHeroCardTooltip = true;
  DropCurrentTag();
  HideHand();
  SetShowSkipButton(false);
  auto* const panels = _services.PanelsManager();
  const auto top = panels ? panels->GetTopMostPanel() : nullptr;
  if (top && IsTooltip(top->Type())) panels->HidePanel(top->Type());
  // Opens the main screen if necessary, because the first tutorial begins before any screen is
  // open.
  if (panels && !panels->GetTopMostPanel()) {
    panels->Open(PanelType::MainScreen, {.Tab = MainScreenType::Home});
  }
  auto* const levels = _services.PlayerLevelUpPresenter();
  // A pause also ends up here, but the presenter is told only when no tutorial waits to be
  // resumed.
  if (levels && !_pauseData) levels->OnTutorialEnded();
}

void TutorialManager::Pause() {
  if (!_saveData) return;
  // Must be filled before StopTutorial, which clears both members and uses `_pauseData` to tell a
  // pause from an end.
  _pauseData = {_tutorial, _saveData};
  StopTutorial();
}

void TutorialManager::Resume() {
  if (!_pauseData) return;
  const TutorialPauseData paused = *std::exchange(_pauseData, std::nullopt);
  Block(true);
  _tutorial = paused.PausedTutorial;
  _saveData = paused.SaveData;
  // Plays the interrupted step again from "OnStart", because `StepNo` is unchanged and
  // StopTutorial has set the state to Unknown.
  PlayTutorialStep();
}

bool TutorialManager::IsTutorialCompleted(std::string_view tutorialType) const {
  const auto tutorial = _services.DataRoot()->TutorialsCache().GetTutorial(tutorialType);
  return tutorial && tutorial->Completed();
}

// If the object at which the hand points is gone or hidden, registers all visible tags again. Some
// of them don't do this themselves when their screen comes back.
void TutorialManager::NotifyPanelSwitch(PanelType type) {
  _utils.NotifyPanelSwitch(type);
  // Returns if the hand's object is still on screen, or if there was none in the first place. Only
  // a lost or hidden object causes the search.
  if (!_currentTag.IsLost() && (!_currentTag || IsOnScreen(*_currentTag))) return;
  for (Ui::TutorialTag* const tag : Platform::Runtime::Current().FindAll<Ui::TutorialTag>())
    if (IsOnScreen(*tag)) RegisterTag(*tag);
}

// Tags on a screen that is just being opened count as visible, although the old screen still covers
// them.
bool TutorialManager::IsOnScreen(const Ui::TutorialTag& tag) const {
  const auto* const screen = tag.Object().GetInParents<PanelBehaviour>();
  const auto* const panels = _services.PanelsManager();
  if (!screen || !panels || panels->IsVisible(screen->PanelType())) return true;
  const auto top = panels->GetTopMostPanel();
  return top && top->PanelBehaviour() == screen;
}

// Registers an object to which the hand may point. If a hidden screen has an object with the same
// tag, it doesn't take the hand away from the visible one.
void TutorialManager::RegisterTag(Ui::TutorialTag& tag) {
  if (!_saveData || _handTag.empty() || tag.Tag() != _handTag) return;
  if (_currentTag && _currentTag->Tag() == _handTag && IsOnScreen(*_currentTag) &&
      !IsOnScreen(tag)) {
    return;
  }
  if (_currentTag && _currentTag.Get() != &tag) _currentTag->Deactivate();
  _currentTag = &tag;
  tag.Activate();
  if (_showHand && _hand) _hand->Activate(tag);
  // The awaited object is there, so until the step finishes only the stuck watchdog can limit it.
  _watchdog.Stop();
}

void TutorialManager::TutorialTagSelected(const Ui::TutorialTag& tag) {
  // Matches a part of the name: a tutorial tag "Hero" accepts a tap on "Hero_12".
  if (_tutorialTag.empty() || tag.Tag().find(_tutorialTag) == std::string::npos) return;
  // Set directly, because SetShouldWait could call OnFinish before the hand is hidden.
  _shouldWait = false;
  DropCurrentTag();
  HideHand();
  OnFinish();
}

void TutorialManager::DropCurrentTag() {
  if (_currentTag) _currentTag->Deactivate();
  _currentTag = nullptr;
}

void TutorialManager::HideHand() {
  if (_hand) _hand->Deactivate(true);
}

void TutorialManager::ForceUpdateHand() {
  if (!_showHand || !_currentTag) return HideHand();
  if (_hand) _hand->Activate(*_currentTag);
}

void TutorialManager::SetShowSkipButton(bool shows) {
  if (!_skipButton) return;
  if (shows) {
    _skipButton->Activate(TutorialSkipButton::Position::BottomRight);
  } else {
    _skipButton->Deactivate();
  }
}

TutorialHand* TutorialManager::Hand() const {
  return _hand.Get();
}
TutorialBlocker* TutorialManager::Blocker() const {
  return _blocker.Get();
}
TutorialSkipButton* TutorialManager::SkipButton() const {
  return _skipButton.Get();
}
bool TutorialManager::ShowSkipButton() const {
  return _skipButton && _skipButton->IsShown();
}
void TutorialManager::SetHand(TutorialHand& hand) {
  _hand = &hand;
}
void TutorialManager::SetBlocker(TutorialBlocker& blocker) {
  _blocker = &blocker;
}
void TutorialManager::SetSkipButton(TutorialSkipButton& button) {
  _skipButton = &button;
}

void TutorialManager::Block(bool blocks) {
  if (_blocker) _blocker->ChangeActive(blocks);
  if (!blocks) return _stuckWatchdog.Stop();
  auto* const runner = _services.CoroutineRunner();
  _stuckWatchdog.Stop();
  if (runner) _stuckWatchdog = runner->Run(EndWhenStuck());
}

void TutorialManager::RestartWatchdog() {
  _watchdog.Stop();
  if (auto* const runner = _services.CoroutineRunner()) {
    _watchdog = runner->Run(EndWithoutProgress());
  }
}

Platform::Routine TutorialManager::EndWithoutProgress() {
  co_await Platform::WaitSeconds(kBreakTutorialInSeconds);
  GLog::Warning(Base::Format("Tutorial aborted, tutorialType: {0}, step: {1}",
                             _saveData ? _saveData->Type : "",
                             _saveData ? std::to_string(_saveData->StepNo) : ""));
  if (auto* const panels = _services.PanelsManager()) panels->Toast("T_TUTORIAL_ABORTED");
  SaveAndStopTutorial("aborted");
}

// Ends the tutorial if the player can't tap anything for too long, even while the game's time
// stands still. `EndWithoutProgress` can't notice this, because it is stopped as soon as the
// awaited object has appeared.
Platform::Routine TutorialManager::EndWhenStuck() {
  // Only blocked checks in a row count. From the start it takes 120 of them. After a check that
  // resets the counter, the loop's increment makes it 1, so 119 more end the tutorial.
  for (int seconds = 0; seconds < kStuckSeconds; ++seconds) {
    co_await Platform::WaitRealSeconds(1);
    if (CanTapAnything()) seconds = 0;
  }
  if (auto* const panels = _services.PanelsManager()) panels->Toast("T_TUTORIAL_ABORTED");
  SaveAndStopTutorial("aborted");
}

// A missing or inactive blocker is enough for a yes. Behind an active one, the player needs one
// way out: the skip button, a message with a button, or the hand's object, provided that it is
// active and on screen.
bool TutorialManager::CanTapAnything() const {
  const auto* const panels = _services.PanelsManager();
  const auto top = panels ? panels->GetTopMostPanel() : nullptr;
  const auto* const message =
      top ? dynamic_cast<const TutorialTooltipWithMessage*>(top->PanelBehaviour()) : nullptr;
  return !_blocker || !_blocker->IsActive() || (_skipButton && _skipButton->IsShown()) ||
         (message && message->HasButton()) ||
         (_currentTag && _currentTag->Object().IsActiveInHierarchy() && IsOnScreen(*_currentTag));
}

}  // namespace Brannick
