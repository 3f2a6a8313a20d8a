#pragma once

#include <memory>
#include <string>

#include "platform/effects/png.h"

namespace Platform {

// Shows the phone's screen in a window on the desktop. The mouse acts as the finger, the wheel
// scrolls, Escape is the back button, and the keyboard types into the field that was tapped.
class Window {
 public:
  // Returns null if there is no display. Throws if there is one, but it can't show the window.
  static std::unique_ptr<Window> Open(const std::string& title);
  ~Window();
  // Shows an error that keeps the game from starting. Returns when the player has closed the
  // message, or at once if there is no display.
  static void ShowMessage(const std::string& title, const std::string& text);
  // Copies text to the clipboard. Returns false if there is no window.
  static bool CopyText(const std::string& text);

  // Sets the icon that the desktop shows for the game.
  void SetIcon(Bitmap picture);
  // Passes all events since the last call to the runtime. Must be called before each of its frames.
  void TakeEvents();
  // Shows the last frame in the window. Returns false if there was nothing to redraw.
  bool Show();
  bool IsVisible() const;
  // Waits for an event, and returns whether there was one.
  bool WaitForEvent(double mostSeconds);

 private:
  class Screen;

  explicit Window(std::unique_ptr<Screen> screen);

  std::unique_ptr<Screen> _screen;
};

}  // namespace Platform
