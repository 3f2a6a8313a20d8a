#include "platform/animation/tween.h"

#include <gtest/gtest.h>

#include "platform/animation/tween_animation.h"
#include "platform/animation/tweens.h"
#include "platform/content/content.h"
#include "platform/frame/runtime.h"
#include "platform/scene/game_object.h"
#include "platform/scene/transform.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/rect_transform.h"

namespace Platform {
namespace {

class TweenTest : public testing::Test {
 protected:
  void Step(int frames, double seconds = 0.1) {
    for (int i = 0; i < frames; ++i)
      _runtime.Step(seconds);
  }
  template <class T>
  static Tween Lead(T& value, std::type_identity_t<T> end, float seconds) {
    return Tween::To([&value] { return value; }, [&value](T to) { value = to; }, end, seconds)
        .SetEase(Ease::Linear);
  }
  Tween::Action Note(std::string text) {
    return [this, text] { _notes += text; };
  }

  Runtime _runtime;
  std::string _notes;
};

TEST_F(TweenTest, ChangesValuesOfAnyType) {
  float number = 1;
  uint32_t count = 4'000'000'000;
  Color color{0, 0, 0, 0};
  Lead(number, 3, 1);
  Lead(count, 0, 1);
  Lead(color, {1, 1, 1, 1}, 1);
  Transform& transform = GameObject::Create("box").Transform();
  Tween::Property(transform, &Transform::LocalScale, &Transform::SetLocalScale, {3, 3, 3}, 1)
      .SetEase(Curve::Linear());
  Step(5);
  EXPECT_FLOAT_EQ(number, 2);
  EXPECT_EQ(count, 2'000'000'000);
  EXPECT_FLOAT_EQ(color.G, 0.5F);
  EXPECT_FLOAT_EQ(transform.LocalScale().Y, 2);
  Step(5);
  EXPECT_EQ(number, 3);
  EXPECT_EQ(count, 0);
  EXPECT_EQ(transform.LocalScale(), Vector3(3, 3, 3));
}

TEST_F(TweenTest, CallbacksRunInOrder) {
  float value = 0;
  Tween tween = Lead(value, 1, 0.2F)
                    .SetDelay(0.15F)
                    .SetLoops(2)
                    .OnStart(Note("start "))
                    .OnUpdate(Note("."))
                    .OnComplete(Note("complete"));
  Step(1);
  EXPECT_EQ(_notes, "");
  value = 0.5F;  // the tween starts from this value, which it reads after the delay
  Step(1);
  EXPECT_FLOAT_EQ(value, 0.625F);
  EXPECT_TRUE(tween.IsPlaying());
  Step(9);
  EXPECT_EQ(_notes, "start .....complete");
  EXPECT_FALSE(tween.IsPlaying());

  _notes.clear();
  tween.OnStart({}).OnUpdate({}).SetLoops(1).Restart();
  Step(1);
  EXPECT_EQ(_notes, "");
  Step(3);
  EXPECT_EQ(_notes, "complete");
}

TEST_F(TweenTest, TweensCanBeCompletedAndKilled) {
  float first = 0;
  float second = 0;
  Tween completed = Lead(first, 1, 1).OnComplete(Note("first"));
  Tween killed = Lead(second, 1, 1).OnComplete(Note("second"));
  Step(5);
  completed.Complete();
  completed.Complete();
  killed.Kill();
  EXPECT_EQ(_notes, "first");
  EXPECT_EQ(first, 1);
  EXPECT_FLOAT_EQ(second, 0.5F);
  EXPECT_FALSE(killed);
  killed.Play();
  Step(10);
  EXPECT_FLOAT_EQ(second, 0.5F);

  _notes.clear();
  Tween impatient = Lead(second, 1, 1).OnComplete(Note("done"));
  impatient.OnUpdate([&] {
    _notes += "updated ";
    impatient.Complete();
  });
  Step(3);
  EXPECT_EQ(second, 1);
  EXPECT_EQ(_notes, "updated done");
}

TEST_F(TweenTest, TweensWithoutDurationEndInTheirFirstStep) {
  for (const float seconds : {0.0F, -1.0F, NAN, 1e-40F}) {
    float value = 0;
    Tween tween = Lead(value, 1, seconds).SetDelay(seconds);
    Step(1);
    EXPECT_FALSE(tween.IsPlaying()) << seconds;
    tween.ChangeValues(2.0F, 3.0F, seconds).Play();
    Step(1);
    EXPECT_EQ(value, 3) << seconds;
    tween.Kill();
  }
}

// The same tween first raises the value and then lowers it again.
TEST_F(TweenTest, NewValuesCanBeSetOnCompletion) {
  struct Bump : Base::Living {
    float Scale = 1;
    int Backs = 0;
    Tween Move;
    void Back() {
      ++Backs;
      Move.ChangeValues(2.0F, 1.0F, 0.2F).OnComplete({}).Play();
    }
  } bump;
  bump.Move = Lead(bump.Scale, 2, 0.2F).OnComplete({&bump, &Bump::Back});
  Step(2);
  EXPECT_EQ(bump.Scale, 2);
  EXPECT_TRUE(bump.Move.IsPlaying());
  Step(1);
  EXPECT_FLOAT_EQ(bump.Scale, 1.5F);
  Step(5);
  EXPECT_EQ(bump.Scale, 1);
  EXPECT_EQ(bump.Backs, 1);
  EXPECT_THROW(bump.Move.ChangeValues(1, 2), std::invalid_argument);
}

TEST_F(TweenTest, TweensStepInTheOrderOfTheirCreation) {
  float values[3] = {};
  Tween old = Lead(values[0], 1, 0.1F).OnComplete(Note("a"));
  Step(2);
  Lead(values[1], 1, 0.2F).OnComplete(Note("b"));
  Lead(values[2], 1, 0.2F).OnComplete(Note("c"));
  old.ChangeValues(0.0F, 1.0F, 0.2F).Play();
  Step(2);
  EXPECT_EQ(_notes, "aabc");
}

TEST_F(TweenTest, ATweenEndsWithItsTargetOrOwner) {
  GameObject& box = GameObject::Create("box");
  Transform& transform = box.Transform();
  const auto move = [&] {
    return Tween::Property(transform, &Transform::LocalRotation, &Transform::SetLocalRotation, 90,
                           1)
        .OnComplete(Note("complete"));
  };
  move();
  box.SetActive(false);
  Step(10);
  EXPECT_EQ(transform.LocalRotation(), 90);
  EXPECT_EQ(_notes, "complete");

  Tween::KillAllOf(transform);
  const Tween killed = move();
  Tween::KillAllOf(transform);
  EXPECT_FALSE(killed);
  const Tween orphan = move();
  Destroy(&box);
  Step(1);
  EXPECT_FALSE(orphan.IsPlaying());
  Step(20);
  EXPECT_EQ(_notes, "complete");

  // A tween also ends if only its owner or only its target is destroyed.
  GameObject& owner = GameObject::Create("owner");
  GameObject& target = GameObject::Create("target");
  const Tween first = Tweens::ScaleX(target.Transform(), 2, 1).SetOwner(owner);
  const Tween second = Tweens::ScaleX(owner.Transform(), 2, 1).SetOwner(target);
  Destroy(&target);
  Step(3);
  EXPECT_FALSE(first);
  EXPECT_FALSE(second);
}

TEST_F(TweenTest, SupportsLoopsRelativeEndsAndUnscaledTime) {
  float swing = 0;
  float walk = 0;
  float jump = 5;
  float real = 0;
  Lead(swing, 1, 0.2F).SetLoops(Tween::kEndless, Tween::Loop::Return);
  Lead(walk, 1, 0.2F).SetLoops(3, Tween::Loop::Increment);
  Lead(jump, 2, 0.2F).SetRelative();
  Step(3);
  EXPECT_FLOAT_EQ(swing, 0.5F);
  EXPECT_FLOAT_EQ(walk, 1.5F);
  EXPECT_EQ(jump, 7);
  _runtime.SetTimeScale(0);
  Lead(real, 1, 0.2F).SetUnscaled();
  Step(10);
  EXPECT_FLOAT_EQ(walk, 1.5F);
  EXPECT_EQ(real, 1);
  _runtime.SetTimeScale(1);
  Step(5);
  EXPECT_EQ(walk, 3);
}

TEST_F(TweenTest, SequencesPlayTheirTweensAndCalls) {
  float first = 0;
  float second = 0;
  TweenSequence sequence;
  sequence.Append(Lead(first, 1, 0.2F).OnComplete(Note("first ")))
      .InsertCall(0.3F, Note("call "))
      .Append(Lead(second, 1, 0.2F))
      .Insert(0.1F, Lead(second, -1, 0.1F).OnComplete(Note("inserted ")))
      .OnComplete(Note("end"));
  Step(1);
  EXPECT_FLOAT_EQ(first, 0.5F);
  EXPECT_NEAR(second, 0, 1e-6);
  Step(3);
  EXPECT_NEAR(second, 0, 1e-6);
  Step(2);
  EXPECT_EQ(second, 1);
  EXPECT_EQ(_notes, "first inserted call end");

  sequence.Restart();
  sequence.Complete();
  EXPECT_EQ(_notes, "first inserted call endfirst inserted call end");
}

// Several tweens may change the same vector, each on another axis.
TEST_F(TweenTest, CommonTweensChangeTheirProperties) {
  struct Picture : Component {
    Platform::Color Color() const { return _color; }
    void SetColor(const Platform::Color& color) { _color = color; }
    Platform::Color _color;
  };
  GameObject& panel = GameObject::Create("panel");
  RectTransform& rectangle = panel.Add<RectTransform>();
  CanvasGroup& group = panel.Add<CanvasGroup>();
  Picture& picture = panel.Add<Picture>();
  Tweens::AnchoredX(rectangle, 100, 0.1F);
  Tweens::AnchoredY(rectangle, 50, 0.2F).SetEase(Ease::Linear);
  Tweens::ScaleY(rectangle, 0, 0.1F);
  Tweens::Size(rectangle, {10, 20}, 0.1F);
  Tweens::Alpha(group, 0, 0.1F);
  Tweens::Alpha(picture, 0.5F, 0.1F);
  Step(1);
  EXPECT_EQ(rectangle.AnchoredPosition(), (Vector2{100, 25}));
  EXPECT_EQ(rectangle.LocalScale(), Vector3(1, 0, 1));
  EXPECT_EQ(rectangle.Size(), (Vector2{10, 20}));
  EXPECT_EQ(group.Alpha(), 0);
  EXPECT_EQ(picture.Color(), (Color{1, 1, 1, 0.5F}));
  Tweens::Scale(rectangle, 2, 0.1F);
  Tweens::Color(picture, {0, 0, 0, 1}, 0.1F);
  Step(1);
  EXPECT_EQ(rectangle.LocalScale(), Vector3(2, 2, 2));
  EXPECT_EQ(picture.Color(), (Color{0, 0, 0, 1}));
}

TEST_F(TweenTest, AFailingTweenDoesNotStopOthers) {
  float value = 0;
  const Tween bad =
      Tween::To([] { return 0.0F; }, [](float) { throw std::runtime_error("broken"); }, 1, 1);
  Lead(value, 1, 0.3F);
  Step(3);
  EXPECT_FALSE(bad);
  EXPECT_EQ(value, 1);
  Lead(value, 5, 1);
  Tween::KillAll();
  Step(1);
  EXPECT_EQ(value, 1);
}

TEST_F(TweenTest, LayoutsCanDescribeTweens) {
  GameObject& panel = ReadObject(R"(object "Panel" {
    CanvasGroup { _alpha: 0.5 }
    TweenAnimation {
      _values: [{ Name: "alpha" } { Name: "localScale", End: 3 }]
      _delay: 0.2, _ease: Linear
    }
  })",
                                 "panel");
  auto& animation = *panel.Get<TweenAnimation>();
  auto& group = *panel.Get<CanvasGroup>();
  EXPECT_TRUE(animation.HasBegun());
  Step(2);
  EXPECT_EQ(group.Alpha(), 0.5F);
  Step(5);
  EXPECT_NEAR(group.Alpha(), 0.75F, 1e-5);
  EXPECT_NEAR(panel.Transform().Scale().X, 2, 1e-5);

  animation.SetDelay(0);
  animation.Restart();
  EXPECT_EQ(group.Alpha(), 0.5F) << "a restart begins at the start value, not at the current one";
  Step(10);
  EXPECT_FALSE(animation.IsPlaying());
  EXPECT_EQ(group.Alpha(), 1);

  group.SetAlpha(0);
  animation.Restart();
  Step(5);
  EXPECT_NEAR(group.Alpha(), 0.5F, 1e-5) << "a restart after a change begins at the new value";
  animation.PlayBackwards();
  Step(5);
  EXPECT_EQ(group.Alpha(), 0);
  EXPECT_EQ(panel.Transform().Scale().X, 1);
  animation.PlayForwards();
  Step(10);
  EXPECT_EQ(panel.Transform().Scale().X, 3);
}

}  // namespace
}  // namespace Platform
