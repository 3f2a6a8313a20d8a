// Performance tests for devices, with many moving objects at once.
#include <string>
#include <vector>

#include "app/contract/panel_behaviour.h"
#include "app/contract/panel_type.h"
#include "base/number_text.h"
#include "framework/core/kernel/application_behaviour.h"
#include "platform/animation/tweens.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/drop_down.h"
#include "platform/ui/graphic.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/text_field.h"

namespace Brannick::Development {
namespace {

using Platform::Tween;
using Platform::Tweens::LocalPosition;

// Shared by the tests so that their objects keep moving until they are destroyed.
void PlayEndlessly(Tween tween) {
  tween.SetLoops(Tween::kEndless);
}

class TestChangeColorTween final : public Platform::Component {
 public:
  void OnFirstFrame() override {
    // An object without a graphic simply gets no tween.
    if (auto* const picture = Object().Get<Platform::Graphic>()) {
      PlayEndlessly(Platform::Tweens::Color(*picture, {1, 0, 0, 1}, 1));
    }
  }
};

class TestMoveTween : public Platform::Component {
 public:
  void OnFirstFrame() override {
    // Relative, so the vector is an offset from where the object is at its first frame. A copy
    // that OnClickPlay puts at x = 200 heads for x = 500.
    PlayEndlessly(LocalPosition(Object().Transform(), {300, 0, 0}, 1).SetRelative());
  }
};

// Runs three tweens at once on one transform. Each changes a different property, so they don't
// overwrite each other.
class TestMoveRotateScaleTween final : public TestMoveTween {
 public:
  void OnFirstFrame() override {
    // The base class starts the movement; without this call the object would only rotate and
    // scale.
    TestMoveTween::OnFirstFrame();
    Platform::Transform& transform = Object().Transform();
    PlayEndlessly(Tween::Property(transform, &Platform::Transform::LocalRotation,
                                  &Platform::Transform::SetLocalRotation, 360, 1));
    PlayEndlessly(Platform::Tweens::Scale(transform, Platform::Vector3{2, 2, 2}, 1).SetRelative());
  }
};

// Lets the developer choose a test and a number of copies. Setup fills the drop-down from
// `_tests`, and OnClickPlay uses the selected index to find the original again.
class TestsPanel : public PanelBehaviour {
 public:
  TestsPanel() : PanelBehaviour(Brannick::PanelType::Tests) {}

  // Shows no objects if the text isn't a number.
  void OnClickPlay() {
    // Each press replaces the objects of the previous one instead of adding to them.
    Clear();
    const int count = Base::ParseWhole<int>(_count->Text()).value_or(0);
    // `at` throws if the selected index has no test. By then the old copies have already been
    // cleared.
    const auto& original = _tests.at(static_cast<size_t>(_test->Value()));
    // A negative count creates nothing, like 0.
    for (int i = 0; i < count; ++i) {
      Platform::GameObject& copy = Platform::Copy(*original, &_container->Object());
      // The position is set before the copy is activated, because the relative tweens take their
      // start from it.
      copy.Transform().SetLocalPosition({200, -600, 0});
      copy.SetActive(true);
    }
  }

  void Describe(Platform::Fields& fields) override {
    PanelBehaviour::Describe(fields);
    fields(FIELDS(_test, _count, _container, _tests));
    fields.Press("OnClickPlay", &TestsPanel::OnClickPlay);
  }

 protected:
  void Setup() override {
    Clear();
    std::vector<std::string> names;
    // The names must keep the order of `_tests`, since the drop-down's value is used as an index
    // into it.
    for (const auto& test : _tests)
      names.push_back(test->Name());
    _test->SetOptions(std::move(names));
  }

 private:
  void Clear() const {
    // Destroyed objects exist until the end of the frame, so old copies can still be in the
    // container while OnClickPlay adds new ones.
    for (const auto& child : _container->Object().Children())
      Platform::Destroy(child.get());
  }

  Platform::Handle<Platform::DropDown> _test;
  Platform::Handle<Platform::TextField> _count;
  Platform::Handle<Platform::RectTransform> _container;
  // The originals that OnClickPlay copies.
  std::vector<Platform::Handle<Platform::GameObject>> _tests;
};

// Restarts the application as a whole.
class KernelControllerButton : public ExtendedBehaviour {
 public:
  void Reload() {
    // Does nothing if there is no application instance.
    if (auto* const application = Ostrel::Kernel::ApplicationBehaviour::Instance()) {
      application->Reload();
    }
  }

  void Describe(Platform::Fields& fields) override {
    ExtendedBehaviour::Describe(fields);
    fields.Press("Reload", &KernelControllerButton::Reload);
  }
};

// These classes are in an unnamed namespace, so other files can't refer to them by type.
// Registering them makes them known to the platform.
const Platform::Registered<TestChangeColorTween, TestMoveTween, TestMoveRotateScaleTween,
                           TestsPanel, KernelControllerButton>
    registered;

}  // namespace
}  // namespace Brannick::Development
