#pragma once

#include <atomic>
#include <utility>

namespace Base {

// Tells whether the object that issued the token still exists. Tokens may outlive their object. An
// empty token belongs to no object, and IsAlive returns false.
class LivenessToken {
 public:
  LivenessToken() = default;
  LivenessToken(const LivenessToken& other) : LivenessToken(other._state) {}
  LivenessToken(LivenessToken&& other) noexcept : _state(std::exchange(other._state, nullptr)) {}
  LivenessToken& operator=(LivenessToken other) noexcept {
    std::swap(_state, other._state);
    return *this;
  }
  ~LivenessToken() { Release(_state); }

  bool IsAlive() const { return _state && _state->alive.load(std::memory_order_acquire); }
  explicit operator bool() const { return IsAlive(); }

 private:
  friend class Living;

  struct State {
    std::atomic<bool> alive = true;
    std::atomic<int> holders = 1;
  };

  explicit LivenessToken(State* state) : _state(state) {
    if (_state) _state->holders.fetch_add(1, std::memory_order_relaxed);
  }
  static void Release(State* state) {
    if (state && state->holders.fetch_sub(1, std::memory_order_acq_rel) == 1) delete state;
  }

  State* _state = nullptr;
};

// The base class of all objects that weak handles and callbacks point at. Tokens can be taken as
// early as in the constructor. Tokens of an object don't apply to its copies, or to an object that
// it was moved to.
class Living {
 public:
  LivenessToken Liveness() const;

 protected:
  Living() = default;
  Living(const Living&) {}
  Living& operator=(const Living&) { return *this; }
  ~Living();

  // Marks the object as gone before its destructor runs. From now on, IsAlive returns false for all
  // its tokens, old and new.
  void EndLife();

 private:
  // Created on first use.
  mutable std::atomic<LivenessToken::State*> _state = nullptr;
};

}  // namespace Base
