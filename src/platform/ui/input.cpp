#include "platform/ui/input.h"

#include "platform/device/log.h"
#include "platform/ui/graphic.h"
#include "platform/ui/ray_casts.h"
#include "platform/ui/screen_view.h"

namespace Platform {
namespace {

// How far a pressed pointer must move before a drag begins, in units of the canvas. Fingers roll a
// little even while they tap.
constexpr float kDragDistance = 12;

bool IsAtWork(const Component& component) {
  return component.IsActiveAndEnabled() && !component.IsDestroyed();
}

// Calls the handlers of one object. Iterates by index, since handlers may add components.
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

void Input::BeginFrame() {
  _wasPressed = false;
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
      _wasBackPressed = true;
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
  // If the pointer is still held, its last release was lost. The position of that release is
  // unknown, so it doesn't count as a click.
  if (_isHeld) {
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
  GameObject* const pressed = FindHandler<IPointerDownHandler>(target);
  _event.Clicked = FindHandler<IPointerClickHandler>(target);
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
    const float distance = kDragDistance * ScreenView::Current().PixelsPerUnit().X;
    if ((_position - _event.PressPosition).Length() < distance) return;
    _event.IsDragging = true;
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
