/*
 * Shows the hand, the input blocker and the skip button of the tutorials. Each object registers
 * itself with the tutorial manager when it awakes and then hides itself, so the manager can use it
 * from that moment. Afterwards the manager drives them, while a click on the skip button goes back
 * to its OnSkip. The hand and the button are hidden through their canvas groups, the blocker
 * through a switch.
 */
#include "tutorials/tutorial_views.h"

#include <cmath>

#include "app/contract/service_locator.h"
#include "platform/animation/animator.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/rect_transform.h"
#include "tutorials/tutorial_manager.h"
#include "ui/toolkit/switches/multi_switch.h"
#include "ui/toolkit/tutorials/tutorial_tag.h"

namespace Brannick {
namespace {

const Platform::Registered<TutorialHand, TutorialBlocker, TutorialSkipButton> registered;

}  // namespace

// Null if there is no manager or one of another type, so each caller checks the result.
TutorialManager* TutorialView::Manager() {
  return dynamic_cast<TutorialManager*>(Services().TutorialManager());
}

void TutorialHand::CustomAwake() {
  SceneObject::CustomAwake();
  if (TutorialManager* const manager = Manager()) manager->SetHand(*this);
  Deactivate(false);
}

void TutorialHand::Activate(Ui::TutorialTag& tag) {
  _tag = &tag;
  if (_animator) _animator->SetTrigger(_animStart);
  UpdatePosition();
  // Made visible last, so that the hand doesn't appear at its previous place.
  _canvasGroup->SetAlpha(1);
}

void TutorialHand::Deactivate(bool updateAnimator) {
  _canvasGroup->SetAlpha(0);
  _tag = nullptr;
  if (updateAnimator && _animator) _animator->Rebind();
}

void TutorialHand::UpdatePosition() {
  if (!_tag) return;
  const auto& rect = _tag->Rect();
  const Platform::Transform& target = rect ? *rect : _tag->Object().Transform();
  Platform::Transform& hand = Object().Transform();
  hand.SetPosition(target.Position());
  hand.SetRotation(target.Rotation());
  if (!_animator) return;
  // Brings the angle into the range from 0 to below 360: -90 becomes 270, and 450 becomes 90. At
  // 270 the animator gets "left" but not "top"; at 45 it is the other way round.
  const double angle = std::fmod(std::fmod(hand.Rotation(), 360) + 360, 360);
  _animator->SetBool(_animIsTop, angle <= 180);
  _animator->SetBool(_animIsLeft, angle >= 90 && angle <= 270);
}

void TutorialHand::OnUpdate() {
  if (_tag && _tag->UpdateHandOnUpdate()) UpdatePosition();
}

void TutorialHand::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.SameObject(FIELDS(_canvasGroup));
  fields.Optional(FIELDS(_animator));
  fields(FIELDS(_animStart, _animIsTop, _animIsLeft));
}

void TutorialBlocker::CustomAwake() {
  SceneObject::CustomAwake();
  if (TutorialManager* const manager = Manager()) manager->SetBlocker(*this);
  ChangeActive(false);
}

void TutorialBlocker::ChangeActive(bool active) {
  // Going active always chooses Dark, so a Clear blocker turns dark again with the next step that
  // blocks input.
  _switch->SetState(active ? State::Dark : State::None);
}

void TutorialBlocker::MakeClear() {
  // Changes only a blocker that is already active, so this can't switch the blocking on. Clear
  // still counts as active.
  if (IsActive()) _switch->SetState(State::Clear);
}

bool TutorialBlocker::IsActive() const {
  return _switch->State() != static_cast<int>(State::None);
}

void TutorialBlocker::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_switch));
}

void TutorialSkipButton::CustomAwake() {
  SceneObject::CustomAwake();
  if (TutorialManager* const manager = Manager()) manager->SetSkipButton(*this);
  Deactivate();
}

void TutorialSkipButton::Activate(Position position) {
  UpdatePosition(position);
  _canvasGroup->SetAlpha(1);
  _canvasGroup->SetInteractable(true);
  _canvasGroup->SetBlocksRayCasts(true);
}

void TutorialSkipButton::Deactivate() {
  _canvasGroup->SetInteractable(false);
  _canvasGroup->SetAlpha(0);
  _canvasGroup->SetBlocksRayCasts(false);
}

bool TutorialSkipButton::IsShown() const {
  return _canvasGroup->IsInteractable();
}

void TutorialSkipButton::UpdatePosition(Position position) {
  if (position == Position::Custom) return;
  // For BottomRight, x is 1 and y is 0, so the pivot and the anchors sit in that corner. A margin
  // of 20 and 10 then gives the offset (-20, 10), which moves the button inwards from both edges.
  const float x = position == Position::BottomRight || position == Position::TopRight;
  const float y = position == Position::TopLeft || position == Position::TopRight;
  auto& rect = *Object().Get<Platform::RectTransform>();
  rect.SetPivot({x, y});
  rect.SetAnchors({x, y}, {x, y});
  rect.SetAnchoredPosition({x > 0 ? -_margin.X : _margin.X, y > 0 ? -_margin.Y : _margin.Y});
}

void TutorialSkipButton::OnClick() {
  if (TutorialManager* const manager = Manager()) manager->OnSkip();
}

void TutorialSkipButton::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.SameObject(FIELDS(_canvasGroup));
  fields(FIELDS(_margin));
  fields.Press("OnClick", &TutorialSkipButton::OnClick);
}

}  // namespace Brannick
