#include "framework/core/events/weak_event.h"

#include <gmock/gmock.h>

#include "framework/core/events/events_container.h"
#include "platform/device/log.h"
#include "platform/frame/runtime.h"
#include "platform/scene/game_object.h"

namespace Ostrel::Core {
namespace {

using IntArgs = GenericEventArgs<int>;
using IntEvent = BevitorWeakEvent<IntArgs>;
using Numbers = std::vector<int>;

struct Listener : Base::Living {
  void OnChanged(const IntArgs& args) {
    Received.push_back(args.Data());
    if (Then) Then();
  }
  void OnOther(const IntArgs& args) { Received.push_back(-args.Data()); }

  Numbers Received;
  std::function<void()> Then;
};

struct ListeningComponent : Platform::Component {
  void OnChanged(const IntArgs& args) { Received.push_back(args.Data()); }
  Numbers Received;
};

TEST(WeakEventTest, IdentifiesSubscribersByTheirTarget) {
  IntEvent event;
  Listener listener;
  event.SubscribeOnceAsWeak({&listener, &Listener::OnChanged});
  std::string errors;
  const auto log = Platform::Log::Listen([&](auto message, auto, auto) { errors += message; });
  for (int i = 0; i < 2; ++i)
    event.SubscribeOnceAsWeak({&listener, &Listener::OnChanged});
  EXPECT_EQ(errors, "");
  event.SubscribeOnceAsWeak({&listener, &Listener::OnOther});
  EXPECT_THAT(errors, testing::HasSubstr("this is never called: void ("))
      << "this is a mistake of the programmer, so it is logged";
  event.Invoke(IntArgs(1));
  EXPECT_EQ(listener.Received, Numbers{1});
  event.Unsubscribe({&listener, &Listener::OnOther});
  EXPECT_FALSE(event.HasSubscribers());
  EXPECT_THROW(event.SubscribeOnceAsWeak({static_cast<Listener*>(nullptr), &Listener::OnChanged}),
               std::logic_error);
}

TEST(WeakEventTest, ForgetsDestroyedTargets) {
  IntEvent event;
  std::optional<Listener> listener(std::in_place);
  event.SubscribeOnceAsWeak({&*listener, &Listener::OnChanged});
  listener.emplace();  // another listener at the same address
  event.SubscribeOnceAsWeak({&*listener, &Listener::OnChanged});
  event.Invoke(IntArgs(1));
  EXPECT_EQ(listener->Received, Numbers{1});
  listener.reset();
  EXPECT_TRUE(event.HasSubscribers());
  event.Invoke(IntArgs(2));
  EXPECT_FALSE(event.HasSubscribers());
}

TEST(WeakEventTest, ANewSubscriptionRemovesDestroyedTargets) {
  IntEvent event;
  const auto kept = std::make_shared<int>();
  std::optional<Listener> gone(std::in_place);
  event.SubscribeOnceAsWeak({&*gone, [kept](const IntArgs&) {}});
  gone.reset();
  Listener next;
  event.SubscribeOnceAsWeak({&next, &Listener::OnChanged});
  EXPECT_EQ(kept.use_count(), 1);
}

TEST(WeakEventTest, CanSkipDisabledComponents) {
  Platform::Runtime runtime;
  auto& object = Platform::GameObject::Create("screen");
  auto& picky = object.Add<ListeningComponent>();
  auto& any = object.Add<ListeningComponent>();
  IntEvent event;
  event.SubscribeOnceAsWeak({&picky, &ListeningComponent::OnChanged}, true);
  event.SubscribeOnceAsWeak({&any, &ListeningComponent::OnChanged});
  object.SetActive(false);
  event.Invoke(IntArgs(1));
  object.SetActive(true);
  event.Invoke(IntArgs(2));
  picky.SetEnabled(false);
  event.Invoke(IntArgs(3));
  EXPECT_EQ(picky.Received, Numbers{2});
  EXPECT_EQ(any.Received, (Numbers{1, 2, 3}));
  Platform::Destroy(&object);
  runtime.Step(0);
  event.Invoke(IntArgs(4));
  EXPECT_FALSE(event.HasSubscribers());
}

TEST(WeakEventTest, ChangesDuringADeliveryCountFromTheNextOne) {
  IntEvent event;
  Listener first, second, late;
  event.SubscribeOnceAsWeak({&first, &Listener::OnChanged});
  event.SubscribeOnceAsWeak({&second, &Listener::OnChanged});
  first.Then = [&] {
    event.Unsubscribe({&second, &Listener::OnChanged});
    event.SubscribeOnceAsWeak({&late, &Listener::OnChanged});
  };
  event.Invoke(IntArgs(1));
  event.Invoke(IntArgs(2));
  EXPECT_EQ(first.Received, (Numbers{1, 2}));
  EXPECT_EQ(second.Received, Numbers{1});
  EXPECT_EQ(late.Received, Numbers{2});
}

TEST(WeakEventTest, AnExceptionEndsTheDelivery) {
  IntEvent event;
  std::optional<Listener> gone(std::in_place);
  Listener failing, last;
  event.SubscribeOnceAsWeak({&*gone, &Listener::OnChanged});
  event.SubscribeOnceAsWeak({&failing, &Listener::OnChanged});
  event.SubscribeOnceAsWeak({&last, &Listener::OnChanged});
  gone.reset();
  failing.Then = [] { throw std::runtime_error("broken"); };
  EXPECT_THROW(event.Invoke(IntArgs(1)), std::runtime_error);
  EXPECT_TRUE(last.Received.empty());
  failing.Then = nullptr;
  event.Invoke(IntArgs(2));
  EXPECT_EQ(last.Received, Numbers{2});
}

TEST(WeakEventTest, MayBeDestroyedWhileItIsRaised) {
  auto event = std::make_unique<IntEvent>();
  std::optional<Listener> gone(std::in_place);
  Listener first, second;
  event->SubscribeOnceAsWeak({&*gone, &Listener::OnChanged});
  event->SubscribeOnceAsWeak({&first, &Listener::OnChanged});
  event->SubscribeOnceAsWeak({&second, &Listener::OnChanged});
  gone.reset();
  first.Then = [&] { event.reset(); };
  event->Invoke(IntArgs(1));
  EXPECT_EQ(second.Received, Numbers{1});
}

TEST(EventsContainerTest, SubscribesToAllEventsAtOnce) {
  IntEvent numbers;
  BevitorWeakEvent<EventArgs> changes;
  EventsContainer whole;
  {
    EventsContainer first, second;
    first.Subscribe(numbers, [](const IntArgs& args) { return args.Data() > 1; });
    second.Subscribe(changes);
    whole = first + second;
  }
  int updates = 0;
  whole.SubscribeToEvents([&] { ++updates; });
  whole.SubscribeToEvents([&] { updates += 100; });  // already subscribed, so this is ignored
  numbers.Invoke(IntArgs(1));
  EXPECT_EQ(updates, 0);
  numbers.Invoke(IntArgs(2));
  changes.Invoke({});
  EXPECT_EQ(updates, 2);
  whole.UnsubscribeFromEvents();
  whole.UnsubscribeFromEvents();
  EXPECT_FALSE(numbers.HasSubscribers() || changes.HasSubscribers());

  whole.SubscribeToEvents([&] { ++updates; });
  whole = {};  // this destroys the last container that shares the subscriptions
  changes.Invoke({});
  EXPECT_EQ(updates, 2);
}

TEST(EventsContainerTest, OutlivesItsEvents) {
  EventsContainer container;
  {
    IntEvent event;
    container.Subscribe(event);
    container.SubscribeToEvents([] {});
  }
  container.UnsubscribeFromEvents();
  container.SubscribeToEvents([] {});
}

}  // namespace
}  // namespace Ostrel::Core
