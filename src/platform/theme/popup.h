#pragma once

namespace Platform {

class GameObject;

// Popups stand in a window over the screen below. Their layouts describe only the contents: the
// dimmed ground, the frame, the ribbon with the title and the cross come by themselves. What is a
// popup is known to the layer that opens them, which says so once, beside its class.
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
