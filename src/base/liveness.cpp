#include "base/liveness.h"

namespace Base {

LivenessToken Living::Liveness() const {
  LivenessToken::State* state = _state.load(std::memory_order_acquire);
  if (!state) {
    auto* fresh = new LivenessToken::State;
    if (_state.compare_exchange_strong(state, fresh, std::memory_order_acq_rel)) {
      state = fresh;
    } else {
      delete fresh;  // another thread has already set `_state`
    }
  }
  return LivenessToken(state);
}

Living::~Living() {
  if (LivenessToken::State* state = _state.load(std::memory_order_acquire)) {
    state->alive.store(false, std::memory_order_release);
    LivenessToken::Release(state);
  }
}

void Living::EndLife() {
  // Most objects have given out no token when they end. They all share this state, for tokens that
  // are taken afterwards. Its count of holders begins at 1, so it never drops to 0 and the state is
  // never deleted.
  static LivenessToken::State gone{.alive = false};
  gone.holders.fetch_add(1, std::memory_order_relaxed);
  LivenessToken::State* state = nullptr;
  if (_state.compare_exchange_strong(state, &gone, std::memory_order_acq_rel)) return;
  gone.holders.fetch_sub(1, std::memory_order_relaxed);
  state->alive.store(false, std::memory_order_release);
}

}  // namespace Base
