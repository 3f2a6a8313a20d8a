#pragma once

#include <memory>
#include <string>

#include "platform/effects/png.h"

namespace Platform {

// The phone's screen as a window on the desktop. The mouse is the finger, the wheel scrolls, Escape
// is the back button, and the keyboard types into the field that was tapped.
class Window {
 public:
  // Empty where there is no display. Throws where there is one that can't show the window.
  static std::unique_ptr<Window> Open(const std::string& title);
  ~Window();
  // For what keeps the game from starting. Returns when the player has read it, and at once where
  // there is no display.
  static void ShowMessage(const std::string& title, const std::string& text);
  // For the player to paste elsewhere. False where there is no window.
  static bool CopyText(const std::string& text);

  // What the desktop shows for the game.
  void SetIcon(Bitmap picture);
  // Hands on to the runtime what happened since the last call; before each of its frames.
  void TakeEvents();
  // Shows what the last frame looks like, and says whether that is anything new.
  bool Show();
  bool IsVisible() const;
  // Returns at once when something happens, and says whether anything did.
  bool WaitForEvent(double mostSeconds);

 private:
  class Screen;

  explicit Window(std::unique_ptr<Screen> screen);

  std::unique_ptr<Screen> _screen;
};

}  // namespace Platform
