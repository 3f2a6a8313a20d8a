#pragma once

#include <gtest/gtest.h>

#include <filesystem>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/device/log.h"
#include "platform/frame/runtime.h"
#include "platform/math/vector.h"

namespace Platform {

class Component;
class GameObject;
class Label;

// Plays a game as a person does: looks at the screen, taps, drags and types, and lets time pass.
//
//   TestDriver driver(runtime);
//   EXPECT_TRUE(driver.Tap("Shop/BuyButton"));   // says why if a person couldn't tap it
//   ASSERT_TRUE(driver.RunUntilIdle());
//   EXPECT_EQ(driver.TextOf("Gems"), "120");
//
// Objects are found by name, with as many names of objects above them as needed: "Row[2]/Icon" is
// the icon in the third active row. The test fails in the frame in which an unexpected error is
// logged, or in which a routine has outlived its object.
class TestDriver {
 public:
  explicit TestDriver(Runtime& runtime, float frameSeconds = 1.0F / 60);
  TestDriver(const TestDriver&) = delete;
  TestDriver& operator=(const TestDriver&) = delete;
  ~TestDriver();

  // Functions that let time pass. `BeforeFrame` is called before each frame.
  std::function<void()> BeforeFrame;
  void Step(int frames = 1);
  void Advance(double seconds);
  // Runs until the condition holds. Fails after this many seconds of the game.
  testing::AssertionResult RunUntil(const std::function<bool()>& condition, double seconds = 30);
  // Runs until nothing on the screen has changed for half a second.
  testing::AssertionResult RunUntilIdle(double seconds = 30);

  // Functions that act as a person. If a person couldn't do the same, they fail and say why.
  testing::AssertionResult Tap(std::string_view name);
  testing::AssertionResult Press(std::string_view name);
  void MoveBy(Vector2 units, int frames = 5);  // moves the pressed pointer; in units of the canvas
  void Release();
  testing::AssertionResult Drag(std::string_view name, Vector2 units, int frames = 5);
  void TapAt(Vector2 screen);
  testing::AssertionResult Type(std::string text);  // into the tapped field
  void PressBack();

  // Functions that look at the screen. They fail the test if an object that they need doesn't
  // exist.
  GameObject* Find(std::string_view name);  // null if there is none
  bool IsSeen(std::string_view name);
  std::string TextOf(std::string_view name);  // all texts in the object, joined by spaces
  std::vector<std::string> ListOf(std::string_view name);  // the texts of each child
  bool IsOn(std::string_view toggle);
  // Describes everything that is visible, one object per line: `Buy "120 [Gems]" (disabled)`.
  std::string Dump();
  // Saves the screen as a PNG file and returns its path. Unless the name is an absolute path, the
  // file is in the folder "pictures" of the build.
  std::filesystem::path Picture(std::string_view name);

  // From now on, one error that contains this text is expected. If it is never logged, the test
  // fails.
  void ExpectError(std::string text) { _expectedErrors.push_back(std::move(text)); }
  // What was logged since the last call, such as "Warning: no such file".
  std::vector<std::string> TakeLog() { return std::exchange(_log, {}); }

 private:
  struct Aim {
    Vector2 Point;
    std::string Refusal;
  };

  void Hear(std::string_view message, LogType type);
  void ReportErrors();
  void LeavePicture();
  Aim AimAt(std::string_view name, bool isTap);
  testing::AssertionResult PressAt(const Aim& aim);
  std::vector<GameObject*> FindAll(std::string_view name) const;
  GameObject& Get(std::string_view name);

  Runtime& _runtime;
  float _frameSeconds;
  std::vector<std::string> _log;
  std::vector<std::string> _recentLines;  // errors and warnings
  std::vector<std::string> _expectedErrors;
  bool _hasErrors = false;  // since the last report
  Subscription _listener;
};

}  // namespace Platform
