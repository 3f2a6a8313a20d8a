/*
 * Narrows the shared milestones to those named in an event's row and tells which are reached, next
 * or ready to claim. The base class caches the filtered list and does the scanning and sending,
 * while the derived classes supply the test for a reached milestone. The score functions rely on
 * the ascending order of required points, which QuestMilestones sets up and the filter preserves.
 */
#include "model/events/event_milestones.h"

#include <algorithm>

#include "app/contract/service_locator.h"
#include "model/events/events_progress.h"
#include "net/requests/progress_requests.h"

namespace Brannick::Model {

// The list is rebuilt only if QuestMilestones has refreshed since the last build. A rebuild
// replaces the contents behind references returned earlier.
const EventMilestonesBase::List& EventMilestonesBase::Milestones() const {
  QuestMilestones& all = _event.DataRoot->QuestMilestones();
  if (_version == all.Version()) return _milestones;
  _version = all.Version();
  // GetMilestones returns a copy, so the erasing below leaves the shared track intact.
  _milestones = all.GetMilestones(Tables::MilestoneType::Event);
  const auto ids = _event.Row.Milestones();
  std::erase_if(_milestones, [&](const auto& milestone) {
    return std::ranges::find(ids, milestone->Data().Id()) == ids.end();
  });
  return _milestones;
}

// Also true for an event without milestones.
bool EventMilestonesBase::AllMilestonesCollected() const {
  return std::ranges::all_of(Milestones(),
                             [](const auto& milestone) { return milestone->IsCollected(); });
}

bool EventMilestonesBase::IsAnyReadyToClaim(const Test& isReached) const {
  return std::ranges::any_of(Milestones(), [&](const auto& milestone) {
    return isReached(milestone->Data()) && !milestone->IsCollected();
  });
}

void EventMilestonesBase::Claim(ServiceLocator& services, const Test& isReached,
                                AnswerHandler onFinish) const {
  // The same index in both lists describes one milestone.
  Net::CollectMilestonesRequest::Types types;
  Net::CollectMilestonesRequest::Numbers numbers;
  for (const auto& milestone : Milestones()) {
    const Tables::StaticMilestoneEntity& row = milestone->Data();
    if (!isReached(row) || milestone->IsCollected()) continue;
    types.push_back(row.Type());
    numbers.push_back(row.No());
  }
  if (types.empty()) return;
  // The request belongs to `services`, since this object may be replaced before the answer comes.
  Send<Net::CollectMilestonesRequest>(services, &services, types, numbers, _event.Row.Id())
      .Finally(std::move(onFinish));
}

// A score equal to the requirement counts as reached. With milestones at 10, 20 and 30 points, a
// score of 10 and an offset of 1 give 20 and 30.
EventMilestonesData::List EventMilestonesData::GetClosestMilestones(uint64_t score,
                                                                    int32_t offset) const {
  const List& all = Milestones();
  if (all.empty()) return {};
  const auto next = std::ranges::find_if(
      all, [&](const auto& milestone) { return milestone->Data().RequiredPoints() > score; });
  if (next == all.end()) return {all.back()};
  // A negative offset counts as 0, and the end of the list limits a large one.
  const ptrdiff_t count = std::min<ptrdiff_t>(std::max(offset, 0) + ptrdiff_t{1}, all.end() - next);
  return {next, next + count};
}

uint32_t EventMilestonesData::NextGoal(uint64_t score) const {
  const List next = GetClosestMilestones(score, 0);
  return next.empty() ? 1 : next.front()->Data().RequiredPoints();
}

EventMilestonesData::List EventMilestonesData::GetMilestonesBeforeLock(int32_t offset) const {
  List taken;
  for (const auto& milestone : Milestones()) {
    // Only milestones beyond the threshold use up the offset, because && skips the decrement for
    // the others. With a threshold of 20 and an offset of 1, milestones at 10, 20, 30 and 40 give
    // the first three.
    if (milestone->Data().RequiredPoints() > _event.Row.RankingThreshold() && offset-- < 1) break;
    taken.push_back(milestone);
  }
  return taken;
}

uint32_t EventMilestonesData::LastMilestoneCollectedPoints() const {
  uint32_t points = 0;
  for (const auto& milestone : Milestones()) {
    // In ascending order, the last collected milestone has the highest requirement, even if
    // earlier ones are unclaimed.
    if (milestone->IsCollected()) points = milestone->Data().RequiredPoints();
  }
  return points;
}

bool EventMilestonesData::IsAnyMilestoneReadyToClaim(uint64_t score) const {
  return IsAnyReadyToClaim([&](const auto& row) { return row.RequiredPoints() <= score; });
}

void EventMilestonesData::ClaimAll(ServiceLocator& services, uint64_t score,
                                   AnswerHandler onFinish) const {
  Claim(
      services, [&](const auto& row) { return row.RequiredPoints() <= score; },
      std::move(onFinish));
}

uint8_t CollectHeroesEventMilestonesData::GetRequiredAmountForMilestone(uint8_t milestoneNo) const {
  // Milestone 1 reads element 0, and number 0 must not become index -1.
  return milestoneNo == 0 ? 0 : RequiredAmount()[milestoneNo - 1];
}

uint8_t CollectHeroesEventMilestonesData::GetRequiredStarsForMilestone(uint8_t milestoneNo) const {
  return milestoneNo == 0 ? 0 : RequiredStars()[milestoneNo - 1];
}

Tables::HeroColor CollectHeroesEventMilestonesData::GetRequiredColorForMilestone(
    uint8_t milestoneNo) const {
  return milestoneNo == 0 ? Tables::HeroColor::Red : RequiredColors()[milestoneNo - 1];
}

EventMilestonesBase::Test CollectHeroesEventMilestonesData::IsReached() const {
  // The test captures `this`, so it must not outlive this object. Without progress, no milestone
  // is reached.
  return [this, progress = _event.Progress()](const Tables::StaticMilestoneEntity& row) {
    return progress &&
           progress->GetCollectHeroesScore(row.No()) >= GetRequiredAmountForMilestone(row.No());
  };
}

bool CollectHeroesEventMilestonesData::IsAnyMilestoneReadyToClaim() const {
  return IsAnyReadyToClaim(IsReached());
}

void CollectHeroesEventMilestonesData::ClaimAll(ServiceLocator& services,
                                                AnswerHandler onFinish) const {
  Claim(services, IsReached(), std::move(onFinish));
}

}  // namespace Brannick::Model
