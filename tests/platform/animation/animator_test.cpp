#include "platform/animation/animator.h"

#include <gtest/gtest.h>

#include "platform/device/log.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/frame/runtime.h"
#include "platform/scene/game_object.h"
#include "platform/scene/transform.h"

namespace Platform {
namespace {

using Cause = AnimatorRule::Cause;

// Records the clip events that it receives, with the number of the frame.
class Actor : public Component {
 public:
  void OnMoved() { Note("moved"); }
  void OnUnblocked() { Note("unblocked"); }
  void OnEnded() { Note("ended"); }
  void OnNamed(const std::string& name) { Note(name); }
  void OnAnimationApplied() override { _applied = _position; }

  void Describe(Fields& fields) override {
    Component::Describe(fields);
    fields(FIELDS(_moveTrigger));
    fields.Animated("_position", _position);
    fields.Call("OnMoved", &Actor::OnMoved);
    fields.Call("OnUnblocked", &Actor::OnUnblocked);
    fields.Call("OnEnded", &Actor::OnEnded);
    fields.Call("OnNamed", &Actor::OnNamed);
    fields.Cue(
        {.Trigger = "_moveTrigger", .Events = {"OnUnblocked", "OnMoved"}, .Progress = "_position"});
    fields.Cue({.Trigger = "Deaths", .Events = {"OnEnded"}});
  }

  std::string _moveTrigger;
  float _position = 0;
  float _applied = 0;
  std::string _notes;

 private:
  void Note(const std::string& what) {
    const int64_t frame = Runtime::Current().Time().FrameCount;
    _notes += std::to_string(frame) + " " + what + " at " + std::to_string(_applied).substr(0, 4);
    _notes += "; ";
  }
};

class Listener : public Component {
 public:
  void OnAnyEnd(const std::string& trigger) { _ended += trigger + ";"; }
  void Describe(Fields& fields) override {
    Component::Describe(fields);
    fields(FIELDS(_animator, _more));
    fields.Call("OnAnyEnd", &Listener::OnAnyEnd);
    fields.Cue({.On = AnimationCue::Cause::AnyTrigger, .Events = {"OnAnyEnd"}});
  }
  Handle<Animator> _animator;
  std::vector<Handle<Animator>> _more;
  std::string _ended;
};

const Registered<Actor> registered;

AnimationClip Moving(std::string name, std::vector<ClipEvent> events) {
  return {.Name = std::move(name),
          .Duration = 0.2F,
          .Tracks = {{.Component = "Actor",
                      .Field = "_position",
                      .Values = Curve::Linear(0, 0, 0.2F, 1)}},
          .Events = std::move(events)};
}

class AnimatorTest : public testing::Test {
 protected:
  AnimatorTest() {
    _log = Log::Listen([this](std::string_view message, std::string_view, LogType) {
      _messages += std::string(message) + "\n";
    });
  }
  // Runs frames of 0.1 seconds. Changes made before this call take effect in the first frame.
  void Step(int frames = 1) {
    for (int i = 0; i < frames; ++i)
      _runtime.Step(0.1);
  }

  Runtime _runtime;
  GameObject& _object = GameObject::Create("hero");
  Animator& _animator = _object.Add<Animator>();
  Actor& _actor = _object.Add<Actor>();
  std::string _messages;
  Subscription _log;
};

TEST_F(AnimatorTest, AClipRaisesOneEventAFrame) {
  _animator.SetTable({.Clips = {Moving("move", {{.Time = 0.2F, .Operation = "OnMoved"},
                                                {.Time = 0.2F, .Operation = "OnEnded"},
                                                {.Time = 0.1F, .Operation = "OnUnblocked"}})},
                      .Rules = {{.Name = "Move", .Clip = "move"}}});
  int ends = 0;
  _animator.SetTrigger("Move", [&] { ++ends; });
  EXPECT_EQ(_actor._notes, "");
  Step(4);
  EXPECT_EQ(ends, 0);
  EXPECT_EQ(_actor._notes, "2 unblocked at 0.50; 3 moved at 1.00; 4 ended at 1.00; ");
  Step(5);
  EXPECT_EQ(ends, 1);
  EXPECT_FALSE(_animator.CurrentClip());
  EXPECT_EQ(_messages, "");
}

TEST_F(AnimatorTest, ClipsRunAtTheSameTimeAndCanRestart) {
  _animator.SetTable(
      {.Clips = {Moving("move", {{.Time = 0.2F, .Operation = "OnMoved"}}),
                 {.Name = "shake",
                  .Duration = 0.1F,
                  .Events = {{.Time = 0.1F, .Operation = "OnEnded"}}}},
       .Rules = {{.Name = "Move", .Clip = "move"}, {.Name = "Shake", .Clip = "shake"}}});
  _animator.SetTrigger("Move");
  Step(2);
  _animator.SetTrigger("Move");
  _animator.SetTrigger("Shake");
  Step(6);
  EXPECT_EQ(_actor._notes, "4 ended at 0.50; 5 moved at 1.00; ");

  _animator.SetTrigger("Move");
  _animator.ResetTrigger("Move");
  Step(6);
  EXPECT_EQ(_actor._notes, "4 ended at 0.50; 5 moved at 1.00; ");
}

TEST_F(AnimatorTest, LoopsPlayUntilARuleEndsThem) {
  AnimationClip loop = Moving("loop", {{.Time = 0, .Operation = "OnMoved"}});
  loop.IsLooping = true;
  _animator.SetTable(
      {.Clips = {loop, {.Name = "burst", .Events = {{.Operation = "OnEnded"}}}, {.Name = "rest"}},
       .Rules = {{.On = Cause::Start, .Clip = "loop"},
                 {.Name = "LoopEnd", .Clip = "burst", .Stops = {"loop"}},
                 {.On = Cause::End, .Name = "burst", .Clip = "rest"}}});
  Step(6);
  EXPECT_EQ(_actor._notes, "2 moved at 0.50; 3 moved at 0.00; 5 moved at 0.00; ");
  _actor._notes.clear();
  _animator.SetTrigger("LoopEnd");
  Step(2);
  EXPECT_EQ(_actor._notes.substr(0, 7), "8 ended");
  EXPECT_EQ(_animator.NextClip().Clip->Name, "rest");
  Step(1);
  EXPECT_EQ(_animator.CurrentClip().Clip->Name, "rest");
  Step(5);
  EXPECT_FALSE(_animator.CurrentClip());
}

TEST_F(AnimatorTest, ParametersStartClipsAndSetTheirSpeed) {
  AnimationClip clip = Moving("die", {{.Time = 0.2F, .Operation = "OnMoved"}});
  clip.SpeedParameter = "Speed";
  _animator.SetTable(
      {.Clips = {clip}, .Rules = {{.On = Cause::Greater, .Name = "Deaths", .Clip = "die"}}});
  _animator.SetFloat("Speed", 2);
  _animator.SetInteger("Deaths", 1);
  Step(2);
  EXPECT_EQ(_actor._notes, "2 moved at 1.00; ");
  _animator.SetFloat("Speed", -1);
  _animator.SetInteger("Deaths", 2);
  _animator.SetInteger("Deaths", 1);  // back at the old value before the animator checks it
  Step(3);
  EXPECT_EQ(_actor._notes, "2 moved at 1.00; ");
  _animator.SetInteger(Animator::Hash("Deaths"), 2);
  Step(2);
  EXPECT_FLOAT_EQ(_actor._position, 0.5F);
  EXPECT_EQ(_animator.GetInteger("Deaths"), 2);
}

TEST_F(AnimatorTest, DisablingAnAnimatorDropsItsClipsAndParameters) {
  _animator.SetTable({.Clips = {Moving("move", {{.Time = 0.1F, .Operation = "OnMoved"}})},
                      .Rules = {{.Name = "Move", .Clip = "move"}}});
  int ends = 0;
  _animator.SetTrigger("Move", [&] { ++ends; });
  _animator.SetBool("Open", true);
  Step(1);
  _object.SetActive(false);
  _animator.SetBool("Open", true);
  _animator.SetTrigger("Move");
  _object.SetActive(true);
  Step(5);
  EXPECT_FALSE(_animator.GetBool("Open"));
  EXPECT_EQ(_actor._notes, "");
  EXPECT_EQ(ends, 0);
}

// A menu that is hidden while it moves would otherwise stay outside of the screen.
TEST_F(AnimatorTest, DisablingAnAnimatorJumpsToTheEndOfItsClips) {
  AnimationClip move = Moving("move", {{.Time = 0.2F, .Operation = "OnMoved"}});
  move.Tracks.push_back(
      {.Component = "GameObject", .Field = "active", .Values = Curve::Linear(0, 1, 0.2F, 1)});
  AnimationClip loop = Moving("loop", {});
  loop.IsLooping = true;
  _animator.SetTable({.Clips = {move, loop}, .Rules = {{.Name = "Move", .Clip = "move"}}});
  const auto placeAfterwards = [this] {
    Step(2);
    _object.SetActive(false);
    EXPECT_FALSE(_object.IsActive());
    const float position = _actor._position;
    _object.SetActive(true);
    Step();
    return position;
  };
  _animator.SetTrigger("Move");
  EXPECT_EQ(placeAfterwards(), 1);
  EXPECT_EQ(_actor._notes, "");
  _animator.Play("loop");
  EXPECT_FLOAT_EQ(placeAfterwards(), 0.5F);
  _animator.Hold("move", 0.25F);
  EXPECT_FLOAT_EQ(placeAfterwards(), 0.25F);
}

TEST_F(AnimatorTest, ATriggerWithoutAClipRaisesTheCuedEvents) {
  Listener& listener = GameObject::Create("screen").Add<Listener>();
  _object.SetParent(&listener.Object());
  EXPECT_EQ(_actor._moveTrigger, "Actor._moveTrigger");
  for (int i = 0; i < 2; ++i) {
    _animator.SetTrigger(_actor._moveTrigger);
    Step(5);
  }
  EXPECT_EQ(_actor._notes,
            "2 unblocked at 1.00; 3 moved at 1.00; 7 unblocked at 1.00; 8 moved at 1.00; ");
  EXPECT_EQ(listener._ended, "Actor._moveTrigger;Actor._moveTrigger;");
  EXPECT_EQ(_messages, "The animator of \"hero\" has no clip for \"Actor._moveTrigger\"\n");

  _actor._notes.clear();
  _animator.SetInteger("Deaths", 1);
  _animator.SetFloat("Speed", 3);
  Step(5);
  EXPECT_EQ(_actor._notes, "12 ended at 1.00; ");

  // The listener refers to another animator now.
  listener._animator = &GameObject::Create("other").Add<Animator>();
  int ends = 0;
  _animator.SetTrigger("Unknown", [&] { ++ends; });
  Step(5);
  EXPECT_EQ(ends, 1);
  EXPECT_EQ(listener._ended, "Actor._moveTrigger;Actor._moveTrigger;");

  // The animator's ancestors may change, as those of pooled views do.
  Animator& view = GameObject::Create("view").Add<Animator>();
  std::string told;
  for (const char* const name : {"none", "one", "other"}) {
    Actor* const around = *name == 'n' ? nullptr : &GameObject::Create(name).Add<Actor>();
    view.Object().SetParent(around ? &around->Object() : nullptr);
    view.SetTrigger("Deaths");
    Step(4);
    told += around && !around->_notes.empty() ? name : "";
  }
  EXPECT_EQ(told, "oneother");
}

TEST_F(AnimatorTest, CuedEventsReachComponentsThatReferToTheAnimator) {
  GameObject& screen = GameObject::Create("screen");
  Listener& one = GameObject::Create("one", &screen).Add<Listener>();
  Listener& many = GameObject::Create("many", &screen).Add<Listener>();
  GameObject::Create("none", &screen).Add<Listener>();
  _object.SetParent(&screen);
  one._animator = &_animator;
  many._more = {nullptr, &_animator};
  _animator.SetTrigger("Open");
  Step(4);
  EXPECT_EQ(one._ended, "Open;");
  EXPECT_EQ(many._ended, "Open;");
  EXPECT_EQ(screen.FindChild("none")->Get<Listener>()->_ended, "");
}

TEST_F(AnimatorTest, EventsGoToTheNearestReceiverAbove) {
  Actor& far = GameObject::Create("screen").Add<Actor>();
  _object.SetParent(&far.Object());
  Listener& near = _object.Add<Listener>();
  Animator& animator = GameObject::Create("icon", &_object).Add<Animator>();
  animator.SetTable(
      {.Clips = {{.Name = "fly",
                  .Events = {{.Operation = "OnMoved"},
                             {.Operation = "OnAnyEnd", .Argument = "fly", .Receiver = "Listener"},
                             {.Operation = "OnMoved", .Receiver = "Listener"}}}},
       .Rules = {{.On = Cause::Start, .Clip = "fly"}}});
  Step(5);
  EXPECT_EQ(_actor._notes, "2 moved at 0.00; ");
  EXPECT_EQ(far._notes, "");
  EXPECT_EQ(near._ended, "fly;");
  EXPECT_EQ(_messages,
            "Clip \"fly\" of \"icon\" calls Listener.OnMoved, but no component there has this "
            "operation\n");
}

TEST_F(AnimatorTest, JumpsAndHolds) {
  AnimationClip progress = Moving("progress", {});
  progress.Layer = 1;
  _animator.SetTable({.Clips = {Moving("intro", {{.Time = 0.1F, .Operation = "OnUnblocked"},
                                                 {.Time = 0.15F, .Operation = "OnEnded"}}),
                                progress},
                      .Rules = {{.On = Cause::Start, .Clip = "intro"}},
                      .Layers = {"base", "progress"}});
  _animator.AddEvent("intro", {.Time = 0, .Operation = "OnNamed", .Argument = "entry"});
  Step(2);
  EXPECT_EQ(_actor._notes, "2 entry at 0.50; ");
  _animator.Play(_animator.CurrentClip().Clip->Name, 1);
  _animator.Update(0);
  EXPECT_EQ(_actor._position, 1);
  Step(5);
  EXPECT_EQ(_actor._notes, "2 entry at 0.50; 4 ended at 1.00; ");

  const int layer = _animator.LayerIndex("progress");
  _animator.Hold("progress", 0.25F);
  Step(5);
  EXPECT_FLOAT_EQ(_actor._position, 0.25F);
  EXPECT_FLOAT_EQ(_animator.CurrentClip(layer).NormalizedTime, 0.25F);
  _animator.SetLayerWeight(layer, 0);
  Step(1);
  EXPECT_NE(_actor._position, 0.25F);
  _animator.Rebind();
  EXPECT_EQ(_animator.LayerIndex("nowhere"), -1);
}

TEST_F(AnimatorTest, LeftIsRaisedWhenTheNextClipPlays) {
  AnimationClip next = Moving("next", {});
  next.Duration = 10;
  _animator.SetTable({.Clips = {Moving("first", {}), Moving("other", {}), next},
                      .Rules = {{.Name = "First", .Clip = "first"},
                                {.Name = "Other", .Clip = "other", .Stops = {"first"}},
                                {.On = Cause::End, .Name = "other", .Clip = "next"}}});
  std::string left;
  _animator.Left().Add([&](const AnimationClip& clip) {
    const std::string current(_animator.CurrentClip().Clip->Name);
    left += clip.Name + " for " + current + "; ";
    if (current == "next") _animator.Play("next", 1);
    _animator.Update(0);
  });
  _animator.SetTrigger("First");
  Step();
  _animator.SetTrigger("Other");
  Step();
  EXPECT_EQ(left, "first for other; ");
  Step(3);
  EXPECT_EQ(left, "first for other; other for next; ");
  EXPECT_EQ(_actor._position, 1);
}

TEST_F(AnimatorTest, FaultyClipsAreReportedOnce) {
  _animator.SetTable(
      {.Clips = {{.Name = "bad",
                  .Duration = NAN,
                  .Tracks = {{.Object = "Icon", .Component = "Actor", .Field = "_position"},
                             {.Component = "Actor", .Field = "_nowhere"}},
                  .Events = {{.Operation = "OnNothing"}, {.Operation = "OnMoved"}}}},
       .Rules = {{.Name = "Go", .Clip = "bad"}, {.Name = "Go", .Clip = "none"}}});
  for (int i = 0; i < 2; ++i) {
    _animator.SetTrigger("Go");
    Step(5);
  }
  EXPECT_EQ(_actor._notes, "3 moved at 0.00; 8 moved at 0.00; ");
  EXPECT_EQ(
      _messages,
      "Clip \"bad\" of \"hero\" has a time that is not finite\n"
      "Clip \"bad\" of \"hero\" animates \"Icon\" Actor._position, which doesn't exist\n"
      "Clip \"bad\" of \"hero\" animates \"\" Actor._nowhere, which doesn't exist\n"
      "The animator of \"hero\" has no clip \"none\" that \"Go\" starts\n"
      "Clip \"bad\" of \"hero\" calls OnNothing, but no component there has this operation\n");
}

// A clip has two events at the same time. A routine waits for the first one, and the second one
// returns the view to its pool, as in a battle.
TEST_F(AnimatorTest, AWaitingRoutineResumesBeforeTheNextEvent) {
  _animator.SetTable({.Clips = {{.Name = "destroy",
                                 .Events = {{.Operation = "OnUnblocked"}, {.Operation = "Pool"}}}},
                      .Rules = {{.Name = "Destroy", .Clip = "destroy"}}});
  struct View : Component {
    void Pool() { Object().SetActive(false); }
    Routine WaitForActor(Actor* actor, std::string* steps) {
      co_await NextFrame();
      while (actor->_notes.empty())
        co_await NextFrame();
      *steps += Object().IsActive() ? "went on" : "too late";
    }
    void Describe(Fields& fields) override {
      Component::Describe(fields);
      fields.Call("Pool", &View::Pool);
    }
  };
  View& view = _object.Add<View>();
  std::string steps;
  view.StartRoutine(view.WaitForActor(&_actor, &steps));
  _animator.SetTrigger("Destroy");
  Step(5);
  EXPECT_EQ(steps, "went on");
  EXPECT_FALSE(_object.IsActive());
}

TEST_F(AnimatorTest, CopiesPlayTheirOwnClips) {
  _animator.SetTable({.Clips = {Moving("move", {{.Time = 0.2F, .Operation = "OnMoved"}})},
                      .Rules = {{.Name = "Move", .Clip = "move"}}});
  _object.SetActive(false);
  GameObject& copy = Copy(_object);
  copy.SetActive(true);
  copy.Get<Animator>()->SetTrigger("Move");
  Step(1);
  Destroy(&_object);
  Step(5);
  EXPECT_EQ(copy.Get<Actor>()->_notes, "3 moved at 1.00; ");
}

}  // namespace
}  // namespace Platform
