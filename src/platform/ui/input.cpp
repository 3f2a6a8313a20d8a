#include "platform/ui/input.h"

#include <algorithm>
#include <chrono>

#include "platform/device/host.h"
#include "platform/device/log.h"
#include "platform/picture/screen_picture.h"
#include "platform/ui/button.h"
#include "platform/ui/graphic.h"
#include "platform/ui/ray_casts.h"
#include "platform/ui/screen_view.h"

namespace Platform {
namespace {

constexpr float kSecondsOfDoublePress = 0.3F;

bool IsAtWork(const Component& component) {
  return component.IsActiveAndEnabled() && !component.IsDestroyed();
}

// By index, for handlers may add components.
template <class Handler>
void Tell(const Handle<GameObject>& object, void (Handler::*handle)(PointerEvent&),
          PointerEvent& event) {
  const ClassInfo& type = ClassInfo::Of<Handler>();
  for (size_t i = 0; object && i < object->Components().size(); ++i) {
    Component& component = *object->Components()[i];
    auto* const handler = static_cast<Handler*>(type.Cast(component));
    if (!handler || !IsAtWork(component)) continue;
    Log::Guard([&] { (handler->*handle)(event); }, &component);
  }
}

GameObject* ObjectAt(Vector2 point) {
  const Graphic* const graphic = RayCasts::Current().Topmost(point);
  return graphic ? &graphic->Object() : nullptr;
}

GameObject* TakerOf(GameObject* target) {
  GameObject* const clicked = Input::FindHandler<IPointerClickHandler>(target);
  return clicked ? clicked : Input::FindHandler<IPointerDownHandler>(target);
}

// What takes a press on the target, if that costs something.
GameObject* SellerOf(GameObject* target) {
  GameObject* const taker = TakerOf(target);
  const auto* const button = taker ? taker->Get<Button>() : nullptr;
  return button && button->Costs() ? taker : nullptr;
}

constexpr float kSecondsToSee = 0.7F;    // until a screen has come and somebody has looked at it
constexpr float kSecondsToThink = 1.5F;  // and has read what it asks

}  // namespace

Input::Input(Runtime& runtime)
    : _phase(runtime.On(FramePhase::Input).Subscribe([this] { BeginFrame(); })) {}

GameObject* Input::FindHandler(const ClassInfo& handler, GameObject* from) {
  for (GameObject* each = from; each; each = each->Parent()) {
    for (const auto& component : each->Components()) {
      if (handler.IsInstance(*component) && IsAtWork(*component)) return each;
    }
  }
  return nullptr;
}

void Input::LetPlayerLook() {
  constexpr float kSeconds = 0.5F;
  // It counts from now on for the finger whose press has led here.
  if (_secondsSincePress < kSecondsToThink) _secondsSincePress = 0;
  if (_secondsSinceTap < kSecondsToThink) {
    _secondsSinceTap = 0;
    _secondsToRead = kSecondsToThink;
  }
  _pause = kSecondsToSee;
  _secondsToLook = kSeconds;
  _tappedSeller = nullptr;
  _isUnseen = true;
}

void Input::LetPlayerAnswer() {
  constexpr float kSeconds = 0.3F;  // his answer stands elsewhere
  LetPlayerLook();
  _pause = kSecondsToThink;
  _secondsToLook = kSeconds;
}

void Input::LetPlayerNotice() {
  constexpr float kSeconds = 1;
  LetPlayerLook();
  _secondsToLook = kSeconds;
}

void Input::LetPlayerStop() {
  LetPlayerLook();
  _pause = kSecondsToThink;
  _secondsToStop = kSecondsToThink;
  _tappedSeller = SellerOf(_lastPressed.Get());  // who presses the same button on means it
}

void Input::LetPlayerStopFighting() {
  LetPlayerStop();
  _tappedSeller = nullptr;
  _tapsAnywhere = true;
}

void Input::LetScreenCome() {
  constexpr float kSeconds = 0.35F;  // until it is drawn, and a finger under way can be held back
  _secondsToCome = kSeconds;
  _isUnseen = true;
}

bool Input::IsNear(Vector2 point, Vector2 other) {
  constexpr float kUnits = 44;  // a thumb's width
  return (point - other).Length() < kUnits * ScreenView::Current().PixelsPerUnit().X;
}

bool Input::IsSecondTap(Vector2 point) const {
  return _secondsSincePress < kSecondsOfDoublePress && IsNear(point, _lastPress);
}

bool Input::IsTappingOn(Vector2 point) const {
  return (_secondsToRead > 0 || _secondsSinceTap - _secondsHidden < _pause) &&
         (_tapsAnywhere || IsNear(point, _lastTap));
}

bool Input::IsTooEarly(Vector2 point) const {
  if (IsScreenComing()) return true;
  if (_secondsToStop > 0 || IsTappingOn(point)) {
    const GameObject* const seller = SellerOf(ObjectAt(point));
    if (seller && (_secondsToStop > 0 || seller != _tappedSeller.Get())) return true;
  }
  const float pause = _secondsToRead > 0 ? kSecondsToThink : kSecondsToSee;
  return !_hidNothing && _secondsSincePress - _secondsHidden < pause && IsNear(point, _lastPress) &&
         TakerOf(ObjectAt(_lastPress)) != _lastPressed.Get();
}

// Presses that nothing takes, as while the server is awaited, say nothing of what he means.
void Input::FollowTaps(GameObject* target) {
  GameObject* const seller = SellerOf(target);
  if (!IsTappingOn(_position)) {
    _tappedSeller = seller;
    _pause = kSecondsToSee;
    _tapsAnywhere = false;
  } else if (TakerOf(target) && seller != _tappedSeller.Get()) {
    _tappedSeller = nullptr;
  }
  _lastTap = _position;
  _secondsSinceTap = 0;
}

// The player sees that his press didn't count, and from when on it would.
void Input::HoldBack(GameObject* seller) {
  Button* const button = seller ? seller->Get<Button>() : nullptr;
  if (_heldBack && _heldBack.Get() != button) _heldBack->SetHeldBack(false);
  _heldBack = button;
  _heldBackAt = _position;
  if (button) button->SetHeldBack(true);
}

// By the device's clock, for the game's own goes slower where frames take long. A change is seen
// from the end of its frame on, so such a frame counts as a short one.
void Input::PassTime() {
  constexpr float kShortFrame = 1.0F / 30;
  const double now = std::chrono::duration<double>(Host::Current().Clock().Uptime()).count();
  const float last = std::max(static_cast<float>(now - std::exchange(_frameStart, now)), 0.0F);
  _secondsHidden = std::max(last - kShortFrame, 0.0F);
  const bool wasUnseen = std::exchange(_isUnseen, ScreenPicture::Current().KeptOld());
  const float seconds = wasUnseen ? last - std::exchange(_secondsHidden, 0.0F) : last;
  _secondsToLook = std::max(_secondsToLook - seconds, 0.0F);
  _secondsToRead = std::max(_secondsToRead - seconds, 0.0F);
  _secondsToStop = std::max(_secondsToStop - seconds, 0.0F);
  _secondsToCome = std::max(_secondsToCome - seconds, 0.0F);
  _secondsSincePress += seconds;
  _secondsSinceTap += seconds;
  _secondsSinceBack += seconds;
}

void Input::BeginFrame() {
  PassTime();
  if (_heldBack && !IsPlayerLooking() && !IsTooEarly(_heldBackAt)) HoldBack(nullptr);
  _wasPressed = _wasScrolled = false;
  _wasBackPressed = false;
  _wasToolsKeyPressed = false;
  bool hasChanged = false;
  while (!_reports.empty()) {
    const Report::Type type = _reports.front().Is;
    const bool isChange = type == Report::Press || type == Report::Release;
    if (isChange && std::exchange(hasChanged, true)) break;
    const Report report = std::move(_reports.front());
    _reports.pop_front();
    if (type == Report::Release) Drag();
    Apply(report);
  }
  Drag();
}

void Input::Apply(const Report& report) {
  IKeyboardTarget* const focus = _focus.Get();
  switch (report.Is) {
    case Report::Press:
      _position = report.Point;
      return Press();
    case Report::Move:
      _position = report.Point;
      return;
    case Report::Release:
      return Release();
    case Report::Scroll:
      return Scroll(report.Point);
    case Report::Back:
      if (IsPlayerLooking() || _secondsSinceBack < kSecondsOfDoublePress) return;
      _wasBackPressed = true;
      _secondsSinceBack = 0;
      _isUnseen = true;
      return;
    case Report::ToolsKey:
      _wasToolsKeyPressed = true;
      return;
    case Report::Text:
      if (focus) Log::Guard([&] { focus->OnTyped(report.Typed); });
      return;
    case Report::Composition:
      if (focus) Log::Guard([&] { focus->OnComposed(report.Typed); });
      return;
    case Report::Erase:
      if (focus) Log::Guard([&] { focus->OnErased(); });
      return;
    case Report::Submit:
      if (focus) Log::Guard([&] { focus->OnSubmitted(); });
      return;
  }
}

void Input::Press() {
  if (_isHeld) {  // the last release got lost, and nobody knows where it was
    _event.Clicked = nullptr;
    Release();
  }
  _isHeld = true;
  _wasPressed = true;
  ++_pressNumber;
  GameObject* const target = ObjectAt(_position);
  _event = {};
  _event.Position = _event.PressPosition = _position;
  _event.Target = target;
  const GameObject* const focused =
      _focus ? &static_cast<Component*>(_focus.Target())->Object() : nullptr;
  if (focused && !(target && target->IsBelow(*focused))) SetFocus(nullptr);
  GameObject* pressed = nullptr;
  _wasSecondTap = IsSecondTap(_position);
  if (!IsPlayerLooking() && !IsTooEarly(_position)) {
    pressed = FindHandler<IPointerDownHandler>(target);
    _event.Clicked = FindHandler<IPointerClickHandler>(target);
    _lastPress = _position;
    _lastPressed = TakerOf(target);
    _hidNothing = false;
    _secondsSincePress = 0;
    _isUnseen = true;
  } else {
    HoldBack(SellerOf(target));
  }
  FollowTaps(target);
  _event.Pressed = pressed ? pressed : _event.Clicked.Get();
  _event.Dragged = FindHandler<IDragHandler>(target);
  Tell(pressed, &IPointerDownHandler::OnPointerDown, _event);
  Tell(_event.Dragged, &IPotentialDragHandler::OnPotentialDrag, _event);
}

void Input::Drag() {
  if (!_isHeld || _position == _event.Position) return;
  _event.Delta = _position - _event.Position;
  _event.Position = _position;
  if (!_event.Dragged) return;
  if (!_event.IsDragging) {
    if ((_position - _event.PressPosition).Length() < _dragDistance) return;
    _event.IsDragging = true;
    _secondsSincePress = _secondsSinceTap = 2;  // it was no tap
    Tell(_event.Dragged, &IBeginDragHandler::OnBeginDrag, _event);
    if (_event.Pressed != _event.Dragged) {
      Tell(_event.Pressed, &IPointerUpHandler::OnPointerUp, _event);
      _event.Pressed = nullptr;
    }
    if (_event.Clicked != _event.Dragged) _event.Clicked = nullptr;
  }
  Tell(_event.Dragged, &IDragHandler::OnDrag, _event);
}

void Input::Scroll(Vector2 way) {
  _wasScrolled = true;
  PointerEvent event;
  event.Position = event.PressPosition = _position;
  event.Delta = way;
  event.Target = ObjectAt(_position);
  Tell(FindHandler<IScrollHandler>(event.Target.Get()), &IScrollHandler::OnScroll, event);
}

void Input::Release() {
  if (!_isHeld) return;
  _isHeld = false;
  _event.Position = _position;
  _event.Target = ObjectAt(_position);
  const Handle<GameObject> clicked = FindHandler<IPointerClickHandler>(_event.Target.Get());
  Tell(_event.Pressed, &IPointerUpHandler::OnPointerUp, _event);
  if (clicked && clicked == _event.Clicked) {
    _isUnseen = true;
    Tell(clicked, &IPointerClickHandler::OnPointerClick, _event);
  }
  if (_event.IsDragging) Tell(_event.Dragged, &IEndDragHandler::OnEndDrag, _event);
  _event = {};
}

void Input::SetFocus(IKeyboardTarget* target) {
  IKeyboardTarget* const before = _focus.Get();
  if (before == target) return;
  _focus = target;
  if (before) Log::Guard([&] { before->OnFocusLost(); });
  if (_focus && _focus == target) Log::Guard([&] { target->OnFocusGained(); });
}

}  // namespace Platform
