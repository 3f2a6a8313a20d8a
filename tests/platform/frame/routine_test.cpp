#include "platform/frame/routine.h"

#include <gtest/gtest.h>

#include <stdexcept>
#include <string>

#include "platform/device/log.h"
#include "platform/frame/async_operation.h"
#include "platform/frame/finally.h"
#include "platform/frame/runtime.h"
#include "platform/scene/handle.h"

namespace Platform {
namespace {

// Examples for the checks below. Some of these types can be awaited or passed to a routine, and
// others are refused.
const int captured = 1;
const auto capturing = [text = std::string("x")] { return text.empty(); };
const auto capturingRoutine = [copy = captured](int) { return copy; };
const auto plainRoutine = [](int) {};
struct Record {
  std::string Text;
};
struct Screen {
  Screen(const Screen&) = delete;
  int State;
};

static_assert(MayBeAwaited<WaitSeconds>);
static_assert(MayBeAwaited<Routine&>);
static_assert(!MayBeAwaited<Routine>);
static_assert(!MayBeAwaited<RoutineHandle>);
static_assert(!MayBeAwaited<WaitUntil<decltype(capturing)>>);

static_assert(AreRoutineParameters<>);
static_assert(AreRoutineParameters<Screen&, std::string, int>);
static_assert(AreRoutineParameters<const Screen&>);
static_assert(AreRoutineParameters<decltype(plainRoutine)&, int>);
static_assert(!AreRoutineParameters<decltype(capturingRoutine)&, int>);
static_assert(!AreRoutineParameters<const Record&>);
static_assert(!AreRoutineParameters<int, std::string&&>);
static_assert(!AreRoutineParameters<std::string_view>);

class RoutineTest : public testing::Test {
 public:
  // Runs one frame. `during` is called before the routines, as updates are.
  void Frame(double seconds = 1, const std::function<void()>& during = {}) {
    _time.Advance(seconds);
    if (during) during();
    _scheduler.Step();
    _story += '|';
    _scheduler.StepEndOfFrame();
  }

  std::string Story() { return std::exchange(_story, {}); }

  Routine Count(std::string name, int frames) {
    for (int i = 0; i < frames; ++i) {
      _story += name + std::to_string(i);
      co_await NextFrame();
    }
    _story += name + ".";
  }

  template <class Wait>
  Routine Await(std::string name, Wait wait) {
    co_await wait;
    _story += name;
  }

  FrameTime _time;
  std::string _story;
  RoutineScheduler _scheduler{_time};
};

TEST_F(RoutineTest, RoutinesRunInTheOrderOfTheirStart) {
  _scheduler.Start(Count("a", 2));
  EXPECT_EQ(Story(), "a0");
  // The new routine b runs at once, and not again in this frame.
  Frame(1, [&] { _scheduler.Start(Count("b", 1)); });
  EXPECT_EQ(Story(), "b0a1|");
  Frame();
  EXPECT_EQ(Story(), "a.b.|");
}

TEST_F(RoutineTest, EachWaitEndsInTheRightFrame) {
  int condition = 0;
  _scheduler.Start(Await("frames ", WaitFrames(3)));
  _scheduler.Start(Await("none ", WaitFrames(0)));
  _scheduler.Start(Await("game ", WaitSeconds(1)));
  _scheduler.Start(Await("real ", WaitRealSeconds(2)));
  _scheduler.Start(Await("soon ", WaitSeconds(0)));
  _scheduler.Start(Await("until ", WaitUntil([&] { return ++condition > 2; })));
  _scheduler.Start(Await("now ", WaitWhile([] { return false; })));
  _scheduler.Start(Await("end ", EndOfFrame()));
  EXPECT_EQ(Story(), "none now ");
  _time.TimeScale = 0;
  Frame();
  EXPECT_EQ(Story(), "soon |end ");
  Frame();
  EXPECT_EQ(Story(), "real until |");
  _time.TimeScale = 0.5;
  Frame();
  EXPECT_EQ(Story(), "frames |");
  Frame();
  EXPECT_EQ(Story(), "game |");
}

TEST_F(RoutineTest, EndOfFrameIsReachedOnceAFrame) {
  const auto mixed = [](std::string* story) -> Routine {
    co_await EndOfFrame();
    *story += "x";
    co_await NextFrame();
    *story += "y";
    co_await EndOfFrame();
    *story += "z";
  };
  _scheduler.Start(mixed(&_story));
  Frame();
  EXPECT_EQ(Story(), "|x");
  Frame();
  EXPECT_EQ(Story(), "y|z");
}

TEST_F(RoutineTest, ANestedRoutineRunsInPlaceOfItsParent) {
  const auto parent = [](RoutineTest* test, std::string* story) -> Routine {
    Routine first = test->Count("n", 1);
    co_await first;
    Routine second = test->Count("m", 0);
    co_await second;
    *story += "p ";
  };
  _scheduler.Start(parent(this, &_story));
  _scheduler.Start(Count("b", 1));
  Frame();
  EXPECT_EQ(Story(), "n0b0n.m.p b.|");
}

TEST_F(RoutineTest, ManyNestedRoutinesNeedNoStack) {
  const auto parent = [](RoutineTest* test, int* count) -> Routine {
    for (; *count < 200'000; ++*count) {
      Routine nested = test->Await("", WaitFrames(0));
      co_await nested;
    }
  };
  int count = 0;
  EXPECT_FALSE(_scheduler.Start(parent(this, &count)).IsRunning());
  EXPECT_EQ(count, 200'000);
}

TEST_F(RoutineTest, WaitersResumeWhenTheAwaitedRoutineEnds) {
  const auto fail = []() -> Routine {
    co_await NextFrame();
    throw std::runtime_error("broken");
  };
  std::string logged;
  const auto log = Log::Listen([&](auto message, auto, LogType) { logged += message; });

  // The waiting routines are started before those that they wait for.
  RoutineHandle ends, fails, stopped;
  const auto await = [](RoutineHandle* handle, std::string name, std::string* story) -> Routine {
    co_await NextFrame();
    co_await *handle;
    *story += name;
  };
  _scheduler.Start(await(&ends, "after end ", &_story));
  _scheduler.Start(await(&fails, "after failure ", &_story));
  const auto ended = _scheduler.Start(await(&stopped, "after stop ", &_story));
  Frame(1, [&] {
    ends = _scheduler.Start(Count("a", 1));
    fails = _scheduler.Start(fail());
    stopped = _scheduler.Start(Count("s", 9));
  });
  EXPECT_EQ(Story(), "a0s0|");
  Frame();
  EXPECT_EQ(Story(), "a.after end after failure s1|");
  EXPECT_EQ(logged, "runtime_error: broken");
  stopped.Stop();
  EXPECT_EQ(Story(), "");  // routines never resume inside Stop
  Frame();
  EXPECT_EQ(Story(), "after stop |");
  EXPECT_FALSE(ended.IsRunning());
}

TEST_F(RoutineTest, ExceptionsReachTheParentOrElseTheLog) {
  const auto fail = [](std::string text) -> Routine {
    co_await WaitUntil([] { return true; });
    throw std::runtime_error(text);
  };
  const auto parent = [](decltype(fail) fail, std::string* story) -> Routine {
    try {
      Routine nested = fail("caught");
      co_await nested;
    } catch (const std::exception& error) {
      *story += error.what();
    }
    co_await WaitWhile([frame = 0]() mutable {
      if (frame++ == 1) throw std::runtime_error("condition");
      return true;
    });
  };
  std::string logged;
  const auto log = Log::Listen([&](auto message, auto, LogType type) {
    if (type == LogType::Exception) logged += message;
  });
  const auto handle = _scheduler.Start(parent(fail, &_story));
  _scheduler.Start(Count("a", 1));
  Frame();
  EXPECT_EQ(Story(), "caughta0a.|");
  EXPECT_EQ(logged, "runtime_error: condition");
  EXPECT_FALSE(handle.IsRunning());
}

TEST_F(RoutineTest, ARoutineThatStopsItselfEndsAtItsNextWait) {
  RoutineHandle self;
  const auto stopItself = [](RoutineHandle* self, std::string* story) -> Routine {
    co_await NextFrame();
    self->Stop();
    *story += "still here ";
    co_await WaitUntil([] { return true; });
    *story += "never";
  };
  self = _scheduler.Start(stopItself(&self, &_story));
  Frame();
  Frame();
  EXPECT_EQ(Story(), "still here ||");
  EXPECT_FALSE(self.IsRunning());

  // The condition of a wait may also stop its routine.
  const auto stopAtOnce = [](RoutineHandle* self, std::string* story) -> Routine {
    co_await NextFrame();
    co_await WaitUntil([self] {
      self->Stop();
      return true;
    });
    *story += "never";
  };
  self = _scheduler.Start(stopAtOnce(&self, &_story));
  RoutineHandle later;
  later = _scheduler.Start(Await("never", WaitUntil([&, text = std::string(99, 'x')] {
                                   later.Stop();
                                   return text.empty();
                                 })));
  Frame();
  Frame();
  EXPECT_EQ(Story(), "||");
  EXPECT_FALSE(self.IsRunning() || later.IsRunning());
}

TEST_F(RoutineTest, StoppedRoutinesFreeTheirMemory) {
  const auto held = std::make_shared<int>(1);
  const auto hold = [](std::shared_ptr<int> held) -> Routine {
    Routine nested = [](std::shared_ptr<int> held) -> Routine {
      co_await WaitSeconds(*held * 100.0);
    }(held);
    co_await nested;
  };
  auto owner = std::make_unique<RoutineOwner>();
  const auto first = _scheduler.Start(hold(held), owner.get());
  const auto second = _scheduler.Start(hold(held), owner.get());
  _scheduler.Start(hold(held), owner.get());
  EXPECT_EQ(held.use_count(), 7);
  second.Stop();
  EXPECT_EQ(held.use_count(), 5);
  owner->StopRoutines();
  EXPECT_EQ(held.use_count(), 1);
  EXPECT_FALSE(first.IsRunning());

  // A routine may destroy its own owner.
  const auto drop = [](std::unique_ptr<RoutineOwner>* owner, std::string* story) -> Routine {
    co_await NextFrame();
    owner->reset();
    *story += "alone ";
    co_await NextFrame();
    *story += "never";
  };
  _scheduler.Start(drop(&owner, &_story), owner.get());
  Frame();
  Frame();
  EXPECT_EQ(Story(), "alone ||");
}

TEST_F(RoutineTest, ARoutineEndsWithItsObject) {
  struct Lamp : Base::Living {
    Routine Glow() {
      const int* const state = &State;
      co_await WaitUntil([state] { return *state > 1; });
      ADD_FAILURE() << "the lamp was destroyed, so its routine must not resume";
    }
    int State = 1;
  };
  auto lamp = std::make_unique<Lamp>();
  const auto watch = [](Lamp* watched, std::string* story) -> Routine {
    Routine glow = watched->Glow();
    try {
      co_await glow;
    } catch (const MissingReference&) {
      *story += "dark";
    }
  };
  const RoutineHandle watching = _scheduler.Start(watch(lamp.get(), &_story));
  Frame();
  EXPECT_EQ(_scheduler.CountLost(), 0);
  lamp = nullptr;
  EXPECT_EQ(_scheduler.CountLost(), 1);
  Frame();
  EXPECT_EQ(Story(), "|dark|");
  EXPECT_FALSE(watching.IsRunning());
}

TEST_F(RoutineTest, FinallyRunsHoweverARoutineEnds) {
  struct Blocker : Base::Living {
    void Unblock() { --Count; }
    int Count = 0;
  };
  const auto block = [](Finally, std::shared_ptr<int> frames) -> Routine {
    for (int i = 0; i < *frames; ++i)
      co_await NextFrame();
    if (*frames == 0) throw std::runtime_error("no time");
  };
  auto blocker = std::make_unique<Blocker>();
  const auto start = [&](int frames) {
    ++blocker->Count;
    return block(Finally({blocker.get(), &Blocker::Unblock}), std::make_shared<int>(frames));
  };
  { const Routine neverStarted = start(1); }
  EXPECT_EQ(blocker->Count, 0);
  _scheduler.Start(start(1));
  const RoutineHandle stopped = _scheduler.Start(start(100));
  EXPECT_EQ(blocker->Count, 2);
  Frame();
  EXPECT_EQ(blocker->Count, 1);
  stopped.Stop();
  EXPECT_EQ(blocker->Count, 0);

  std::string logged;
  const auto log = Log::Listen([&](auto message, auto, LogType) { logged += message; });
  _scheduler.Start(start(0));
  EXPECT_EQ(logged, "runtime_error: no time");
  EXPECT_EQ(blocker->Count, 0);
  _scheduler.Start(start(1));
  blocker = nullptr;
  Frame();
}

TEST_F(RoutineTest, HandlesOutliveTheScheduler) {
  const auto held = std::make_shared<int>(1);
  RoutineOwner owner;
  RoutineHandle handle;
  {
    RoutineScheduler scheduler(_time);
    handle = scheduler.Start([](std::shared_ptr<int>) -> Routine { co_await WaitSeconds(5); }(held),
                             &owner);
    EXPECT_TRUE(handle.IsRunning());
  }
  EXPECT_FALSE(handle.IsRunning());
  EXPECT_EQ(held.use_count(), 1);
  handle.Stop();
}

TEST_F(RoutineTest, AnAwaitedOperationIsKeptAlive) {
  struct Loading : AsyncOperation {
    using AsyncOperation::Complete;
  };
  auto loading = std::make_shared<Loading>();
  Loading* const kept = loading.get();
  const auto await = [](std::shared_ptr<Loading>* loading, std::string* story) -> Routine {
    co_await *loading;
    *story += "loaded ";
  };
  _scheduler.Start(await(&loading, &_story));
  loading.reset();
  Frame();
  kept->Complete();
  Frame();
  EXPECT_EQ(Story(), "|loaded |");
}

// Records what happens in a frame, and runs routines.
struct Storyteller : Component {
  void OnFirstFrame() override { StartRoutine(Tell("first ")); }
  void OnUpdate() override { Story += "update "; }
  void OnLateUpdate() override { Story += "late "; }

  Routine Tell(std::string name) {
    Story += name;
    for (;;) {
      co_await NextFrame();
      Story += "routine ";
      co_await EndOfFrame();
      Story += "end ";
    }
  }

  std::string Story;
};

TEST(ComponentRoutineTest, RoutinesRunWhileTheirObjectIsActive) {
  Runtime runtime;
  GameObject& object = GameObject::Create("object");
  auto& teller = object.Add<Storyteller>();
  runtime.Step(1);
  EXPECT_EQ(std::exchange(teller.Story, {}), "first update late ");
  runtime.Step(1);
  EXPECT_EQ(std::exchange(teller.Story, {}), "update routine late end ");
  teller.SetEnabled(false);
  runtime.Step(1);
  EXPECT_EQ(std::exchange(teller.Story, {}), "routine end ");
  object.SetActive(false);
  EXPECT_FALSE(teller.StartRoutine(teller.Tell("never ")));
  object.SetActive(true);
  runtime.Step(1);
  EXPECT_EQ(teller.Story, "");

  const RoutineHandle last = teller.StartRoutine(teller.Tell("last "));
  Destroy(&object);
  EXPECT_TRUE(last.IsRunning());
  runtime.Step(1);
  EXPECT_FALSE(last.IsRunning());
}

}  // namespace
}  // namespace Platform
