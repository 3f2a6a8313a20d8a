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

// The layouts that each event brings along.
namespace Brannick::Ui {

class GenericTimerBehaviour;
class MultiSwitch;
class RewardEntryBehaviour;

using EventPointer = std::shared_ptr<Model::PlayerEvent>;

// The event's name, and how long it still runs.
class EventHeader : public SceneObject {
 public:
  void Setup(const EventPointer& event) const;
  // For popups. On full screens it stands at the left, as all titles do.
  void MoveToMiddle() const;
  // Those without a description leave both out.
  Platform::Label* Description() const;
  MultiSwitch* DescriptionSwitch() const;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<Platform::Label> _title;
  Platform::Handle<GenericTimerBehaviour> _timer;
  Platform::Handle<MultiSwitch> _endSwitch;  // 0 the timer, 1 what says that it has ended
  Platform::Handle<Platform::Label> _description;
  Platform::Handle<MultiSwitch> _descriptionSwitch;
};

class EventBackground : public SceneObject {
 public:
  // By the score that the player was shown last.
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

// One reward, by the number of an item or else of a hero.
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
