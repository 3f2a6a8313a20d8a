/*
 * Shows the picture of an item that belongs to an event, and finds the event's display name.
 * Enabling the object, `Setup` and updates of the events cache each lead to `Refresh`, which finds
 * the event, asks the subclass for the item through `ItemOf` and starts loading its picture. When
 * a lookup on that path finds nothing, `Refresh` returns and the picture stays as it was.
 */
#include "ui/cards/events/event_images.h"

#include "app/contract/service_locator.h"
#include "base/text.h"
#include "data/root/data_root.h"
#include "framework/core/engine/ostrel_image.h"
#include "model/events/events.h"
#include "model/items/item_template.h"
#include "model/player/current_player_services.h"
#include "model/texts/localization.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<EventCurrencyImageGetter, EventScoreImageGetter> registered;

}  // namespace

std::string EventName(const Model::EventData& event) {
  const std::string name = event.Name();
  const std::string tag = "T_EVENT_" + Base::ToUpper(Base::ReplaceAll(name, " ", "_"));
  // Without a translation, the event's own name is shown.
  return SceneObject::Services().Localization()->TryTranslate(tag, false).value_or(name);
}

void EventItemImage::CustomAwake() {
  SceneObject::CustomAwake();
  Services().DataRoot()->EventsCache().DataUpdatedEvent.SubscribeOnceAsWeak(
      {this, [this](const Ostrel::Core::EventArgs&) { Refresh(); }});
}

void EventItemImage::CustomOnEnable() {
  SceneObject::CustomOnEnable();
  Refresh();
}

void EventItemImage::Setup(std::optional<uint64_t> eventId) {
  // An empty id keeps the event of an earlier call.
  if (!eventId) return;
  _customEventId = eventId;
  Refresh();
}

void EventItemImage::Refresh() {
  const auto& services = Services();
  // The battle's event is looked up again on each refresh, because it can change while this object
  // exists.
  const auto eventId =
      _customEventId ? _customEventId : services.CurrentPlayer()->CurrentBattleEventId();
  if (!eventId) return;
  Data::DataRoot& data = *services.DataRoot();
  const auto event = data.EventsCache().GetEvent(*eventId);
  if (!event) return;
  // Item templates have 16-bit ids, so the cast keeps only the low 16 bits.
  const auto item = data.ItemsTemplates().Find(static_cast<uint16_t>(ItemOf(*event->Data())));
  if (item) _image->LoadAssetAsync(*services.AssetsLoader(), item->Data().File());
}

void EventItemImage::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.SameObject(FIELDS(_image));
}

uint32_t EventCurrencyImageGetter::ItemOf(const Model::EventData& event) const {
  return event.EnergyItemId();
}

uint32_t EventScoreImageGetter::ItemOf(const Model::EventData& event) const {
  return event.ScoreItemId();
}

}  // namespace Brannick::Ui
