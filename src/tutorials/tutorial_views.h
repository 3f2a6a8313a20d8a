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

// What the player sees of a tutorial. Each part tells the manager of itself when the main scene has
// made it.
class TutorialView : public SceneObject {
 protected:
  // Null without tutorials.
  static TutorialManager* Manager();
};

// Points at what is to be tapped.
class TutorialHand : public TutorialView {
 public:
  void Activate(Ui::TutorialTag& tag);
  void Deactivate(bool updateAnimator);
  // From the side that the object's turn tells.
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

  // At run time.
  Platform::Handle<Ui::TutorialTag> _tag;
};

// Keeps touches from everything but what a step has raised.
class TutorialBlocker : public TutorialView {
 public:
  // Darkens what can't be touched, too.
  void ChangeActive(bool active);
  // Lets the player see all of it, for he is to enjoy it.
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
