#include "screens/summons/summon_event_info.h"

#include <algorithm>

#include "app/contract/panel_instance.h"
#include "app/contract/panels_manager.h"
#include "app/contract/service_locator.h"
#include "app/contract/sounds.h"
#include "base/format.h"
#include "data/root/data_root.h"
#include "data/root/projected_server_time.h"
#include "model/actions/player_actions.h"
#include "model/events/event_milestones.h"
#include "model/events/events.h"
#include "model/events/events_progress.h"
#include "model/events/milestones.h"
#include "model/events/summon_event.h"
#include "model/heroes/hero_instance.h"
#include "model/heroes/hero_template.h"
#include "model/records/rewards_popup_config.h"
#include "model/texts/localization.h"
#include "platform/animation/animator.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/label.h"
#include "platform/ui/rect_transform.h"
#include "ui/cards/events/event_images.h"
#include "ui/cards/flights/currency_animations.h"
#include "ui/cards/screens.h"
#include "ui/toolkit/animations/bump_behaviour.h"
#include "ui/toolkit/bars/progress_bar.h"
#include "ui/toolkit/labels/generic_timer_behaviour.h"
#include "ui/toolkit/screen/follow_tables.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<SummonEventInfo, SummonEventInfoAnimated> registered;

constexpr std::string_view COMPLETE_TAG = "T_SUMMON_EVENT_INFO_COMPLETE";
constexpr float kStepSeconds = 1;

}  // namespace

void SummonEventInfo::CustomAwake() {
  SceneObject::CustomAwake();
  FollowTables<>(*this, &SummonEventInfo::Refresh, true);
}

void SummonEventInfo::CustomOnEnable() {
  SceneObject::CustomOnEnable();
  if (_eventData) Refresh();
}

bool SummonEventInfo::IsActive() const {
  return _eventData && _eventData->IsActive(Services().ProjectedServerTime());
}

void SummonEventInfo::Setup(const EventPointer& event) {
  _eventData = event;
  if (!IsActive()) _eventData = nullptr;
  Object().SetActive(_eventData != nullptr);
  if (!_eventData) return;
  _title->SetText(EventName(*event));
  _timer->SetTimer(static_cast<double>(event->EndTs()), {this, &SummonEventInfo::OnTimerEnded});
  SetTrigger("Normal");
  Refresh();
}

uint64_t SummonEventInfo::Score() const {
  const auto progress = _eventData ? _eventData->Progress() : nullptr;
  return progress ? progress->CurrentScore() : 0;
}

std::string SummonEventInfo::GoalText(uint64_t score, uint64_t goal) const {
  return Base::Format("{0}/{1}", score, goal);
}

void SummonEventInfo::ShowLabel() {
  const auto& milestones = *_eventData->MilestonesData;
  if (milestones.AllMilestonesCollected() && !milestones.Milestones().empty()) {
    return _label->SetText(Services().Localization()->Translate(COMPLETE_TAG));
  }
  _label->SetText(GoalText(Score(), milestones.NextGoal(Score())));
}

void SummonEventInfo::Refresh() {
  if (!_eventData) return;
  ShowLabel();
  UpdateChest();
  ShowProgress(false);
}

void SummonEventInfo::ShowProgress(bool isAnimated) {
  _progressBar->SetupValue(ProgressFraction(Score(), _eventData->MilestonesData->NextGoal(Score())),
                           {.IsAnimated = isAnimated});
}

void SummonEventInfo::UpdateChest() {
  const auto& milestones = *_eventData->MilestonesData;
  const bool isReady = milestones.IsAnyMilestoneReadyToClaim(Score());
  SetTrigger(isReady ? "ClaimInstant" : milestones.AllMilestonesCollected() ? "Claimed" : "Normal");
}

void SummonEventInfo::SetTrigger(const std::string& trigger) {
  if (!_animator || !Object().IsActiveInHierarchy() || trigger == _currentTrigger) return;
  const bool isOpenAlready = _currentTrigger == "ClaimInstant" || _currentTrigger == "Claimed";
  if (trigger == "Claim" && isOpenAlready) return;
  _animator->SetTrigger(trigger);
  _currentTrigger = trigger;
}

void SummonEventInfo::OnTimerEnded() {
  Object().SetActive(false);
}

void SummonEventInfo::OnClick() {
  if (!_eventData) return;
  const auto event = Services().DataRoot()->EventsCache().GetEvent(_eventData->Id());
  if (event) Open({PanelType::SummonEventPanel, EventConfig{event}});
}

DynamicProgressBar& SummonEventInfo::ProgressBar() const {
  return *_progressBar;
}

Platform::Label& SummonEventInfo::Label() const {
  return *_label;
}

void SummonEventInfo::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_title, _timer, _label, _progressBar));
  fields.Optional(FIELDS(_animator));
  fields.Press("OnClick", &SummonEventInfo::OnClick);
}

// Immediately claims the milestones that the player has already reached.
void SummonEventInfoAnimated::Setup(const EventPointer& event) {
  SummonEventInfo::Setup(event);
  if (!IsActive()) return;
  // On another screen, the event may have begun a new round with a lower score.
  event->SavedProgress = std::min(event->SavedProgress, Score());
  event->MilestonesData->ClaimAll(Services(), Score(),
                                  {this, [this](const FlatBuffersNetworkResponse& answer) {
                                     Finish(false);
                                     Model::ShowRewards(Services(), answer);
                                   }});
}

void SummonEventInfoAnimated::StartAnimation(const std::vector<HeroPointer>& heroes) {
  // The animation needs a visible object.
  if (_animating || !IsActive() || !Object().IsActiveInHierarchy()) return;
  const uint64_t before = EventData()->SavedProgress;
  if (Score() <= before) return;
  if (EventData()->MilestonesData->AllMilestonesCollected()) return Finish(false);
  _counterAnimation.SetCurrentAmount(static_cast<int64_t>(before));
  SetAnimating(true);
  _firstCardReached = !_animationManager;
  if (_animationManager) FlyHeroes(heroes, Score() - before);
  _routine = StartRoutine(Animate());
  EventData()->MilestonesData->ClaimAll(
      Services(), Score(),
      {this, [this](const FlatBuffersNetworkResponse&) { ResetMilestones(); }});
}

// Blocks input, so that a new summon doesn't run into the rewards of the last one.
void SummonEventInfoAnimated::SetAnimating(bool isAnimating) {
  _animating = isAnimating;
  if (_blocker) _blocker->SetActive(isAnimating);
}

// Each new hero is one point. Only the last `gained` heroes fly.
void SummonEventInfoAnimated::FlyHeroes(const std::vector<HeroPointer>& heroes, uint64_t gained) {
  CurrencyAnimationConfig flight;
  for (size_t i = heroes.size() - std::min<size_t>(heroes.size(), gained); i < heroes.size(); ++i)
    flight.Pictures.push_back(heroes[i]->Template()->Data().AvatarFile());
  flight.OnFirstIcon = {this, [this] { FirstCardReached(); }};
  _animationManager->CreateAnimation(_animationParent.Get(), flight);
}

std::optional<SummonEventInfoAnimated::AnimationConfig>
SummonEventInfoAnimated::GetAnimationConfig() const {
  const uint64_t shown = EventData()->SavedProgress;
  if (shown >= Score()) return std::nullopt;
  const auto next = EventData()->MilestonesData->GetClosestMilestones(shown, 0);
  if (next.empty() || next.front()->Data().RequiredPoints() <= shown) return std::nullopt;
  const uint64_t required = next.front()->Data().RequiredPoints();
  return AnimationConfig{std::min(required, Score()), required, next.front()};
}

// Fills the bar for one milestone after the other. The rewards of each milestone are shown before
// the bar continues.
Platform::Routine SummonEventInfoAnimated::Animate() {
  Platform::WaitUntil hasArrived([this] { return _firstCardReached; });
  co_await hasArrived;
  while (const auto step = GetAnimationConfig()) {
    EventData()->SavedProgress = step->Score;
    ProgressBar().SetupValue(ProgressFraction(step->Score, step->Required),
                             {.Duration = kStepSeconds});
    _counterAnimation.Update(static_cast<int64_t>(step->Score), kStepSeconds,
                             {.OnUpdate = [this, required = step->Required](int64_t amount) {
                               Label().SetText(GoalText(static_cast<uint64_t>(amount), required));
                               if (_bumpBehaviour) _bumpBehaviour->Bump();
                             }});
    co_await Platform::WaitSeconds(kStepSeconds + 0.1);
    if (!step->ShouldClear()) break;
    Platform::Routine claim = ClaimMilestone(step->Milestone);
    co_await claim;
    if (ReachedLastMilestoneScore()) continue;
    ProgressBar().SetupValue(0, {.IsAnimated = false});
    Label().SetText(GoalText(step->Score, EventData()->MilestonesData->NextGoal(step->Score)));
  }
  Finish(true);
}

bool SummonEventInfoAnimated::ReachedLastMilestoneScore() const {
  return std::ranges::none_of(EventData()->MilestonesData->Milestones(), [this](const auto& each) {
    return each->Data().RequiredPoints() > Score();
  });
}

Platform::Routine SummonEventInfoAnimated::ClaimMilestone(MilestonePointer milestone) {
  SetTrigger("Claim");
  PlaySound(Sounds::Milestone);
  Model::RewardsPopupConfig rewards;
  rewards.UseServerRewards = false;
  rewards.Rewards = milestone->Rewards();
  Open(std::move(rewards));
  co_await Platform::NextFrame();
  Platform::WaitWhile isCovered([] { return IsCovered(); });
  co_await isCovered;
  SetTrigger(EventData()->MilestonesData->AllMilestonesCollected() ? "Claimed" : "Normal");
}

bool SummonEventInfoAnimated::IsCovered() {
  const auto top = Services().PanelsManager()->GetTopMostPanel();
  return top && top->Type() != PanelType::SummonPreview;
}

void SummonEventInfoAnimated::Finish(bool isAnimated) {
  SetAnimating(false);
  if (!EventData()) return;
  ShowLabel();
  EventData()->SavedProgress = Score();
  UpdateChest();
  ShowProgress(isAnimated);
  if (!IsActive()) return OnTimerEnded();
  ResetMilestones();
}

void SummonEventInfoAnimated::ResetMilestones() {
  if (!IsActive() || !EventData()->CanBeReset() || _waitingForResponse || _animating) return;
  _waitingForResponse = true;
  EventData()->ResetMilestones(
      Services(), {this, [this](const FlatBuffersNetworkResponse& answer) {
                     _waitingForResponse = false;
                     // If the milestones weren't reset, `Finish` would immediately request the
                     // reset again.
                     if (answer.IsRefusal() || EventData()->CanBeReset()) return;
                     Finish(true);
                     const auto event =
                         Services().DataRoot()->EventsCache().GetEvent(EventData()->Id());
                     if (event) Open(SummonEventResetMilestonesPopupConfig{.Event = event});
                   }});
}

void SummonEventInfoAnimated::OnTimerEnded() {
  if (!_animating) SummonEventInfo::OnTimerEnded();
}

void SummonEventInfoAnimated::CustomOnDisable() {
  SetAnimating(false);
  SummonEventInfo::CustomOnDisable();
}

void SummonEventInfoAnimated::Describe(Platform::Fields& fields) {
  SummonEventInfo::Describe(fields);
  fields.Optional(FIELDS(_blocker, _bumpBehaviour, _animationManager, _animationParent));
  fields.Call("FirstCardReached", &SummonEventInfoAnimated::FirstCardReached);
}

}  // namespace Brannick::Ui
