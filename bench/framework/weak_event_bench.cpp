/*
 * Times one event raised to 100 weak listeners. The goal of 2,000 ns leaves 20 ns for each.
 */
#include "bench/goals.h"
#include "framework/core/events/weak_event.h"

namespace Ostrel::Core {
namespace {

struct Listener : Base::Living {
  void OnChanged(const GenericEventArgs<int>& args) { Sum += args.Data(); }
  int64_t Sum = 0;
};

void RaiseWeakEvent(benchmark::State& state) {
  // Created at full size, since growth would move listeners whose addresses are already
  // subscribed.
  std::vector<Listener> listeners(100);
  BevitorWeakEvent<GenericEventArgs<int>> event;
  for (Listener& listener : listeners) {
    event.SubscribeOnceAsWeak({&listener, &Listener::OnChanged});
  }
  for (auto _ : state)
    event.Invoke(GenericEventArgs(1));
  benchmark::DoNotOptimize(listeners[99].Sum);
}
BENCHMARK(RaiseWeakEvent);
const Bench::TimeGoal goal("RaiseWeakEvent", 2'000);

}  // namespace
}  // namespace Ostrel::Core
