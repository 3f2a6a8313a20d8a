#pragma once

#include <string>

#include "base/enum_names.h"
#include "platform/ui/pointer_event.h"
#include "platform/ui/readable.h"
#include "platform/ui/ui_component.h"

namespace Platform {

class Graphic;

enum class SelectionState : uint8_t { Normal, Highlighted, Pressed, Disabled };
constexpr auto EnumNames(SelectionState) {
  using enum SelectionState;
  return std::to_array<Base::EnumEntry>({{Normal, "Normal"},
                                         {Highlighted, "Highlighted"},
                                         {Pressed, "Pressed"},
                                         {Disabled, "Disabled"}});
}

// The tint of each state.
struct SelectionColors {
  Color Normal;
  Color Highlighted{0.96F, 0.96F, 0.96F, 1};
  Color Pressed{0.78F, 0.78F, 0.78F, 1};
  Color Disabled{0.78F, 0.78F, 0.78F, 0.5F};
  float Multiplier = 1;
  float FadeDuration = 0.1F;

  const Color& Of(SelectionState state) const;
  void Describe(Fields& fields);
};

// The animator's trigger for each state.
struct SelectionTriggers {
  std::string Normal = "Normal";
  std::string Highlighted = "Highlighted";
  std::string Pressed = "Pressed";
  std::string Disabled = "Disabled";

  const std::string& Of(SelectionState state) const;
  void Describe(Fields& fields);
};

// How a control shows its state by itself.
enum class SelectionTransition : uint8_t { None, ColorTint, Animation };
constexpr auto EnumNames(SelectionTransition) {
  using enum SelectionTransition;
  return std::to_array<Base::EnumEntry>(
      {{None, "None"}, {ColorTint, "ColorTint"}, {Animation, "Animation"}});
}

// The base class of all controls. A control can be pressed unless the control itself or a canvas
// group above it isn't interactable.
class Selectable : public UiComponent,
                   public IPointerDownHandler,
                   public IPointerUpHandler,
                   public IReadable {
 public:
  // Whether the control itself and all canvas groups above it are interactable.
  bool IsInteractable() const;
  bool IsOwnInteractable() const { return _isInteractable; }
  void SetInteractable(bool isInteractable);
  // Whether the control is active, enabled and interactable, so that it reacts to the pointer.
  bool IsUsable() const { return IsActiveAndEnabled() && IsInteractable(); }

  Graphic* TargetGraphic() const;
  const SelectionColors& Colors() const { return _colors; }
  void SetColors(const SelectionColors& colors);
  const SelectionTriggers& AnimationTriggers() const { return _animationTriggers; }

  SelectionState State() const { return _state; }
  // Returns "disabled" if the control isn't interactable. Otherwise derived classes return their
  // state.
  std::string Reading() const override { return IsInteractable() ? "" : "disabled"; }

  void OnPointerDown(PointerEvent& event) override;
  void OnPointerUp(PointerEvent& event) override;

  void OnEnabled() override;
  void OnDisabled() override;
  void OnParentChanged() override { OnGroupChanged(); }
  // Called when the canvas groups of the control have changed.
  virtual void OnGroupChanged();
  void Describe(Fields& fields) override;

 protected:
  // Called whenever the state has changed, to show the new one.
  virtual void DoStateTransition(SelectionState state, bool isInstant);
  void ChangeState(SelectionState state, bool isInstant = false);
  void RefreshState(bool isInstant = false);
  // Whether the control is highlighted, for example because it has the keyboard focus.
  virtual bool IsHighlighted() const { return false; }

 private:
  bool _isInteractable = true;
  Handle<Graphic> _targetGraphic;
  SelectionTransition _transition = SelectionTransition::ColorTint;
  SelectionColors _colors;
  SelectionTriggers _animationTriggers;

  SelectionState _state = SelectionState::Normal;
  bool _isPressed = false;
  bool _isShown = false;  // true from OnEnabled to OnDisabled
};

}  // namespace Platform
