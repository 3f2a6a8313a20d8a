#include "platform/animation/tween_motion.h"

#include <algorithm>

#include "platform/device/log.h"

namespace Platform {
namespace {

// The sum of the frame times may miss a duration by a rounding error.
constexpr double kTolerance = 1e-5;
constexpr double kMaxPasses = 1e9;

}  // namespace

Tween::Motion::Motion(std::unique_ptr<TweenedValue> value, float seconds)
    : _value(std::move(value)), _duration(seconds > 0 ? seconds : 0) {}

double Tween::Motion::TotalSeconds() const {
  return _delay + static_cast<double>(_duration) * std::max(_loops, 1);
}

void Tween::Motion::Step(const FrameTime& time) {
  if (IsOrphaned()) return Kill();
  Advance(_isUnscaled ? time.UnscaledDeltaTime : time.DeltaTime);
}

// Callbacks may change or end the tween. The rest of the step is skipped then.
void Tween::Motion::Advance(double seconds) {
  _elapsed += seconds;
  if (_elapsed + kTolerance < _delay || !Begin()) return;
  const double active = std::max(_elapsed - _delay, 0.0);
  const double passes = _duration > 0 ? (active + kTolerance) / _duration : _passes + 1.0;
  const int64_t pass = static_cast<int64_t>(std::min(kMaxPasses, passes));
  const bool ends = _loops != kEndless && pass >= _loops;
  const uint32_t turn = _turn;
  if (ends) {
    Apply(_loops - 1, 1);
  } else {
    if (pass > _passes) Apply(pass - 1, 1);
    if (turn != _turn) return;
    Apply(pass,
          _duration > 0 ? std::clamp(active / _duration - static_cast<double>(pass), 0.0, 1.0) : 1);
  }
  if (turn != _turn || !CallUpdate()) return;
  _passes = std::max(_passes, pass);
  if (!ends) return;
  ++_turn;
  _isComplete = true;
  _isPlaying = false;
  Call(_onComplete);
}

bool Tween::Motion::Begin() {
  if (std::exchange(_hasBegun, true)) return true;
  _value->Begin(_isRelative);
  return Call(_onStart);
}

void Tween::Motion::Apply(int64_t pass, double within) {
  if (_loop == Loop::Return && pass % 2 == 1) within = 1 - within;
  const float progress = static_cast<float>(within);
  float eased = _curve.IsEmpty() ? Eased(_ease, progress) : _curve.Evaluate(progress);
  if (_loop == Loop::Increment) eased += static_cast<float>(pass);
  _value->Apply(eased);
}

bool Tween::Motion::Call(const Action& action) {
  if (!action) return true;
  const uint32_t turn = _turn;
  Log::Guard([&] { action(); });
  return turn == _turn;
}

// The OnUpdate action may complete the tween. This runs another step, which doesn't call the action
// again.
bool Tween::Motion::CallUpdate() {
  if (std::exchange(_isUpdating, true)) return true;
  const bool goesOn = Call(_onUpdate);
  _isUpdating = false;
  return goesOn;
}

void Tween::Motion::Complete() {
  if (_isComplete || _isKilled) return;
  if (IsOrphaned()) return Kill();
  if (_loops == kEndless) _loops = static_cast<int>(_passes) + 1;
  Advance(std::max(TotalSeconds() - _elapsed, 0.0));
}

void Tween::Motion::Kill() {
  ++_turn;
  _isKilled = true;
  _isPlaying = false;
  _onStart = _onUpdate = _onComplete = nullptr;
  _value->Release();
}

void Tween::Motion::Rewind() {
  ++_turn;
  _elapsed = 0;
  _passes = 0;
  _hasBegun = false;
  _isComplete = false;
}

TweenSystem::TweenSystem(Runtime& runtime)
    : _runtime(runtime), _frames(runtime.On(FramePhase::Tweens).Subscribe([this] { Step(); })) {}

TweenSystem::~TweenSystem() {
  for (const Motion& motion : All())
    motion->Kill();
}

void TweenSystem::Add(const Motion& motion) {
  if (std::exchange(motion->_isListed, true)) return;
  _joining.push_back(motion);
}

std::vector<TweenSystem::Motion> TweenSystem::All() const {
  std::vector<Motion> all = _playing;
  all.insert(all.end(), _joining.begin(), _joining.end());
  return all;
}

// Inserts the new tweens in the order of their creation. A tween that plays again gets its old
// position.
void TweenSystem::Admit() {
  if (_joining.empty()) return;
  const auto isEarlier = [](const Motion& a, const Motion& b) { return a->_order < b->_order; };
  std::ranges::stable_sort(_joining, isEarlier);
  const auto middle = static_cast<ptrdiff_t>(_playing.size());
  _playing.insert(_playing.end(), _joining.begin(), _joining.end());
  _joining.clear();
  std::inplace_merge(_playing.begin(), _playing.begin() + middle, _playing.end(), isEarlier);
}

void TweenSystem::Step() {
  Admit();
  bool hasEnded = false;
  for (const Motion& motion : _playing) {
    if (motion->_isPlaying && !motion->_isInSequence) {
      // If a value can't be set now, it can hardly be set in the next frame, so the tween ends.
      if (!Log::Guard([&] { motion->Step(_runtime.Time()); })) motion->Kill();
    }
    hasEnded |= !motion->_isPlaying || motion->_isInSequence;
  }
  if (!hasEnded) return;
  std::erase_if(_playing, [](const Motion& motion) {
    const bool plays = motion->_isPlaying && !motion->_isInSequence;
    motion->_isListed = plays;
    return !plays;
  });
}

}  // namespace Platform
