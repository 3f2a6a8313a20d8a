#pragma once

#include <gtest/gtest.h>

#include "platform/scene/game_object.h"
#include "platform/ui/button.h"
#include "platform/ui/canvas.h"
#include "platform/ui/label.h"
#include "tests/support/platform/test_driver.h"

namespace Platform {

// Provides a canvas on which one unit is one pixel, and a driver that uses the objects on it.
// Positions are counted from the middle of the screen.
class UiFixture : public testing::Test {
 protected:
  UiFixture();

  GameObject& Make(std::string name, const Rect& place, GameObject* parent = nullptr);
  template <class T>
  T& Make(std::string name, const Rect& place, GameObject* parent = nullptr) {
    return Make(std::move(name), place, parent).template Add<T>();
  }
  Button& MakeButton(std::string name, const Rect& place, GameObject* parent = nullptr);

  Runtime _runtime;
  GameObject& _canvas;
  TestDriver _driver{_runtime, 0.1F};
};

}  // namespace Platform
