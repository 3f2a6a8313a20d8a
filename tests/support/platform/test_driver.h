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
//   EXPECT_TRUE(driver.Tap("Shop/BuyButton"));   // says why, when a person couldn't do it either
//   ASSERT_TRUE(driver.RunUntilIdle());
//   EXPECT_EQ(driver.TextOf("Gems"), "120");
//
// Objects go by their names, with as many of those above them as it takes: "Row[2]/Icon" is the
// icon in the third of all active rows. The test fails in the frame in which an error is logged
// that it doesn't expect, or in which a routine goes on without the object that it works for.
class TestDriver {
 public:
  explicit TestDriver(Runtime& runtime, float frameSeconds = 1.0F / 60);
  TestDriver(const TestDriver&) = delete;
  TestDriver& operator=(const TestDriver&) = delete;
  ~TestDriver();

  // The clock. What is set here is called before each frame.
  std::function<void()> BeforeFrame;
  void Step(int frames = 1);
  void Advance(double seconds);
  // Until the condition holds. Fails after so many seconds of the game.
  testing::AssertionResult RunUntil(const std::function<bool()>& condition, double seconds = 30);
  // Until nothing that is seen has changed for half a second.
  testing::AssertionResult RunUntilIdle(double seconds = 30);

  // The person. What can't be done is refused, with the reason.
  testing::AssertionResult Tap(std::string_view name);
  testing::AssertionResult Press(std::string_view name);
  void MoveBy(Vector2 units, int frames = 5);  // while it is pressed, in units of the canvas
  void Release();
  testing::AssertionResult Drag(std::string_view name, Vector2 units, int frames = 5);
  void TapAt(Vector2 screen);
  testing::AssertionResult Type(std::string text);  // into the field that was tapped
  void PressBack();

  // The eyes. Asking for what is not there fails the test.
  GameObject* Find(std::string_view name);  // null when there is none
  bool IsSeen(std::string_view name);
  std::string TextOf(std::string_view name);               // all of it, joined by blanks
  std::vector<std::string> ListOf(std::string_view name);  // the texts of each thing in it
  bool IsOn(std::string_view toggle);
  // Everything that is visible, an object a line: `Buy "120 [Gems]" (disabled)`.
  std::string Dump();
  // Writes what is seen as a PNG file, into the folder "pictures" of the build unless the name says
  // where, and returns its path.
  std::filesystem::path Picture(std::string_view name);

  // From now on one error with this text is as it should be, and must come.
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
  bool _hasErrors = false;  // that nobody has reported yet
  Subscription _listener;
};

}  // namespace Platform
