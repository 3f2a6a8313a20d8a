#include "screens/home/events_section.h"

#include <algorithm>

#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/root/projected_server_time.h"
#include "model/events/event_data.h"
#include "model/events/event_milestones.h"
#include "model/events/events.h"
#include "model/events/events_progress.h"
#include "model/events/fight_events.h"
#include "model/player/current_player.h"
#include "model/player/current_player_services.h"
#include "net/requests/event_requests.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/label.h"
#include "ui/cards/events/event_images.h"
#include "ui/cards/screens.h"
#include "ui/toolkit/badges/collect_badge.h"
#include "ui/toolkit/bars/progress_bar.h"
#include "ui/toolkit/labels/generic_timer_behaviour.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<EventHomeCardBehaviour, EventsSectionBehaviour> registered;

constexpr double kSecondsBetweenLooks = 10;

}  // namespace

void EventHomeCardBehaviour::CustomAwake() {
  SceneObject::CustomAwake();
  const auto* const services = ServiceLocator();
  if (!services) return;
  services->DataRoot()->EventsProgressCache().DataUpdatedEvent.SubscribeOnceAsWeak(
      {this, [this](const auto&) { Refresh(); }});
}

void EventHomeCardBehaviour::Setup(const std::shared_ptr<Model::PlayerEvent>& event) {
  _playerEvent = event;
  _switch->SetState(true);
  _timer->SetTimer(static_cast<double>(event->EndTs()),
                   {this, [this] { _switch->SetState(false); }});
  _name->SetText(event->Data()->Name());
  _score->Setup(event->Id());
  const auto badge = event->GetComponent<Model::EventHomeBadgeData>();
  _badge->Object().SetActive(badge != nullptr);
  if (badge) _badge->Setup(badge->Config());
  Refresh();
}

void EventHomeCardBehaviour::Refresh() const {
  if (!_playerEvent || !_playerEvent->Data()) return;
  const auto milestones = _playerEvent->GetComponent<Model::EventMilestonesData>();
  _progressSwitch->SetState(milestones != nullptr);
  if (!milestones) return;
  const auto progress = _playerEvent->Data()->Progress();
  const uint64_t score = progress ? progress->CurrentScore() : 0;
  const auto closest = milestones->GetClosestMilestones(score, 0);
  const auto target =
      closest.empty() ? 1.0F : static_cast<float>(closest.front()->Data().RequiredPoints());
  _progressBar->SetValue(std::min(static_cast<float>(score) / std::max(target, 1.0F), 1.0F));
}

void EventHomeCardBehaviour::OnClick() {
  if (!_playerEvent || !_playerEvent->Data()) return;
  if (_playerEvent->HaveReference()) return OpenEventPanel();
  if (!_playerEvent->Data()->HasWelcomePopup()) return;
  Open(EventWelcomePopupConfig{.Event = _playerEvent});
}

void EventHomeCardBehaviour::OpenEventPanel() const {
  const Model::EventData& event = *_playerEvent->Data();
  if (event.PanelType() == PanelType::Unknown) return;
  // The next battle belongs to it.
  if (dynamic_cast<const Model::FightEventDataBase*>(&event)) {
    Services().CurrentPlayer()->SetCurrentBattleEventId(_playerEvent->Id());
  }
  Open({event.PanelType(), EventConfig{_playerEvent}});
}

void EventHomeCardBehaviour::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_switch, _timer, _name, _score, _progressSwitch, _progressBar, _badge));
  fields.Press("OnClick", &EventHomeCardBehaviour::OnClick);
}

void EventsSectionBehaviour::CustomAwake() {
  SceneObject::CustomAwake();
  const auto* const services = ServiceLocator();
  if (!services) return;
  Data::DataRoot& data = *services->DataRoot();
  const auto setup = [this](const auto&) { Setup(); };
  data.EventsCache().DataUpdatedEvent.SubscribeOnceAsWeak({this, setup}, true);
  data.EventsProgressCache().DataUpdatedEvent.SubscribeOnceAsWeak({this, setup}, true);
  data.CurrentPlayer().CurrentPlayerStateChangedEvent.SubscribeOnceAsWeak({this, setup}, true);
}

void EventsSectionBehaviour::CustomOnEnable() {
  SceneObject::CustomOnEnable();
  if (!ServiceLocator()) return;
  Setup();
  StartRoutine(WatchClock());
}

void EventsSectionBehaviour::Setup() {
  const auto& services = Services();
  Model::EventsCache& cache = services.DataRoot()->EventsCache();
  auto* const clock = services.ProjectedServerTime();
  Model::EventsCache::List events = cache.GetAllEventsToShow(clock);
  std::erase_if(events, [](const auto& event) { return !event || !event->Data(); });
  for (size_t i = 0; i < _grid.size(); ++i) {
    _grid[i]->Object().SetActive(i < events.size());
    if (i < events.size()) _grid[i]->Setup(events[i]);
  }
  bool isUnknown = false;
  for (const auto& event : cache.GetAllActiveWithoutReference(clock, false)) {
    if (std::ranges::count(_askedFor, event->Id()) != 0) continue;
    _askedFor.push_back(event->Id());
    isUnknown = true;
  }
  if (isUnknown) UpdateEvents();
}

void EventsSectionBehaviour::UpdateEvents() {
  if (std::exchange(_waitingForResponse, true)) return;
  Send<Net::GetEventsRequest>().Finally([this] { _waitingForResponse = false; });
}

// When an event begins or ends, the server tells what has changed.
Platform::Routine EventsSectionBehaviour::WatchClock() {
  auto* const clock = Services().ProjectedServerTime();
  const auto nextChange = [clock] {
    Data::DataRoot& data = *Services().DataRoot();
    const auto now = clock->GetTimeSeconds();
    int64_t next = data.CurrentPlayer().Get().NextEventCheckTs();
    if (next <= now) next = 0;
    const auto ending = data.EventsCache().GetEventThatWillBeOverSoon(clock);
    if (ending && (next == 0 || ending->EndTs() < next)) next = ending->EndTs();
    return next;
  };
  int64_t next = nextChange();
  while (true) {
    co_await Platform::WaitRealSeconds(kSecondsBetweenLooks);
    if (next != 0 && clock->GetTimeSeconds() >= next) {
      UpdateEvents();
      Setup();
    }
    next = nextChange();
  }
}

void EventsSectionBehaviour::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_grid));
}

}  // namespace Brannick::Ui
