#pragma once

#include <memory>
#include <vector>

#include "base/callback.h"
#include "platform/animation/animation_clip.h"

namespace Platform {

struct AnimatedField;
class GameObject;

// Plays one clip of an animator. Keeps the components that it animates and the current time.
class ClipPlayer {
 public:
  using Action = Base::Callback<void()>;

  ClipPlayer(GameObject& object, const AnimationClip& clip);

  const AnimationClip& Clip() const { return *_clip; }
  int32_t SpeedParameter() const { return _speedParameter; }

  bool IsPlaying() const { return _isPlaying; }
  // Whether the clip has started, or was moved to another time, since the last frame.
  bool IsFresh() const { return _isFresh; }
  // A number for the current run of the clip. It changes whenever the clip is started, stopped or
  // moved to another time.
  uint32_t Run() const { return _run; }
  float NormalizedTime() const;

  void Start();
  void Stop();
  // Skips the events before that time, except for the last event if the clip is moved to its end.
  void MoveTo(float normalizedTime, bool isHeld);

  void Advance(float seconds);
  void Apply(float weight);
  // Applies the values of the clip's end, unless it loops, is held or is already there.
  void Finish(float weight);
  void Restore();
  // Adds the animated components that override OnAnimationApplied, each only once.
  void CollectListeners(std::vector<Handle<Component>>& into) const;

  // Returns the next event if it is due, otherwise null. Must be called once a frame. In the frame
  // in which the clip starts, no event is due.
  const ClipEvent* TakeEvent();
  // Whether the clip has ended. Its last event was raised in an earlier frame.
  bool HasEnded() const { return _hasEnded; }

  // Adds an action to call once when the clip ends.
  void AddEndAction(Action action) { _endActions.push_back(std::move(action)); }
  std::vector<Action> TakeEndActions() { return std::exchange(_endActions, {}); }
  // Must be called after an event was added to the clip at this index.
  void EventAdded(size_t index);

 private:
  struct Binding {
    Handle<EngineObject> Target;
    const AnimatedField* Field;  // null if the clip activates and deactivates an object
    const Curve* Values;
    float Original;
    Curve::Piece Current = {};  // the part of the curve that was used last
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
