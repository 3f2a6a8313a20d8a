#pragma once

#include <memory>
#include <vector>

#include "app/contract/scene_object.h"
#include "platform/frame/routine.h"
#include "platform/scene/handle.h"

namespace Brannick::Model {
class PlayerEvent;
}
namespace Platform {
class Label;
}

namespace Brannick::Ui {

class CollectBadge;
class EventScoreImageGetter;
class GenericTimerBehaviour;
class MultiSwitch;
class ProgressBar;

// An event on the home tab. It leads to the event's screen, or to its welcome as long as the player
// doesn't take part.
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

  Platform::Handle<MultiSwitch> _switch;  // on as long as it runs
  Platform::Handle<GenericTimerBehaviour> _timer;
  Platform::Handle<Platform::Label> _name;
  Platform::Handle<EventScoreImageGetter> _score;
  Platform::Handle<MultiSwitch> _progressSwitch;
  Platform::Handle<ProgressBar> _progressBar;
  Platform::Handle<CollectBadge> _badge;

  // At run time.
  std::shared_ptr<Model::PlayerEvent> _playerEvent;
};

// The running events. Asks the server for those that it hasn't told yet, once for each.
class EventsSectionBehaviour : public SceneObject {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomOnEnable() override;

 private:
  void Setup();
  void UpdateEvents();
  Platform::Routine WatchClock();

  std::vector<Platform::Handle<EventHomeCardBehaviour>> _grid;

  // At run time.
  bool _waitingForResponse = false;
  std::vector<uint64_t> _askedFor;
};

}  // namespace Brannick::Ui
