#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "platform/animation/tween.h"
#include "platform/frame/frame_time.h"
#include "platform/frame/runtime.h"
#include "platform/scene/handle.h"

namespace Platform {

// The state of a tween, which all its handles share.
class Tween::Motion {
 public:
  Motion(std::unique_ptr<TweenedValue> value, float seconds);

  void Step(const FrameTime& time);
  void Advance(double seconds);
  void Complete();
  void Kill();
  void Rewind();
  // Whether the tween's target or owner was destroyed.
  bool IsOrphaned() const { return _target.IsLost() || _owner.IsLost(); }
  double TotalSeconds() const;

  std::unique_ptr<TweenedValue> _value;
  uint64_t _order = 0;
  float _duration = 0;
  float _delay = 0;
  double _elapsed = 0;
  int _loops = 1;
  Loop _loop = Loop::Restart;
  Ease _ease = Ease::OutQuad;
  Curve _curve;  // replaces the ease, unless it is empty
  bool _isUnscaled = false;
  bool _isRelative = false;
  bool _isPlaying = true;
  bool _isComplete = false;
  bool _isKilled = false;
  bool _isListed = false;      // whether TweenSystem has this tween in its list
  bool _isInSequence = false;  // stepped by its sequence, not by TweenSystem

  HandleBase _target;  // whose value the tween changes
  HandleBase _owner;

  Action _onStart;
  Action _onUpdate;
  Action _onComplete;

 private:
  bool Call(const Action& action);
  bool CallUpdate();
  bool Begin();
  void Apply(int64_t pass, double within);

  bool _hasBegun = false;
  bool _isUpdating = false;  // while _onUpdate runs
  int64_t _passes = 0;       // number of completed repetitions
  uint32_t _turn = 0;  // changes whenever the tween is rewound or ends, which callbacks may cause
};

// Steps all playing tweens, in the order of their creation.
class TweenSystem : public RuntimeSystem {
 public:
  using Motion = std::shared_ptr<Tween::Motion>;

  explicit TweenSystem(Runtime& runtime);
  ~TweenSystem() override;

  uint64_t NextOrder() { return ++_lastOrder; }
  void Add(const Motion& motion);
  std::vector<Motion> All() const;

 private:
  void Step();
  void Admit();

  Runtime& _runtime;
  std::vector<Motion> _playing;
  std::vector<Motion> _joining;  // added since the last step
  uint64_t _lastOrder = 0;
  Subscription _frames;
};

}  // namespace Platform
