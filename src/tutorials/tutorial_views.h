#pragma once

#include <cstdint>
#include <string>

#include "app/contract/scene_object.h"
#include "base/enum_names.h"
#include "platform/math/vector.h"
#include "platform/scene/handle.h"

namespace Platform {
class Animator;
class CanvasGroup;
}  // namespace Platform

namespace Brannick {

namespace Ui {
class MultiSwitch;
class TutorialTag;
}  // namespace Ui

class TutorialManager;

// A visible part of tutorials. Each part registers with the manager when the main scene has created
// it.
class TutorialView : public SceneObject {
 protected:
  // Null if there are no tutorials.
  static TutorialManager* Manager();
};

// The hand that points at the object to be tapped.
class TutorialHand : public TutorialView {
 public:
  void Activate(Ui::TutorialTag& tag);
  void Deactivate(bool updateAnimator);
  // Moves the hand to its object. The object's rotation determines from which side the hand points.
  void UpdatePosition();
  bool IsShown() const { return _tag != nullptr; }

  void OnUpdate() override;
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  Platform::Handle<Platform::CanvasGroup> _canvasGroup;
  Platform::Handle<Platform::Animator> _animator;
  std::string _animStart = "Start";
  std::string _animIsTop = "isTop";
  std::string _animIsLeft = "isLeft";

  // Set at run time, not by layouts.
  Platform::Handle<Ui::TutorialTag> _tag;
};

// Blocks touches everywhere except on the objects that a step highlights.
class TutorialBlocker : public TutorialView {
 public:
  // Turns the blocker on or off. It also darkens everything that can't be touched.
  void ChangeActive(bool active);
  // Keeps blocking, but no longer darkens the screen, so that the player can enjoy what he sees.
  void MakeClear();
  bool IsActive() const;

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  enum class State { None, Dark, Clear };

  Platform::Handle<Ui::MultiSwitch> _switch;
};

class TutorialSkipButton : public TutorialView {
 public:
  enum class Position : int32_t { BottomLeft, BottomRight, TopLeft, TopRight, Custom };
  friend constexpr auto EnumNames(Position) {
    using enum Position;
    return std::to_array<Base::EnumEntry>({{BottomLeft, "BottomLeft"},
                                           {BottomRight, "BottomRight"},
                                           {TopLeft, "TopLeft"},
                                           {TopRight, "TopRight"},
                                           {Custom, "Custom"}});
  }

  void Activate(Position position);
  void Deactivate();
  void UpdatePosition(Position position);
  void OnClick();
  bool IsShown() const;

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  Platform::Handle<Platform::CanvasGroup> _canvasGroup;
  Platform::Vector2 _margin = {24, 24};
};

}  // namespace Brannick
