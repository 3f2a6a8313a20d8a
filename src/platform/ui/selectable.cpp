#include "platform/ui/selectable.h"

#include "platform/animation/animator.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/graphic.h"

namespace Platform {
namespace {

const Registered<IReadable, Selectable, IPointerDownHandler, IPointerUpHandler,
                 IPointerClickHandler, IPotentialDragHandler, IBeginDragHandler, IDragHandler,
                 IEndDragHandler, IScrollHandler>
    registered;

// Returns the field for a state from SelectionColors or SelectionTriggers. Both have a field with
// the name of each state.
template <class Set>
const auto& Choose(const Set& set, SelectionState state) {
  switch (state) {
    case SelectionState::Highlighted:
      return set.Highlighted;
    case SelectionState::Pressed:
      return set.Pressed;
    case SelectionState::Disabled:
      return set.Disabled;
    default:
      return set.Normal;
  }
}

}  // namespace

const Color& SelectionColors::Of(SelectionState state) const {
  return Choose(*this, state);
}

void SelectionColors::Describe(Fields& fields) {
  fields(FIELDS(Normal, Highlighted, Pressed, Disabled, Multiplier, FadeDuration));
}

const std::string& SelectionTriggers::Of(SelectionState state) const {
  return Choose(*this, state);
}

void SelectionTriggers::Describe(Fields& fields) {
  fields(FIELDS(Normal, Highlighted, Pressed, Disabled));
}

bool Selectable::IsInteractable() const {
  return _isInteractable && CanvasGroup::On(Object()).IsInteractable;
}

void Selectable::SetInteractable(bool isInteractable) {
  if (_isInteractable == isInteractable) return;
  _isInteractable = isInteractable;
  RefreshState();
}

Graphic* Selectable::TargetGraphic() const {
  Graphic* const graphic = _targetGraphic.Get();
  return graphic ? graphic : Object().Get<Graphic>();
}

void Selectable::SetColors(const SelectionColors& colors) {
  _colors = colors;
  if (_isShown) DoStateTransition(_state, true);
}

void Selectable::OnPointerDown(PointerEvent&) {
  _isPressed = true;
  RefreshState();
}

void Selectable::OnPointerUp(PointerEvent&) {
  _isPressed = false;
  RefreshState();
}

void Selectable::RefreshState(bool isInstant) {
  if (!IsInteractable()) {
    ChangeState(SelectionState::Disabled, isInstant);
  } else if (_isPressed) {
    ChangeState(SelectionState::Pressed, isInstant);
  } else {
    ChangeState(IsHighlighted() ? SelectionState::Highlighted : SelectionState::Normal, isInstant);
  }
}

void Selectable::ChangeState(SelectionState state, bool isInstant) {
  if (_state == state || !_isShown) return;
  _state = state;
  DoStateTransition(state, isInstant);
}

void Selectable::DoStateTransition(SelectionState state, bool isInstant) {
  if (_transition == SelectionTransition::ColorTint) {
    if (Graphic* const graphic = TargetGraphic()) {
      graphic->CrossFadeColor(_colors.Of(state) * _colors.Multiplier,
                              isInstant ? 0 : _colors.FadeDuration, true, true);
    }
  } else if (_transition == SelectionTransition::Animation) {
    Animator* const animator = Object().Get<Animator>();
    const std::string& trigger = _animationTriggers.Of(state);
    if (!animator || !animator->HasGraph() || trigger.empty()) return;
    for (const SelectionState each : {SelectionState::Normal, SelectionState::Highlighted,
                                      SelectionState::Pressed, SelectionState::Disabled}) {
      animator->ResetTrigger(_animationTriggers.Of(each));
    }
    animator->SetTrigger(trigger);
  }
}

void Selectable::OnEnabled() {
  _isShown = true;
  _isPressed = false;
  _state = IsInteractable() ? SelectionState::Normal : SelectionState::Disabled;
  DoStateTransition(_state, true);
}

void Selectable::OnDisabled() {
  _isShown = false;
  _isPressed = false;
  _state = SelectionState::Normal;
}

// While the control's group is invisible, the state changes without a fade. Otherwise the fade
// could still be running when the group appears.
void Selectable::OnGroupChanged() {
  RefreshState(CanvasGroup::On(Object()).Alpha == 0);
}

void Selectable::Describe(Fields& fields) {
  UiComponent::Describe(fields);
  fields(FIELDS(_isInteractable, _transition, _colors, _animationTriggers));
  fields.SameObject(FIELDS(_targetGraphic));
  fields.Call("SetInteractable", &Selectable::SetInteractable);
}

}  // namespace Platform
