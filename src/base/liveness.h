#pragma once

#include <atomic>
#include <utility>

namespace Base {

// Tells, for as long as anybody asks, whether the object that handed it out still lives. An empty
// token belongs to nothing and reads as gone.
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

// Base of everything that weak handles and callbacks point at. Handles can be taken from inside the
// constructor on; a copied or moved object has a life of its own.
class Living {
 public:
  LivenessToken Liveness() const;

 protected:
  Living() = default;
  Living(const Living&) {}
  Living& operator=(const Living&) { return *this; }
  ~Living();

  // For an object that counts as gone before its destructor runs: every handle, old or new, reads
  // as missing from now on.
  void EndLife();

 private:
  mutable std::atomic<LivenessToken::State*> _state = nullptr;  // made when first asked for
};

}  // namespace Base
