#pragma once

namespace Platform {

class GameObject;

// Tells which layouts are popups. A popup is shown in a window above the current screen. Its layout
// describes only the contents: the dimmed background, the frame, the ribbon with the title and the
// cross are added automatically. The test itself is registered by the code that defines the class
// of popups.
class PopupTest {
 public:
  using Test = bool (*)(const GameObject& root);

  explicit PopupTest(Test test) { Known() = test; }
  static bool IsPopup(const GameObject& root) { return Known() && Known()(root); }

 private:
  static Test& Known() {
    static Test known = nullptr;
    return known;
  }
};

}  // namespace Platform
