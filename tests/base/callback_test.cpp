/*
 * Checks how callbacks, events and weak references compare, and what they do when their target is
 * moved, changed or destroyed. The Listener objects write each call and its value to a shared log,
 * so a test can verify both which handlers ran and in what order.
 */
#include "base/callback.h"

#include <gtest/gtest.h>

#include <memory>
#include <string>

#include "base/event.h"
#include "base/weak.h"

namespace {

using Base::Callback;
using Base::Event;
using Base::Weak;

struct Named {
  virtual ~Named() = default;
  virtual std::string Name() const { return "?"; }
};

// Has two bases so that one object can be referred to both as a Listener and through Named.
struct Listener : Base::Living, Named {
  explicit Listener(std::string* log) : log(log), self(this) {}
  void Hear(int value) { *log += "h" + std::to_string(value); }
  void Note(int value) { *log += "n" + std::to_string(value); }
  std::string Name() const override { return "listener"; }
  using Living::EndLife;

  std::string* log;
  // Made while the constructor is still running, which must give a reference as good as a later
  // one.
  Weak<Listener> self;
};

TEST(Callback, IsEqualForTheSameMethodOfTheSameTarget) {
  std::string log;
  Listener a(&log);
  Listener b(&log);
  using Heard = Callback<void(int)>;
  const Heard hear(&a, &Listener::Hear);
  EXPECT_EQ(hear, Heard(&a, &Listener::Hear));
  EXPECT_NE(hear, Heard(&a, &Listener::Note));
  EXPECT_NE(hear, Heard(&b, &Listener::Hear));
  // A callback made from a lambda equals its copies, but not one made from another lambda with the
  // same body.
  const Heard function([&](int) {});
  const Heard copy = function;
  EXPECT_EQ(function, copy);
  EXPECT_NE(function, Heard([&](int) {}));
  EXPECT_EQ(Heard(), nullptr);
  EXPECT_EQ(Heard(std::function<void(int)>()), nullptr);
}

TEST(Callback, DoesNothingOnceItsTargetIsGone) {
  std::string log;
  auto target = std::make_unique<Listener>(&log);
  const Callback<std::string()> name(target.get(), &Named::Name);
  // The lambda never touches the target, yet is bound to its life: afterwards the call returns the
  // default value, 0, instead of 7.
  const Callback<int()> owned(target.get(), [] { return 7; });
  EXPECT_EQ(name(), "listener");
  EXPECT_EQ(owned(), 7);
  target.reset();
  EXPECT_EQ(name(), "");
  EXPECT_EQ(owned(), 0);
  EXPECT_FALSE(name);
}

TEST(Callback, IsEmptyAfterItWasMoved) {
  int calls = 0;
  Callback<void()> first([&calls] { ++calls; });
  Callback<void()> second(std::move(first));
  // Calling a moved-from callback does nothing, so of the three calls in this test only the last
  // one counts.
  first();
  EXPECT_EQ(first, nullptr);
  first = std::move(second);
  second();
  EXPECT_FALSE(second);
  first();
  EXPECT_EQ(calls, 1);
}

TEST(Event, RemovesByValueAndSkipsDeadTargets) {
  std::string log;
  Listener a(&log);
  auto b = std::make_unique<Listener>(&log);
  Event<int> event;
  event.Add({&a, &Listener::Hear});
  event.Add({b.get(), &Listener::Note});
  event.Add({&a, &Listener::Hear});
  event(1);
  EXPECT_EQ(std::exchange(log, ""), "h1n1h1");
  // Of two equal entries the later one goes. Had the first been removed, the next log would be
  // "n2h2".
  EXPECT_TRUE(event.Remove({&a, &Listener::Hear}));
  event(2);
  EXPECT_EQ(std::exchange(log, ""), "h2n2");
  b.reset();
  event(3);
  EXPECT_EQ(std::exchange(log, ""), "h3");
  EXPECT_TRUE(event.Remove({&a, &Listener::Hear}));
  EXPECT_FALSE(event.Remove({&a, &Listener::Hear}));
  // The entry for the destroyed listener was never removed, yet the event counts as empty.
  EXPECT_FALSE(event);
}

TEST(Event, CanBeChangedAndDestroyedWhileItIsRaised) {
  std::string log;
  Listener listener(&log);
  auto event = std::make_unique<Event<int>>();
  // The handler destroys the event that is calling it and then reads its own captured string, so
  // the running call must keep the handler alive. Handlers present at the start still run (h1),
  // while the one added meanwhile doesn't.
  event->Add([&, kept = std::string("kept")](int) {
    event->Add({&listener, &Listener::Note});
    event->Clear();
    event.reset();
    log += kept;
  });
  event->Add({&listener, &Listener::Hear});
  (*event)(1);
  EXPECT_EQ(log, "kepth1");
}

TEST(Weak, IsNullOnceItsTargetIsGone) {
  std::string log;
  auto target = std::make_unique<Listener>(&log);
  const Weak<Listener> taken_in_constructor = target->self;
  const Weak<Named> seen_as_interface = taken_in_constructor;
  const Weak<Named> from_pointer = target.get();
  EXPECT_EQ(taken_in_constructor.Get(), target.get());
  EXPECT_EQ(seen_as_interface->Name(), "listener");
  // A reference to this copy stays valid when the original object, `target`, is destroyed.
  const auto copy = std::make_unique<Listener>(*target);
  const Weak<Listener> of_copy = copy.get();
  target.reset();
  EXPECT_EQ(taken_in_constructor, nullptr);
  EXPECT_EQ(seen_as_interface, nullptr);
  EXPECT_THROW(seen_as_interface->Name(), Base::MissingReference);
  EXPECT_EQ(from_pointer, nullptr);
  EXPECT_TRUE(of_copy);
  // Ends the references while the object itself still exists. References made after that are null
  // too.
  copy->EndLife();
  EXPECT_FALSE(of_copy);
  EXPECT_FALSE(Weak<Listener>(copy.get()));
  // Here no reference to the object was made before its life ended.
  const auto unwatched = std::make_unique<Listener>(*copy);
  unwatched->EndLife();
  EXPECT_FALSE(Weak<Listener>(unwatched.get()));
}

}  // namespace
