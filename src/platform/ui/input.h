#pragma once

#include <deque>
#include <string>
#include <string_view>

#include "platform/frame/runtime.h"
#include "platform/math/vector.h"
#include "platform/scene/handle.h"
#include "platform/ui/pointer_event.h"

namespace Platform {

class Button;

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
  bool WasScrolled() const { return _wasScrolled; }
  bool IsHeld() const { return _isHeld; }
  bool IsSecondaryHeld() const { return _isSecondaryHeld; }
  int TouchCount() const { return (_isHeld ? 1 : 0) + _moreTouches; }
  // In this frame. The second of two quick presses doesn't count: it would leave what the player
  // hasn't seen yet.
  bool WasBackPressed() const { return _wasBackPressed; }
  // The key for developers, in this frame.
  bool WasToolsKeyPressed() const { return _wasToolsKeyPressed; }

  // Something stands under the finger that the player must have seen before he presses it, such as
  // what he has just paid for. For half a second nothing takes a press, "back" neither, but lists
  // can be dragged. There he pays for nothing that he can't have read, nor while he taps on
  // quickly.
  void LetPlayerLook();
  // The same for a question. Whoever taps on there answers nothing, however slowly he taps.
  void LetPlayerAnswer();
  // The same for what came by itself, while he was about to press something else: a second long.
  void LetPlayerNotice();
  // The same where much is paid without a question: nothing that costs takes a press before one can
  // have read it, wherever it stands. Whoever presses the button on that he has paid with means it.
  void LetPlayerStop();
  // The same after a battle, where he tapped all over the screen: no tap need be near the last one.
  void LetPlayerStopFighting();
  bool IsPlayerLooking() const { return _secondsToLook > 0; }
  // Another screen has come. Whoever presses in the next moment means the one before.
  // Both last as long as the player has seen what changed, in his own time: slow frames prolong
  // them only until they have shown it.
  void LetScreenCome();
  bool IsScreenComing() const { return _secondsToCome > 0; }
  // Whether a press there would be the second of a double tap.
  bool IsSecondTap(Vector2 point) const;
  // Whether a screen has just come, or the last press there has changed what stands under the
  // finger, and the player can't have seen it yet. Nothing takes a press there then. Nor does what
  // costs something, as long as he taps on there since something else took a press.
  bool IsTooEarly(Vector2 point) const;
  // What the last press has closed hid nothing there: the next one counts at once.
  void LetNextPressCount() { _hidNothing = true; }
  // The last press has closed what lay open above the screen, and need not mean what lay below.
  void NoteClosing() { _closingPress = _pressNumber; }
  bool HasClosedSomething() const { return _closingPress == _pressNumber; }
  // The last press was one. What the first one has opened stays.
  bool WasSecondTap() const { return _wasSecondTap; }

  // The nearest object, from this one upwards, that handles a kind of event.
  template <class Handler>
  static GameObject* FindHandler(GameObject* from) {
    return FindHandler(ClassInfo::Of<Handler>(), from);
  }

  IKeyboardTarget* Focus() const { return _focus.Get(); }
  void SetFocus(IKeyboardTarget* target);

 private:
  static bool IsNear(Vector2 point, Vector2 other);
  bool IsTappingOn(Vector2 point) const;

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
  void PassTime();
  void Apply(const Report& report);
  void Press();
  void FollowTaps(GameObject* target);
  void HoldBack(GameObject* seller);
  void Drag();
  void Scroll(Vector2 way);
  void Release();

  Subscription _phase;
  std::deque<Report> _reports;
  Vector2 _position;
  bool _wasPressed = false;
  bool _wasScrolled = false;
  int _pressNumber = 0;
  int _closingPress = -1;
  bool _wasBackPressed = false;
  bool _wasToolsKeyPressed = false;
  bool _isHeld = false;
  bool _isSecondaryHeld = false;
  int _moreTouches = 0;
  double _frameStart = 0;    // on the device's clock
  bool _isUnseen = false;    // something has changed in this frame, or isn't shown yet
  float _secondsHidden = 0;  // of the last frame, which showed only at its end what it had changed
  float _secondsToLook = 0;
  float _secondsToRead = 0;  // what has come under the finger, before that is paid for
  float _secondsToStop = 0;  // before anything is paid for
  float _secondsToCome = 0;  // of a screen
  Vector2 _lastPress;
  Handle<GameObject> _lastPressed;  // what took it
  bool _hidNothing = false;
  float _secondsSincePress = 1;
  bool _wasSecondTap = false;
  Vector2 _lastTap;  // also if nothing took it
  float _secondsSinceTap = 2;
  float _pause = 0;                  // in seconds: whoever taps again after it no longer taps on
  bool _tapsAnywhere = false;        // until he pauses
  Handle<GameObject> _tappedSeller;  // costs something, and took all taps since he last paused
  Handle<Button> _heldBack;          // costs something, and was pressed too early
  Vector2 _heldBackAt;
  float _secondsSinceBack = 1;
  float _dragDistance = 10;  // how far a pressed pointer moves, in pixels, before that is a drag
  PointerEvent _event;       // of the press at hand
  Handle<IKeyboardTarget> _focus;
};

}  // namespace Platform
