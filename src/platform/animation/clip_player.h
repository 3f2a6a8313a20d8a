#pragma once

#include <memory>
#include <vector>

#include "base/callback.h"
#include "platform/animation/animation_clip.h"

namespace Platform {

struct AnimatedField;
class GameObject;

// One clip of an animator with the components that it animates, and how far it has come.
class ClipPlayer {
 public:
  using Action = Base::Callback<void()>;

  ClipPlayer(GameObject& object, const AnimationClip& clip);

  const AnimationClip& Clip() const { return *_clip; }
  int32_t SpeedParameter() const { return _speedParameter; }

  bool IsPlaying() const { return _isPlaying; }
  // Whether it has started, or was moved, since the last frame.
  bool IsFresh() const { return _isFresh; }
  // How often it was started, stopped or moved: shows whether it is still the same run.
  uint32_t Run() const { return _run; }
  float NormalizedTime() const;

  void Start();
  void Stop();
  // The events before that time are left out, but never the last one when it is moved to the end.
  void MoveTo(float normalizedTime, bool isHeld);

  void Advance(float seconds);
  void Apply(float weight);
  // What is in mid-movement comes to rest, unless it loops or is held.
  void Finish(float weight);
  void Restore();
  // The components that want to know when their values were applied, each once.
  void CollectListeners(std::vector<Handle<Component>>& into) const;

  // The events from now on; at most one a frame, and none in the frame in which it started.
  const ClipEvent* TakeEvent();
  // Whether all is over, and so was the last event in an earlier frame.
  bool HasEnded() const { return _hasEnded; }

  // To be called once when the clip ends.
  void AddEndAction(Action action) { _endActions.push_back(std::move(action)); }
  std::vector<Action> TakeEndActions() { return std::exchange(_endActions, {}); }
  // After an event was added to the clip at this place.
  void EventAdded(size_t index);

 private:
  struct Binding {
    Handle<EngineObject> Target;
    const AnimatedField* Field;  // null: whether the object is active
    const Curve* Values;
    float Original;
    Curve::Piece Current = {};  // of the values
    bool IsOwnObject = false;
  };

  void Bind(GameObject& object, const ClipTrack& track);
  static void Write(const Binding& binding, float value);

  const AnimationClip* _clip;
  std::vector<Binding> _bindings;
  std::vector<Handle<Component>> _listeners;
  std::vector<Action> _endActions;
  int32_t _speedParameter;
  float _time = 0;
  uint32_t _run = 0;
  uint32_t _nextEvent = 0;
  bool _isPlaying = false;
  bool _isHeld = false;
  bool _isFresh = false;  // has started in this frame
  bool _hasEnded = false;
};

}  // namespace Platform
