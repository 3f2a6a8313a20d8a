/*
 * Draws the stretch of the event between two scores: chests on a bar, the main prize, and a lock
 * where the ranking opens. SetupMilestones rebuilds this stretch. It sets the range of the bar
 * first, because chests and lock are placed by their ratio within that range. Between rebuilds,
 * UpdateProgress, Pass and UnlockRanking change only parts of it. Chest items are copies of a
 * template, kept in `_spawned` and reused, and whether an item is active decides if it can be
 * found and where its slide starts.
 */
#include "screens/events/battle_event_track.h"

#include <algorithm>

#include "app/contract/sounds.h"
#include "base/number_text.h"
#include "model/events/events_progress.h"
#include "model/events/fight_events.h"
#include "model/events/milestones.h"
#include "platform/animation/animator.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/label.h"
#include "platform/ui/rect_transform.h"
#include "screens/events/event_panel.h"
#include "ui/cards/rewards/reward_entry.h"
#include "ui/cards/tooltips/tooltip_openers.h"
#include "ui/toolkit/bars/progress_bar.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

using Platform::RectTransform;
using Platform::Transform;
using Platform::Tween;

const Platform::Registered<EventMilestoneGridItem, BattleEventProgressBarBehaviour,
                           BattleEventMilestones>
    registered;

constexpr float kSlideSeconds = 1;
constexpr float kFillSeconds = 1;
// Used for items that were hidden, which have no visible position to slide from.
constexpr float kNewMilestoneOffset = 1000;
constexpr float kOpeningSeconds = 0.8F;

}  // namespace

// With null, the item loses its text and its claimed mark, but the reward stays as it was, because
// SetupReward needs a milestone.
void EventMilestoneGridItem::Setup(const MilestonePointer& milestone) {
  _milestone = milestone;
  // A reused item may still be opening. Its scale would stay somewhere between the steps, and the
  // pending call would mark the new milestone as claimed.
  _opening.Kill();
  Transform().SetLocalScale({1, 1, 1});
  _required->SetText(milestone ? Base::ToText(milestone->Data().RequiredPoints()) : "");
  SetupClaimState(milestone && milestone->IsCollected());
  if (milestone) SetupReward();
}

void EventMilestoneGridItem::SetupReward() const {
  const auto rewards = _milestone->Rewards();
  // Only a single reward that is a hero is shown as one. A hero together with anything else is
  // shown as a chest.
  const bool isHero = rewards.size() == 1 && rewards.front().HeroTemplateId != 0;
  _switch->SetState(!isHero);
  if (isHero) {
    _rewardEntry->Setup({.HeroTemplateId = rewards.front().HeroTemplateId, .Amount = 1});
  } else {
    _rewards->SetRewards(rewards);
  }
}

void EventMilestoneGridItem::SetupClaimState(bool state) const {
  // The switch is optional in the layout, as is `_lockedSwitch`, so items without it skip this.
  if (_claimed) _claimed->SetState(state);
}

void EventMilestoneGridItem::SetLocked(bool state) const {
  if (_lockedSwitch) _lockedSwitch->SetState(state);
}

void EventMilestoneGridItem::SetupPosition(float positionX, bool animate, float offset) {
  RectTransform& place = *Transform().AsRectangle();
  const Platform::Vector2 end{positionX, place.AnchoredPosition().Y};
  // An unfinished slide would go on writing the position.
  _move.Kill();
  if (!animate) return place.SetAnchoredPosition(end);
  // The distance is absolute, so the item always comes from the right. A visible item at 300 moves
  // to 100 from where it is, one at 100 moves to 300 starting from 500, and a hidden one with
  // offset 1000 moves to 100 from 1100.
  const float distance =
      Object().IsActive() ? std::abs(positionX - place.AnchoredPosition().X) : offset;
  place.SetAnchoredPosition({positionX + distance, end.Y});
  _move = Tween::Property(place, &RectTransform::AnchoredPosition,
                          &RectTransform::SetAnchoredPosition, end, kSlideSeconds)
              .SetEase(Platform::Ease::Linear);
}

// The chest shrinks a little, swells, opens, and returns to its normal size.
void EventMilestoneGridItem::Open(Platform::Tween::Action onOpened) {
  const auto scaleTo = [this](float scale, float seconds, Platform::Ease ease) {
    return Tween::Property(Transform(), &Transform::LocalScale, &Transform::SetLocalScale,
                           {scale, scale, 1}, seconds)
        .SetEase(ease);
  };
  _opening.Kill();
  _opening = Platform::TweenSequence();
  // The steps take 0.2, 0.2 and 0.4 seconds, so the chest becomes claimed at 0.4 seconds, when it
  // is largest, and `onOpened` follows at 0.8.
  _opening.Append(scaleTo(0.85F, kOpeningSeconds / 4, Platform::Ease::OutQuad));
  _opening.Append(scaleTo(1.5F, kOpeningSeconds / 4, Platform::Ease::OutBack));
  _opening.AppendCall({this, [this] {
                         PlaySound(Sounds::Milestone);
                         SetupClaimState(true);
                       }});
  _opening.Append(scaleTo(1, kOpeningSeconds / 2, Platform::Ease::OutQuad));
  if (onOpened) _opening.AppendCall(std::move(onOpened));
}

void EventMilestoneGridItem::Describe(Platform::Fields& fields) {
  MilestoneGridItem::Describe(fields);
  fields(FIELDS(_switch, _rewardEntry, _required, _rewards));
  fields.Optional(FIELDS(_claimed, _lockedSwitch));
}

// Only stores the range. The fill doesn't change until the next UpdateProgress.
void BattleEventProgressBarBehaviour::Setup(uint32_t minValue, uint32_t maxValue) {
  _minValue = minValue;
  _maxValue = maxValue;
}

// On a bar from 50 to 150, 100 points give 0.5, and 150 or more give 1.
float BattleEventProgressBarBehaviour::RatioOf(uint64_t points) const {
  // Also keeps the unsigned subtraction below from wrapping around.
  if (points <= _minValue) return 0;
  // Calculated in 64 bits, so that a maximum below the minimum gives a negative number instead of
  // a huge one. The span is then 1, which also prevents a division by zero if both are equal.
  const auto span = static_cast<float>(std::max<int64_t>(int64_t{_maxValue} - _minValue, 1));
  return std::min(static_cast<float>(points - _minValue) / span, 1.0F);
}

void BattleEventProgressBarBehaviour::UpdateProgress(uint64_t score, bool animate) const {
  _progressBar->SetupValue(RatioOf(score), {.IsAnimated = animate, .Duration = kFillSeconds});
}

void BattleEventProgressBarBehaviour::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.SameObject(FIELDS(_progressBar));
}

void BattleEventMilestones::CustomAwake() {
  SceneObject::CustomAwake();
  // This item is only the template that ItemAt copies, so it is never shown itself.
  _milestone->Object().SetActive(false);
}

void BattleEventMilestones::Setup(std::shared_ptr<Model::FightEventData> eventData) {
  _eventData = std::move(eventData);
  const auto progress = _eventData ? _eventData->Progress() : nullptr;
  // Starts from the previous score, so that a later count begins where the track stands. Null data
  // leads to an empty list, which hides the track.
  SetupMilestones(progress ? progress->PreviousScore() : 0, false);
}

void BattleEventMilestones::SetupMilestones(uint64_t score, bool animate) {
  const Milestones all = _eventData ? _eventData->MilestonesData->Milestones() : Milestones();
  Object().SetActive(!all.empty());
  // Everything below relies on there being a last milestone.
  if (all.empty()) return;
  const bool isLocked = !_eventData->RankingData->IsRankingUnlocked(score);
  const Milestones ahead = isLocked ? _eventData->MilestonesData->GetMilestonesBeforeLock(1)
                                    : _eventData->MilestonesData->GetClosestMilestones(score, 1);
  const auto& last = all.back();
  // Must come before any item or lock is placed. With nothing ahead the maximum is 0, so any score
  // above the minimum fills the bar.
  _progressBar->Setup(animate ? _progressBar->MinValue()
                              : EventProgressBarUtils::LastMilestoneCollectedPoints(score, all),
                      ahead.empty() ? 0 : ahead.back()->Data().RequiredPoints());
  const bool isLastVisible = !ahead.empty() && ahead.back() == last;
  const bool isDone = score >= last->Data().RequiredPoints();
  // 0 if the last milestone isn't on this stretch, 1 if it is still to be reached, 2 if the score
  // has reached it.
  _lastMilestoneVisible->SetState(isLastVisible ? 1 + isDone : 0);
  // Setup would stop an opening animation and reset the scale, so it only runs for a different
  // milestone.
  if (_mainPrize->Milestone() != last) _mainPrize->Setup(last);
  _mainPrize->SetLocked(isLocked);

  // Reuses visible items first, so that they slide on from where they are.
  std::ranges::stable_partition(_spawned,
                                [](const auto& item) { return item->Object().IsActive(); });
  size_t count = 0;
  for (const auto& milestone : ahead) {
    const uint32_t points = milestone->Data().RequiredPoints();
    // The last milestone is drawn by `_mainPrize` and must not appear twice.
    if (points <= score || milestone == last) continue;
    EventMilestoneGridItem& item = ItemAt(count++);
    const bool isNew = item.Milestone() != milestone;
    if (isNew) item.Setup(milestone);
    // Must run before SetActive, because SetupPosition uses the active state to tell a new item
    // from one that slides on.
    item.SetupPosition(GetPositionOnProgressBar(points), animate, kNewMilestoneOffset);
    item.Object().SetActive(true);
    // A chest exactly at the threshold can be reached without the ranking. With a threshold of
    // 100, the chest at 100 stays free and the one at 150 is locked.
    item.SetLocked(isLocked && points > _eventData->RankingData->RankingThreshold());
  }
  // Spare items are hidden and kept for later stretches.
  for (size_t i = count; i < _spawned.size(); ++i)
    _spawned[i]->Object().SetActive(false);
  // If `animate` is true, an opened lock isn't hidden here, because its animation may still be
  // playing.
  if (isLocked || !animate) SetupLock(isLocked);
  _progressBar->UpdateProgress(score, animate);
}

// If the score is exactly that of the chest, the bar begins one point earlier, so that it isn't
// empty.
void BattleEventMilestones::Pass(const Model::QuestMilestone& milestone, uint64_t score) const {
  EventMilestoneGridItem* const item = Find(milestone);
  // The main prize stays visible and the bar keeps its start, since a bar that began at the last
  // milestone would have no length left.
  if (item == _mainPrize.Get()) return;
  if (item) item->Object().SetActive(false);
  const uint32_t points = milestone.Data().RequiredPoints();
  // With a chest at 100 and a bar up to 150, a score of 100 makes the bar begin at 99 and fill
  // 1/51 of it, while a score of 130 makes it begin at 100. CountUp only passes milestones above
  // the shown score, so the points are at least 1 and the subtraction can't wrap.
  _progressBar->Setup(points == score ? points - 1 : points, _progressBar->MaxValue());
}

float BattleEventMilestones::Width() const {
  return _progressBar->Transform().AsRectangle()->Width();
}

float BattleEventMilestones::GetPositionOnProgressBar(uint64_t points) const {
  // RatioOf is clamped, so points outside the range land on one of the bar's ends.
  return Width() * _progressBar->RatioOf(points);
}

// Puts the lock where the ranking is unlocked, and covers everything after it.
void BattleEventMilestones::SetupLock(bool isLocked) const {
  _lock->Object().SetActive(isLocked);
  _cover->Object().SetActive(isLocked);
  if (!isLocked) return;
  // An earlier unlocking may have left the lock in its opened pose.
  _lockAnimator->Rebind();
  const float position = GetPositionOnProgressBar(_eventData->RankingData->RankingThreshold());
  _lock->SetAnchoredPosition({position, _lock->AnchoredPosition().Y});
  // On a bar from 50 to 150 that is 400 units wide, a threshold of 100 puts the lock at 200 and
  // makes the cover 200 wide.
  _cover->SetSizeOn(Platform::Axis::Horizontal, std::max(Width() - position, 0.0F));
}

// Adds copies until the index exists. The result refers to the item, not to the vector's element,
// so it stays valid when the vector grows.
EventMilestoneGridItem& BattleEventMilestones::ItemAt(size_t index) {
  while (_spawned.size() <= index)
    _spawned.push_back(&Platform::Copy(*_milestone, &_progressBar->Object()));
  return *_spawned[index];
}

// Compares addresses, so the caller must pass the same milestone object that the track was set up
// with, not an equal copy. Inactive spawned items are ignored because they keep their old
// milestone.
EventMilestoneGridItem* BattleEventMilestones::Find(const Model::QuestMilestone& milestone) const {
  if (_mainPrize->Milestone().get() == &milestone) return _mainPrize.Get();
  for (const auto& item : _spawned) {
    if (item->Object().IsActive() && item->Milestone().get() == &milestone) return item.Get();
  }
  return nullptr;
}

void BattleEventMilestones::UnlockRanking() {
  _mainPrize->SetLocked(false);
  for (const auto& item : _spawned)
    item->SetLocked(false);
  // The locked marks go at once, but the lock and its cover stay until the animation calls back.
  _lockAnimator->SetTrigger("Unlock", {this, [this] { SetupLock(false); }});
}

bool BattleEventMilestones::IsAnimating() const {
  // Covers only the slides of the spawned items, not opening chests, the lock or the filling bar.
  return std::ranges::any_of(_spawned, [](const auto& item) { return item->IsAnimating(); });
}

void BattleEventMilestones::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_progressBar, _mainPrize, _lock, _cover, _lastMilestoneVisible));
  fields.Template(FIELDS(_milestone));
  fields.SameObject(FIELDS(_lockAnimator));
}

}  // namespace Brannick::Ui
