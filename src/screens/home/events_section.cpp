#include <algorithm>
#include <memory>
#include <vector>

#include "app/contract/scene_object.h"
#include "app/contract/service_locator.h"
#include "base/format.h"
#include "data/root/data_root.h"
#include "data/root/projected_server_time.h"
#include "framework/core/engine/ostrel_image.h"
#include "framework/core/events/weak_event.h"
#include "framework/core/threading/coroutine_runner.h"
#include "model/events/event_data.h"
#include "model/events/event_milestones.h"
#include "model/events/events.h"
#include "model/events/events_progress.h"
#include "model/events/fight_events.h"
#include "model/player/current_player.h"
#include "model/player/current_player_services.h"
#include "model/texts/language_manager.h"
#include "model/texts/localization.h"
#include "net/requests/event_requests.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/frame/routine.h"
#include "platform/scene/game_object.h"
#include "platform/scene/handle.h"
#include "platform/ui/label.h"
#include "ui/cards/events/event_images.h"
#include "ui/cards/screens.h"
#include "ui/toolkit/assets/show_file.h"
#include "ui/toolkit/badges/collect_badge.h"
#include "ui/toolkit/bars/progress_bar.h"
#include "ui/toolkit/labels/generic_timer_behaviour.h"
#include "ui/toolkit/lists/grid_collection.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

// The card of an event on the home tab. It opens the event's screen, or its welcome popup if the
// player doesn't take part yet.
class EventHomeCardBehaviour : public SceneObject {
 public:
  void Setup(const std::shared_ptr<Model::PlayerEvent>& event);
  void OnClick();

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  void Refresh() const;
  void OpenEventPanel() const;

  Platform::Handle<MultiSwitch> _switch;  // on while the event is running
  Platform::Handle<GenericTimerBehaviour> _timer;
  Platform::Handle<Ostrel::Vantic::OstrelImage> _banner;
  Platform::Handle<Platform::Label> _name;
  Platform::Handle<MultiSwitch> _progressSwitch;  // on if the event has milestones
  Platform::Handle<ProgressBar> _progressBar;
  Platform::Handle<Platform::Graphic> _progressBarColor;
  Platform::Handle<Platform::Label> _label;
  Platform::Handle<EventScoreImageGetter> _score;
  Platform::Handle<MultiSwitch> _allMilestoneCollected;
  Platform::Handle<CollectBadge> _badge;

  // Set at run time, not by layouts.
  std::shared_ptr<Model::PlayerEvent> _playerEvent;
  std::shared_ptr<Model::EventMilestonesData> _milestonesData;
};

class EventGridCollectionSlot : public BasicGridCollectionSlot<Model::PlayerEvent> {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void SetupItem(const ConfigPointer& config, const ItemPointer& event) override;

 private:
  Platform::Handle<EventHomeCardBehaviour> _slot;
};
using EventGridCollection = ShortCollectionOf<EventGridCollectionSlot>;

// Lists the running events. If the server hasn't sent the player's data for an event yet, this
// class asks for it once.
class EventsSectionBehaviour : public SceneObject {
 public:
  struct EventsSectionUpdatedEventArgs : Ostrel::Core::EventArgs {
    explicit EventsSectionUpdatedEventArgs(int32_t eventsCount) : EventsCount(eventsCount) {}
    int32_t EventsCount;
  };

  int32_t EventsCount() const { return _eventsCount; }
  void Describe(Platform::Fields& fields) override;

  Ostrel::Core::BevitorWeakEvent<EventsSectionUpdatedEventArgs> EventsSectionUpdatedEvent;

 protected:
  void CustomAwake() override;
  void CustomOnEnable() override;

 private:
  void Setup();
  void UpdateEvents();
  void UpdateAt(Platform::RoutineHandle& scheduled, int64_t timestamp);

  Platform::Handle<EventGridCollection> _grid;

  // Set at run time, not by layouts.
  Platform::RoutineHandle _nextCheck;
  Platform::RoutineHandle _firstEnd;
  int32_t _eventsCount = 0;
  bool _waitingForResponse = false;
  std::vector<uint64_t> _askedFor;
};

// Arranges the events in two columns. The second one begins with the third event.
class EventsColumns : public SceneObject {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomOnEnable() override;

 private:
  void Show(int32_t eventsCount) const;

  Platform::Handle<EventsSectionBehaviour> _events;
  Platform::Handle<TemplateSpawnerHelper> _spawner;
  Platform::Handle<MultiSwitch> _leftColumn;
  Platform::Handle<MultiSwitch> _rightColumn;
};

const Platform::Registered<EventHomeCardBehaviour, EventGridCollectionSlot, EventsSectionBehaviour,
                           EventsColumns>
    registered;
const Platform::Registered<EventGridCollection> registeredGrid("EventGridCollection");

constexpr int32_t kEventsInFirstColumn = 2;

}  // namespace

void EventHomeCardBehaviour::CustomAwake() {
  SceneObject::CustomAwake();
  const auto& services = Services();
  const auto refresh = [this](const auto&) { Refresh(); };
  services.DataRoot()->EventsProgressCache().DataUpdatedEvent.SubscribeOnceAsWeak({this, refresh});
  services.LanguageManager()->LanguageChangedEvent.SubscribeOnceAsWeak({this, refresh});
}

void EventHomeCardBehaviour::Setup(const std::shared_ptr<Model::PlayerEvent>& event) {
  _playerEvent = event;
  _milestonesData = event->GetComponent<Model::EventMilestonesData>();
  const bool hasMilestones = _milestonesData != nullptr;
  _switch->SetState(true);
  _timer->SetTimer(static_cast<double>(event->EndTs()),
                   {this, [this] { _switch->SetState(false); }});
  ShowFile(*_banner, event->BannerId());
  _progressSwitch->SetState(hasMilestones);
  if (hasMilestones) {
    _score->Setup(event->Id());
    _progressBarColor->SetColor(event->Data()->HomeBannerProgressColor());
  }
  const auto badge = event->GetComponent<Model::EventHomeBadgeData>();
  _badge->Object().SetActive(badge != nullptr);
  if (badge) _badge->Setup(badge->Config());
  Refresh();
}

void EventHomeCardBehaviour::Refresh() const {
  if (!_playerEvent || !_playerEvent->Data()) return;
  _name->SetText(EventName(*_playerEvent->Data()));
  if (!_milestonesData) return;
  const auto progress = _playerEvent->Data()->Progress();
  const uint64_t score = progress ? progress->CurrentScore() : 0;
  const uint32_t target = _milestonesData->NextGoal(score);
  _progressBar->SetValue(ProgressFraction(score, target));
  const bool isDone = _milestonesData->AllMilestonesCollected();
  _allMilestoneCollected->SetState(isDone);
  _label->SetText(isDone ? Services().Localization()->Translate("T_SUMMON_EVENT_INFO_COMPLETE")
                         : Base::Format("{0}/{1}", score, target));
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
  // If the event has battles, the next battle belongs to it.
  if (dynamic_cast<const Model::FightEventDataBase*>(&event)) {
    Services().CurrentPlayer()->SetCurrentBattleEventId(_playerEvent->Id());
  }
  Open({event.PanelType(), EventConfig{_playerEvent}});
}

void EventHomeCardBehaviour::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_switch, _timer, _banner, _name, _progressSwitch, _progressBar, _progressBarColor,
                _label, _score, _allMilestoneCollected, _badge));
  fields.Press("OnClick", &EventHomeCardBehaviour::OnClick);
}

void EventGridCollectionSlot::SetupItem(const ConfigPointer&, const ItemPointer& event) {
  _slot->Setup(event);
}

void EventGridCollectionSlot::Describe(Platform::Fields& fields) {
  BasicGridCollectionSlot::Describe(fields);
  fields(FIELDS(_slot));
}

void EventsSectionBehaviour::CustomAwake() {
  SceneObject::CustomAwake();
  Data::DataRoot& data = *Services().DataRoot();
  const auto setup = [this](const auto&) { Setup(); };
  data.EventsCache().DataUpdatedEvent.SubscribeOnceAsWeak({this, setup}, true);
  data.EventsProgressCache().DataUpdatedEvent.SubscribeOnceAsWeak({this, setup}, true);
  data.CurrentPlayer().CurrentPlayerStateChangedEvent.SubscribeOnceAsWeak({this, setup}, true);
}

void EventsSectionBehaviour::CustomOnEnable() {
  SceneObject::CustomOnEnable();
  Setup();
}

void EventsSectionBehaviour::Setup() {
  const auto& services = Services();
  Model::EventsCache& cache = services.DataRoot()->EventsCache();
  auto* const clock = services.ProjectedServerTime();
  Model::EventsCache::List events = cache.GetAllEventsToShow(clock);
  std::erase_if(events, [](const auto& event) { return !event || !event->Data(); });
  _eventsCount = static_cast<int32_t>(events.size());
  _grid->Setup(std::move(events));
  EventsSectionUpdatedEvent.Invoke(EventsSectionUpdatedEventArgs(_eventsCount));
  UpdateAt(_nextCheck, services.DataRoot()->CurrentPlayer().Get().NextEventCheckTs());
  const auto ending = cache.GetEventThatWillBeOverSoon(clock);
  UpdateAt(_firstEnd, ending ? ending->EndTs() : 0);
  bool isUnknown = false;
  for (const auto& event : cache.GetAllActiveWithoutReference(clock, false)) {
    if (std::ranges::count(_askedFor, event->Id()) != 0) continue;
    _askedFor.push_back(event->Id());
    isUnknown = true;
  }
  if (isUnknown) UpdateEvents();
}

void EventsSectionBehaviour::UpdateEvents() {
  if (!std::exchange(_waitingForResponse, true)) {
    Send<Net::GetEventsRequest>().Finally([this] { _waitingForResponse = false; });
  }
  Setup();
}

// Replaces the scheduled update of the events. If the timestamp is in the past, none is scheduled.
void EventsSectionBehaviour::UpdateAt(Platform::RoutineHandle& scheduled, int64_t timestamp) {
  std::exchange(scheduled, {}).Stop();
  auto* const clock = Services().ProjectedServerTime();
  if (clock->GetTimeSeconds() >= timestamp) return;
  scheduled = Services().CoroutineRunner()->ScheduleWithTimestamp([this] { UpdateEvents(); },
                                                                  timestamp, clock, this);
}

void EventsSectionBehaviour::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_grid));
}

void EventsColumns::CustomAwake() {
  SceneObject::CustomAwake();
  _spawner->Config().GetElementsPerRowAction = [events = _events](int column) {
    const int32_t count = events ? events->EventsCount() : 0;
    const int32_t inFirst = std::min(count, kEventsInFirstColumn);
    return column == 0 ? inFirst : count - inFirst;
  };
  _events->EventsSectionUpdatedEvent.SubscribeOnceAsWeak(
      {this, [this](const auto& args) { Show(args.EventsCount); }});
}

void EventsColumns::CustomOnEnable() {
  SceneObject::CustomOnEnable();
  Show(_events->EventsCount());
}

void EventsColumns::Show(int32_t eventsCount) const {
  _leftColumn->SetState(eventsCount > 0);
  _rightColumn->SetState(eventsCount > kEventsInFirstColumn);
}

void EventsColumns::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.SameObject(FIELDS(_events, _spawner));
  fields(FIELDS(_leftColumn, _rightColumn));
}

}  // namespace Brannick::Ui
