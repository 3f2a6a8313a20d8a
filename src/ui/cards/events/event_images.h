#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "app/contract/scene_object.h"
#include "platform/scene/handle.h"

namespace Brannick::Model {
class EventData;
}
namespace Ostrel::Vantic {
class OstrelImage;
}

namespace Brannick::Ui {

// Returns the event's name in the player's language. Translations have tags such as
// "T_EVENT_LANTERN_NIGHT".
std::string EventName(const Model::EventData& event);

// Shows an item that belongs to an event. This is the event that was passed to `Setup`, or else the
// one that the player is playing.
class EventItemImage : public SceneObject {
 public:
  void Setup(std::optional<uint64_t> eventId);
  void Refresh();
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomOnEnable() override;
  virtual uint32_t ItemOf(const Model::EventData& event) const = 0;

 private:
  Platform::Handle<Ostrel::Vantic::OstrelImage> _image;

  // Set at run time, not by layouts.
  std::optional<uint64_t> _customEventId;
};

// Shows the item that battles of the event cost.
class EventCurrencyImageGetter : public EventItemImage {
 protected:
  uint32_t ItemOf(const Model::EventData& event) const override;
};

// Shows the item that the player collects in the event.
class EventScoreImageGetter : public EventItemImage {
 protected:
  uint32_t ItemOf(const Model::EventData& event) const override;
};

}  // namespace Brannick::Ui
