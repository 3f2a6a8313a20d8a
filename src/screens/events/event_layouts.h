#pragma once

#include <cstdint>
#include <memory>

#include "app/contract/scene_object.h"
#include "platform/scene/handle.h"
#include "ui/toolkit/assets/bundle_loader.h"

namespace Brannick::Model {
class PlayerEvent;
}
namespace Platform {
class Label;
}

// Components of the layouts that are downloaded for each event.
namespace Brannick::Ui {

class GenericTimerBehaviour;
class MultiSwitch;
class RewardEntryBehaviour;

using EventPointer = std::shared_ptr<Model::PlayerEvent>;

// Shows the event's name and the remaining time.
class EventHeader : public SceneObject {
 public:
  void Setup(const EventPointer& event) const;
  // Centres the title and the timer, as in popups. On full screens they are on the left.
  void MoveToMiddle() const;
  // This function and the next one return null if the layout has no description.
  Platform::Label* Description() const;
  MultiSwitch* DescriptionSwitch() const;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<Platform::Label> _title;
  Platform::Handle<GenericTimerBehaviour> _timer;
  Platform::Handle<MultiSwitch> _endSwitch;  // 0 the timer, 1 a note that the event has ended
  Platform::Handle<Platform::Label> _description;
  Platform::Handle<MultiSwitch> _descriptionSwitch;
};

class EventBackground : public SceneObject {
 public:
  // Shows whether the ranking is unlocked at the score that the player was shown last. His real
  // score may already be higher.
  void Setup(const EventPointer& event) const;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<MultiSwitch> _rankingLocked;
};

class EventHeaderBundleLoader : public BundleLoader<EventPointer, EventHeader> {
 protected:
  uint64_t GetFileId(const EventPointer& event) override;
  void SetupBundle(const EventPointer& event, EventHeader& header) override { header.Setup(event); }
};

class EventBackgroundBundleLoader : public BundleLoader<EventPointer, EventBackground> {
 protected:
  uint64_t GetFileId(const EventPointer& event) override;
  void SetupBundle(const EventPointer& event, EventBackground& background) override {
    background.Setup(event);
  }
};

// Shows one reward: the item with the id `_rewardId`, or the hero with this id if there is no such
// item.
class RewardGetter : public SceneObject {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomOnEnable() override;

 private:
  uint16_t _rewardId = 0;
  uint32_t _amount = 1;
  Platform::Handle<RewardEntryBehaviour> _reward;
};

}  // namespace Brannick::Ui
