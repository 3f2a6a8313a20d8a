#include "screens/events/event_layouts.h"

#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/root/projected_server_time.h"
#include "model/events/events.h"
#include "model/events/events_progress.h"
#include "model/events/rankings.h"
#include "model/heroes/hero_template.h"
#include "model/items/item_template.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/label.h"
#include "platform/ui/rect_transform.h"
#include "services/log/glog.h"
#include "ui/cards/rewards/reward_entry.h"
#include "ui/toolkit/labels/generic_timer_behaviour.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<EventHeader, EventBackground, EventHeaderBundleLoader,
                           EventBackgroundBundleLoader, RewardGetter>
    registered;

}  // namespace

void EventHeader::Setup(const EventPointer& event) const {
  const int64_t end = event ? event->EndTs() : 0;
  _timer->SetTimer(static_cast<double>(end));
  _endSwitch->SetState(end <= Services().ProjectedServerTime()->GetTimeSeconds());
}

void EventHeader::MoveToMiddle() const {
  if (_title) _title->SetAlignment(Platform::Alignment::MiddleCenter);
  Platform::RectTransform& time = *_endSwitch->Transform().AsRectangle();
  time.SetAnchors({0.5F, 1}, {0.5F, 1});
  time.SetPivot({0.5F, 1});
}

Platform::Label* EventHeader::Description() const {
  return _description.Get();
}

MultiSwitch* EventHeader::DescriptionSwitch() const {
  return _descriptionSwitch.Get();
}

void EventHeader::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_timer, _endSwitch));
  fields.Optional(FIELDS(_title, _description, _descriptionSwitch));
}

void EventBackground::Setup(const EventPointer& event) const {
  if (!_rankingLocked) return;
  const auto ranking = event ? event->GetComponent<Model::EventRankingData>() : nullptr;
  const auto progress = event && event->Data() ? event->Data()->Progress() : nullptr;
  _rankingLocked->SetState(ranking &&
                           ranking->IsRankingUnlocked(progress ? progress->PreviousScore() : 0));
}

void EventBackground::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.Optional(FIELDS(_rankingLocked));
}

uint64_t EventHeaderBundleLoader::GetFileId(const EventPointer& event) {
  return event ? event->HeaderId : 0;
}

uint64_t EventBackgroundBundleLoader::GetFileId(const EventPointer& event) {
  return event ? event->BackgroundId() : 0;
}

void RewardGetter::CustomOnEnable() {
  SceneObject::CustomOnEnable();
  Data::DataRoot& data = *Services().DataRoot();
  if (data.ItemsTemplates().Find(_rewardId)) {
    _reward->Setup({.ItemTemplateId = _rewardId, .Amount = _amount});
  } else if (data.HeroesTemplates().Find(_rewardId)) {
    _reward->Setup({.HeroTemplateId = _rewardId, .Amount = _amount});
  } else {
    GLog::Warning(Base::Format("Reward not found, reward id {0}", _rewardId), this);
  }
}

void RewardGetter::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_rewardId, _amount, _reward));
}

}  // namespace Brannick::Ui
