/*
 * Connects a summon event with its milestones, its badge on the home screen and the player's
 * progress. The score and the number of resets come from Progress(), which may be null; they then
 * count as 0, and nothing is ready to claim. A reset is only requested from the server here, and
 * no local state changes.
 */
#include "model/events/summon_event.h"

#include <algorithm>

#include "app/contract/service_locator.h"
#include "model/events/events_progress.h"
#include "model/player/current_player_services.h"
#include "model/summons/summons.h"
#include "net/requests/progress_requests.h"

namespace Brannick::Model {

SummonEventData::SummonEventData(const EventSource& event)
    : EventData(event),
      MilestonesData(std::make_shared<EventMilestonesData>(event)),
      HomeBadgeData(std::make_shared<EventHomeBadgeData>(
          event, EventHomeBadgeData::MakeConfig(this, &SummonEventData::Badge))) {
  if (const auto progress = Progress()) SavedProgress = progress->CurrentScore();
}

CollectBadgeConfig SummonEventData::Badge() const {
  Ostrel::Core::EventsContainer events;
  // The badge has to follow claims as well as new scores and resets, since its delegates depend on
  // them.
  events.Subscribe(Root().PlayerMilestones().DataUpdatedEvent, true);
  events.Subscribe(Root().EventsProgressCache().DataUpdatedEvent, true);
  return {.Events = std::move(events),
          .DoneDelegate = {this, &SummonEventData::IsAnyMilestoneReadyToClaim},
          .ExclamationDelegate = {this, &SummonEventData::CanBeReset}};
}

std::shared_ptr<SummonSlotData> SummonEventData::GetSummon(ServiceLocator& services) const {
  const auto& summons = services.CurrentPlayer()->SummonsCollection().AllSummons();
  const auto found = std::ranges::find(summons, SummonId(), &SummonSlotData::Id);
  return found == summons.end() ? nullptr : *found;
}

uint8_t SummonEventData::MilestoneResetCount() const {
  const auto progress = Progress();
  return progress ? progress->Data().MilestonesResetCount() : 0;
}

int32_t SummonEventData::CompletedCount() const {
  // Each reset stands for one finished round, and the current round counts once everything is
  // claimed: 2 resets and all claimed give 3.
  return MilestoneResetCount() + (MilestonesData->AllMilestonesCollected() ? 1 : 0);
}

bool SummonEventData::CanBeReset() const {
  // With 2 allowed resets, the third finished round is the last, since 2 < 2 is false.
  return MilestoneResetCount() < MilestoneResetTimes() && MilestonesData->AllMilestonesCollected();
}

void SummonEventData::ResetMilestones(ServiceLocator& services, AnswerHandler onFinish) const {
  if (!CanBeReset()) return;
  Send<Net::ResetMilestonesRequest>(services, &services, Id()).Finally(std::move(onFinish));
}

bool SummonEventData::IsAnyMilestoneReadyToClaim() const {
  const auto progress = Progress();
  return progress && MilestonesData->IsAnyMilestoneReadyToClaim(progress->CurrentScore());
}

}  // namespace Brannick::Model
