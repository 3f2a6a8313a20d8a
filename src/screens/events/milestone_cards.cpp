#include "screens/events/milestone_cards.h"

#include <algorithm>

#include "app/contract/service_locator.h"
#include "model/events/collect_heroes_event.h"
#include "model/events/event_milestones.h"
#include "model/events/events_progress.h"
#include "model/texts/localization.h"
#include "model/texts/string_formatter.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/transform.h"
#include "platform/ui/label.h"
#include "ui/cards/rewards/reward_entry.h"
#include "ui/toolkit/bars/progress_bar.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<CollectHeroesEventMilestoneCollectionSlot,
                           SummonEventMilestoneCollectionSlot>
    registered;
const Platform::Registered<CollectHeroesMilestonesCollection> heroes(
    "CollectHeroesMilestonesCollection");
const Platform::Registered<SummonMilestonesCollection> summons("SummonMilestonesCollection");

constexpr float kRevealSeconds = 0.35F;

}  // namespace

std::vector<std::shared_ptr<EventMilestoneData>> MilestoneCards(
    const std::shared_ptr<Model::EventData>& event, const Model::EventMilestonesBase& track,
    bool animate) {
  std::vector<std::shared_ptr<EventMilestoneData>> cards;
  for (const auto& milestone : track.Milestones()) {
    cards.push_back(std::make_shared<EventMilestoneData>(
        EventMilestoneData{milestone, event, milestone->IsCollected(), animate}));
  }
  return cards;
}

void EventMilestoneCollectionSlot::SetupItem(const ConfigPointer&, const ItemPointer& item) {
  if (!item || !item->Milestone) return;
  const Goal goal = GoalOf(*item);
  if (_description) _description->SetText(goal.Description);
  _progressLabel->SetText(
      Base::Format("{0} / {1}", std::min<uint64_t>(goal.Reached, goal.Required), goal.Required));
  _progress->SetupValue(
      static_cast<float>(goal.Reached) / static_cast<float>(std::max(goal.Required, 1U)),
      {.IsAnimated = false});
  _claimed->SetState(item->Claimed);
  auto rewards = item->Milestone->Rewards();
  std::ranges::stable_partition(rewards,
                                [](const auto& reward) { return reward.HeroTemplateId != 0; });
  for (size_t i = 0; i < _rewards.size(); ++i) {
    if (!_rewards[i]) continue;
    _rewards[i]->Object().SetActive(i < rewards.size());
    if (i < rewards.size()) _rewards[i]->Setup(rewards[i]);
  }
  _animate = item->Animate;
  _reveal.Kill();
  Transform().SetLocalScale(_animate ? Platform::Vector3{0, 0, 1} : Platform::Vector3{1, 1, 1});
}

void EventMilestoneCollectionSlot::StartAnimation() {
  if (!_animate) return;
  _animate = false;
  _reveal =
      Platform::Tween::Property(Transform(), &Platform::Transform::LocalScale,
                                &Platform::Transform::SetLocalScale, {1, 1, 1}, kRevealSeconds)
          .SetEase(Platform::Ease::OutBack);
}

void EventMilestoneCollectionSlot::Describe(Platform::Fields& fields) {
  BasicGridCollectionSlot::Describe(fields);
  fields(FIELDS(_description, _progressLabel, _progress, _rewards, _claimed));
}

EventMilestoneCollectionSlot::Goal CollectHeroesEventMilestoneCollectionSlot::GoalOf(
    const EventMilestoneData& data) const {
  const auto event = std::dynamic_pointer_cast<Model::CollectHeroesEventData>(data.EventData);
  if (!event) return {};
  const auto& track = *event->MilestonesData;
  const auto no = static_cast<uint8_t>(data.Milestone->Data().No());
  const uint8_t required = track.GetRequiredAmountForMilestone(no);
  const auto progress = event->Progress();
  return {
      Base::Format("Get x{0} {1} {2}* heroes", required,
                   Model::StringFormatter::FormatHeroColor(track.GetRequiredColorForMilestone(no)),
                   track.GetRequiredStarsForMilestone(no)),
      progress ? progress->GetCollectHeroesScore(no) : uint64_t{0}, required};
}

EventMilestoneCollectionSlot::Goal SummonEventMilestoneCollectionSlot::GoalOf(
    const EventMilestoneData& data) const {
  const uint32_t required = data.Milestone->Data().RequiredPoints();
  const auto progress = data.EventData ? data.EventData->Progress() : nullptr;
  return {Services().Localization()->Translate(
              required < 2 ? "T_EVENT_SUMMON_DESC_SINGLE" : "T_EVENT_SUMMON_DESC_MULTI",
              {Model::StringFormatter::FormatLongNumber(required)}),
          progress ? progress->CurrentScore() : 0, required};
}

}  // namespace Brannick::Ui
