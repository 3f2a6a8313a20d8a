/*
 * Counts the shown score up to the current one in steps, stopping at each chest and where the
 * ranking unlocks. PlayAnimation starts the CountUp routine, which asks GetAnimationConfig for one
 * step at a time and drives the track to match. Between steps it waits for flags that the
 * callbacks of the flying icons and the opening chest set. End is tied to the routine through
 * Finally: it lifts the blocker and reports the finish.
 */
#include "screens/events/battle_event_score_animation.h"

#include <algorithm>

#include "app/contract/panel_instance.h"
#include "app/contract/service_locator.h"
#include "app/contract/sounds.h"
#include "base/number_text.h"
#include "model/events/events_progress.h"
#include "model/events/fight_events.h"
#include "model/events/milestones.h"
#include "model/records/rewards_popup_config.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/label.h"
#include "platform/ui/rect_transform.h"
#include "screens/events/battle_event_track.h"
#include "ui/cards/flights/currency_animations.h"
#include "ui/toolkit/animations/bump_behaviour.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<BattleEventScoreAnimation> registered;

// Every step takes this long, however many points it covers, and CountUp waits just as long before
// it goes on.
constexpr float kCountSeconds = 1;
constexpr uint64_t kMaxIcons = 10;

}  // namespace

// Picks the nearest stop above `shown`: the score, the ranking threshold or the next milestone.
// With shown 30, score 120, threshold 100 and milestones at 50, 100 and 150, the steps are 50 with
// a chest, 100 with a chest and the unlocking, then 120 with neither. Each step lies above
// `shown`, so the loop in CountUp ends.
std::optional<BattleEventScoreAnimation::AnimationConfig>
BattleEventScoreAnimation::GetAnimationConfig(uint64_t shown, uint64_t score,
                                              uint32_t rankingThreshold,
                                              const Milestones& milestones) {
  if (shown >= score) return {};
  AnimationConfig step{.Required = score};
  if (shown < rankingThreshold) step.Required = std::min<uint64_t>(score, rankingThreshold);
  // Takes the first match, so the milestones must be sorted by ascending points.
  const auto next = std::ranges::find_if(milestones, [shown](const auto& milestone) {
    return milestone->Data().RequiredPoints() > shown;
  });
  // Equality counts, so a chest exactly at the threshold or the score shares that step.
  if (next != milestones.end() && (*next)->Data().RequiredPoints() <= step.Required) {
    step.Required = (*next)->Data().RequiredPoints();
    step.Milestone = *next;
  }
  step.UnlocksRanking = shown < rankingThreshold && step.Required == rankingThreshold;
  return step;
}

void BattleEventScoreAnimation::PlayAnimation(std::shared_ptr<Model::FightEventData> eventData,
                                              Actions actions) {
  // The old routine must stop before the members change, because its End empties `_actions` and
  // would otherwise take the new ones.
  _routine.Stop();
  _eventData = std::move(eventData);
  _actions = std::move(actions);
  // Set before the routine starts, because End resets both, and a routine with nothing to count
  // may end at once.
  _isAnimating = true;
  _blocker->SetState(true);
  _routine = StartRoutine(CountUp(Platform::Finally({this, &BattleEventScoreAnimation::End})));
}

// Saves each step when it begins, so that the animation continues with the next step after an
// interruption.
Platform::Routine BattleEventScoreAnimation::CountUp(Platform::Finally) {
  // The target is read once, so a score that changes during a wait is left to the next run.
  const auto progress = _eventData->Progress();
  const uint64_t score = progress->CurrentScore();
  const Milestones milestones = _eventData->MilestonesData->Milestones();
  const uint32_t threshold = _eventData->RankingData->RankingThreshold();
  bool isPassed = false;  // whether the track still shows a chest or lock that the score has passed
  uint64_t previous = progress->PreviousScore();
  FlyIcons(score - previous);
  while (const auto step = GetAnimationConfig(previous, score, threshold, milestones)) {
    previous = step->Required;
    progress->SetPreviousScore(previous);
    // Only the first step really waits here, because the flag stays true once the first icon has
    // landed.
    co_await Platform::WaitUntil([this] { return _firstIconReached; });
    _counterAnimation.Update(static_cast<int64_t>(step->Required), kCountSeconds,
                             {.OnUpdate = [this](int64_t shown) {
                               _score->SetText(Base::ToText(shown));
                               if (_bumpBehaviour) _bumpBehaviour->Bump();
                             }});
    // The bar fills while the number counts, and both take one second.
    _milestones->UpdateProgress(step->Required);
    co_await Platform::WaitSeconds(kCountSeconds);
    if (step->UnlocksRanking) {
      PlaySound(Sounds::LevelUp);
      _milestones->UnlockRanking();
      _actions.OnRankingUnlocked();
    }
    if (step->Milestone) {
      auto* const item = _milestones->Find(*step->Milestone);
      // Without a visible item nobody would call MilestoneOpened, so the flag is already true then
      // and the wait can't hang.
      _milestoneOpened = item == nullptr;
      if (item) item->Open({this, &BattleEventScoreAnimation::MilestoneOpened});
      // Also waits for the claim's answer, because IsCollected is checked next.
      co_await Platform::WaitUntil([this] { return _milestoneOpened && !_actions.IsClaiming(); });
    }
    if (step->Milestone && step->Milestone->IsCollected()) {
      Open(Model::RewardsPopupConfig{.Rewards = step->Milestone->Rewards(),
                                     .UseServerRewards = false});
      // Gives the popup a frame to become the topmost panel before IsCovered is asked.
      co_await Platform::NextFrame();
      co_await Platform::WaitUntil([] { return !IsCovered(); });
    }
    // The next milestones slide in when the bar is full, or at the final score if a chest or lock
    // was passed on the way. Until then, an opened chest only disappears, and the bar begins at the
    // score of this chest.
    isPassed |= step->Milestone || step->UnlocksRanking;
    if (step->Milestone) _milestones->Pass(*step->Milestone, score);
    // With chests at 50 and 150, a bar that ends at 150 and a score of 120, the track stays in
    // place at 50 and only slides at 120.
    const bool hasArrived = isPassed && step->Required == score;
    if (!hasArrived && !_milestones->IsAtEnd(step->Required)) continue;
    _milestones->SetupMilestones(step->Required, true);
    co_await Platform::WaitUntil([this] { return !_milestones->IsAnimating(); });
  }
}

void BattleEventScoreAnimation::FlyIcons(uint64_t gain) {
  // Reset before the icons are created, so that their callback can't be overwritten.
  _firstIconReached = false;
  // One icon's share per point up to ten: a gain of 3 gives a ratio of 0.3, a gain of 250 gives 1.
  // The float keeps the division from rounding down to 0.
  const auto icons = static_cast<float>(std::min(gain, kMaxIcons));
  _currencyAnimation->CreateAnimation(
      _animationParent.Get(), {.Ratio = icons / kMaxIcons,
                               .ItemTemplateId = static_cast<uint16_t>(_eventData->ScoreItemId()),
                               .OnFirstIcon = {this, [this] { FirstIconReached(); }}});
}

bool BattleEventScoreAnimation::IsCovered() {
  // Having no panel at all counts as uncovered, so the wait in CountUp can end.
  const auto top = Services().PanelsManager()->GetTopMostPanel();
  return top && top->Type() != PanelType::BattleEventPanel;
}

void BattleEventScoreAnimation::End() {
  _isAnimating = false;
  _blocker->SetState(false);
  // Empties `_actions` before the call, so that the callback can start a new animation without
  // losing its actions.
  if (const auto finish = std::exchange(_actions, {}).OnFinish) finish();
}

void BattleEventScoreAnimation::ShowOpenedLastMilestone() const {
  _milestones->MainPrize().Open();
}

void BattleEventScoreAnimation::ShowScore(uint64_t score) {
  // Sets where the next count starts, so the number and the counter must change together.
  _counterAnimation.SetCurrentAmount(static_cast<int64_t>(score));
  _score->SetText(Base::ToText(score));
}

BattleEventMilestones& BattleEventScoreAnimation::Track() const {
  return *_milestones;
}

void BattleEventScoreAnimation::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_currencyAnimation, _animationParent, _milestones, _score, _blocker));
  fields.Optional(FIELDS(_bumpBehaviour));
}

}  // namespace Brannick::Ui
