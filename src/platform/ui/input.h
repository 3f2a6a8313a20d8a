#pragma once

#include <deque>
#include <string>
#include <string_view>

#include "platform/frame/runtime.h"
#include "platform/math/vector.h"
#include "platform/scene/handle.h"
#include "platform/ui/pointer_event.h"

namespace Platform {

// Receives keyboard input while it has the focus. Only one target can have it.
class IKeyboardTarget {
 public:
  virtual ~IKeyboardTarget() = default;
  virtual void OnFocusGained() = 0;
  virtual void OnFocusLost() = 0;
  virtual void OnTyped(std::string_view text) = 0;
  // Receives the unfinished word of an input method, and an empty string when it ends.
  virtual void OnComposed(std::string_view unfinished) = 0;
  virtual void OnErased() = 0;  // deletes the last letter
  virtual void OnSubmitted() = 0;
  // The area where the text appears, in pixels.
  virtual Rect PlaceOnScreen() const = 0;
};

// The player's input by touch, mouse and keyboard. The device may report it at any time on the main
// thread, and it takes effect at the beginning of the next frame. A press and its release are never
// in the same frame, so that no code misses them.
class Input : public RuntimeSystem {
 public:
  explicit Input(Runtime& runtime);
  static Input& Current() { return Runtime::Current().System<Input>(); }

  // Called by the device. Points are in pixels from the lower left corner.
  void ReportPress(Vector2 point) { _reports.push_back({Report::Press, point, {}}); }
  void ReportMove(Vector2 point) { _reports.push_back({Report::Move, point, {}}); }
  void ReportRelease() { _reports.push_back({Report::Release, {}, {}}); }
  void ReportBack() { _reports.push_back({Report::Back, {}, {}}); }
  void ReportToolsKey() { _reports.push_back({Report::ToolsKey, {}, {}}); }
  void ReportText(std::string text) { _reports.push_back({Report::Text, {}, std::move(text)}); }
  void ReportComposition(std::string unfinished) {
    _reports.push_back({Report::Composition, {}, std::move(unfinished)});
  }
  void ReportErase() { _reports.push_back({Report::Erase, {}, {}}); }
  void ReportSubmit() { _reports.push_back({Report::Submit, {}, {}}); }
  // Reports the mouse wheel as the distance that a finger would have to move to scroll as far.
  void ReportScroll(Vector2 way) { _reports.push_back({Report::Scroll, way, {}}); }
  // The next two functions take effect at once. They set the number of fingers besides the first
  // one, and whether the secondary mouse button is held.
  void SetMoreTouches(int count) { _moreTouches = count; }
  void SetSecondaryHeld(bool isHeld) { _isSecondaryHeld = isHeld; }

  // The game reads the input with the following functions.
  Vector2 PointerPosition() const { return _position; }
  bool WasPressed() const { return _wasPressed; }   // in this frame
  int PressNumber() const { return _pressNumber; }  // number of the last press
  bool IsHeld() const { return _isHeld; }
  bool IsSecondaryHeld() const { return _isSecondaryHeld; }
  int TouchCount() const { return (_isHeld ? 1 : 0) + _moreTouches; }
  bool WasBackPressed() const { return _wasBackPressed; }  // in this frame
  // Whether the key for the developer tools was pressed in this frame.
  bool WasToolsKeyPressed() const { return _wasToolsKeyPressed; }

  // Returns `from` or its nearest ancestor that handles this kind of event, or null.
  template <class Handler>
  static GameObject* FindHandler(GameObject* from) {
    return FindHandler(ClassInfo::Of<Handler>(), from);
  }

  IKeyboardTarget* Focus() const { return _focus.Get(); }
  void SetFocus(IKeyboardTarget* target);

 private:
  struct Report {
    enum Type : uint8_t {
      Press,
      Move,
      Release,
      Scroll,
      Back,
      ToolsKey,
      Text,
      Composition,
      Erase,
      Submit
    };
    Type Is;
    Vector2 Point;
    std::string Typed;
  };

  static GameObject* FindHandler(const ClassInfo& handler, GameObject* from);
  void BeginFrame();
  void Apply(const Report& report);
  void Press();
  void Drag();
  void Scroll(Vector2 way);
  void Release();

  Subscription _phase;
  std::deque<Report> _reports;
  Vector2 _position;
  bool _wasPressed = false;
  int _pressNumber = 0;
  bool _wasBackPressed = false;
  bool _wasToolsKeyPressed = false;
  bool _isHeld = false;
  bool _isSecondaryHeld = false;
  int _moreTouches = 0;
  PointerEvent _event;  // of the current press
  Handle<IKeyboardTarget> _focus;
};

}  // namespace Platform
