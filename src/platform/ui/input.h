#pragma once

#include <deque>
#include <string>
#include <string_view>

#include "platform/frame/runtime.h"
#include "platform/math/vector.h"
#include "platform/scene/handle.h"
#include "platform/ui/pointer_event.h"

namespace Platform {

// Has the attention of the keyboard, one at a time.
class IKeyboardTarget {
 public:
  virtual ~IKeyboardTarget() = default;
  virtual void OnFocusGained() = 0;
  virtual void OnFocusLost() = 0;
  virtual void OnTyped(std::string_view text) = 0;
  // What an input method has of a word that is not finished yet. Typing ends it.
  virtual void OnComposed(std::string_view unfinished) = 0;
  virtual void OnErased() = 0;  // the last letter
  virtual void OnSubmitted() = 0;
  // Where one types, in pixels.
  virtual Rect PlaceOnScreen() const = 0;
};

// What the player does with fingers, mouse and keys. The device reports it at any time on the main
// thread, and it takes effect when the next frame begins. A press and its release always come in
// frames of their own, so that nobody misses one.
class Input : public RuntimeSystem {
 public:
  explicit Input(Runtime& runtime);
  static Input& Current() { return Runtime::Current().System<Input>(); }

  // For the device. Points are in pixels from the lower left corner.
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
  // By the mouse's wheel, as far as a finger would have to move.
  void ReportScroll(Vector2 way) { _reports.push_back({Report::Scroll, way, {}}); }
  // These hold at once: fingers beside the first one, and the mouse's other button.
  void SetMoreTouches(int count) { _moreTouches = count; }
  void SetSecondaryHeld(bool isHeld) { _isSecondaryHeld = isHeld; }

  // For the game.
  Vector2 PointerPosition() const { return _position; }
  bool WasPressed() const { return _wasPressed; }   // in this frame
  int PressNumber() const { return _pressNumber; }  // of the last one, until the next
  bool IsHeld() const { return _isHeld; }
  bool IsSecondaryHeld() const { return _isSecondaryHeld; }
  int TouchCount() const { return (_isHeld ? 1 : 0) + _moreTouches; }
  bool WasBackPressed() const { return _wasBackPressed; }  // in this frame
  // The key for developers, in this frame.
  bool WasToolsKeyPressed() const { return _wasToolsKeyPressed; }

  // The nearest object, from this one upwards, that handles a kind of event.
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
  PointerEvent _event;  // of the press at hand
  Handle<IKeyboardTarget> _focus;
};

}  // namespace Platform
