#include "base/liveness.h"

namespace Base {

LivenessToken Living::Liveness() const {
  LivenessToken::State* state = _state.load(std::memory_order_acquire);
  if (!state) {
    auto* fresh = new LivenessToken::State;
    if (_state.compare_exchange_strong(state, fresh, std::memory_order_acq_rel)) {
      state = fresh;
    } else {
      delete fresh;  // another thread was faster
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
  Liveness();
  _state.load(std::memory_order_acquire)->alive.store(false, std::memory_order_release);
}

}  // namespace Base
