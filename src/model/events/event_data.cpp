/*
 * Turns an event's row into the object for its type, and tells when the event runs and whether the
 * player's campaign level fits. Times come from the row, except for newbie events with progress,
 * which count from the player's own start. Progress and level are looked up on each call, so the
 * answers can change while the row stays the same.
 */
#include "model/events/event_data.h"

#include "app/contract/panel_type.h"
#include "model/events/collect_heroes_event.h"
#include "model/events/events_progress.h"
#include "model/events/fight_events.h"
#include "model/events/spins.h"
#include "model/events/summon_event.h"
#include "model/player/current_player.h"

namespace Brannick::Model {

std::shared_ptr<PlayerEventProgress> EventSource::Progress() const {
  return DataRoot->EventsProgressCache().GetEventProgress(Row.Id());
}

std::shared_ptr<EventData> EventData::Create(const EventSource& event) {
  switch (event.Row.Type()) {
    case Tables::EventType::Fight:
      return std::make_shared<FightEventData>(event);
    case Tables::EventType::Spin:
      return std::make_shared<SpinEventData>(event);
    case Tables::EventType::Summon:
      return std::make_shared<SummonEventData>(event);
    case Tables::EventType::BestScore:
      return std::make_shared<BestScoreEventData>(event);
    case Tables::EventType::CollectHero:
      return std::make_shared<CollectHeroesEventData>(event);
    default:
      return std::make_shared<DefaultEventData>(event);
  }
}

int64_t EventData::StartTs() const {
  // Until a newbie event has progress, its start and end both fall back to the row's timestamps.
  const auto progress = IsNewbie() ? Progress() : nullptr;
  return progress ? progress->Data().StartedTs() : Row().StartTs();
}

int64_t EventData::EndTs() const {
  static constexpr int64_t secondsOfHour = 3600;
  const auto progress = IsNewbie() ? Progress() : nullptr;
  // The row's duration is in hours: a start at 1000 and a duration of 2 give 1000 + 2 * 3600 =
  // 8200.
  return progress ? progress->Data().StartedTs() + Row().Duration() * secondsOfHour : Row().EndTs();
}

bool EventData::IsActive(ITimestampProvider* clock) const {
  if (!clock) return true;
  const int64_t now = clock->GetTimeSeconds();
  return StartTs() <= now && now < EndTs();
}

uint16_t EventData::CampaignLevel() const {
  return Root().CurrentPlayer().GetLevelNo(Tables::LevelType::Campaign);
}

bool EventData::IsMeetMinRequirements() const {
  return Row().ReqMinCampaignLevel() == 0 || CampaignLevel() >= Row().ReqMinCampaignLevel();
}

bool EventData::IsMeetMaxRequirements() const {
  // A maximum of 0 means no limit and needs its own test, or only level 0 would pass. With a
  // maximum of 10, level 10 passes and level 11 doesn't.
  return Row().ReqMaxCampaignLevel() == 0 || CampaignLevel() <= Row().ReqMaxCampaignLevel();
}

Brannick::PanelType DefaultEventData::PanelType() const {
  return Brannick::PanelType::Unknown;
}

}  // namespace Brannick::Model
