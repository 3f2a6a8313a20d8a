/*
 * Drives a game frame by frame, and turns errors in its log and actions that a person couldn't
 * perform into failures of the test. A name leads through FindAll to an object, AimAt finds the
 * point to touch or a reason to refuse, and PressAt reports that point as input and runs a frame
 * in which the game can react. The log listener only collects lines, and Step reports collected
 * errors after each frame. The pointer stays down after a press, so moves have to come between
 * Press and Release.
 */
#include "tests/support/platform/test_driver.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "platform/device/log.h"
#include "platform/picture/screen_picture.h"
#include "platform/scene/game_object.h"
#include "platform/ui/camera.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphic.h"
#include "platform/ui/input.h"
#include "platform/ui/label.h"
#include "platform/ui/ray_casts.h"
#include "platform/ui/screen_view.h"
#include "platform/ui/toggle.h"
#include "tests/support/paths.h"
#include "tests/support/platform/seen_screen.h"
#include "tests/support/platform/sheets.h"

namespace Platform {
namespace {

constexpr double kQuietSeconds = 0.5;
constexpr int kLookFrames = 5;  // frames between two looks at the screen; looking is slow
constexpr int kPictureWidth = 540;
constexpr size_t kRecentLines = 10;

std::string_view NameOf(LogType type) {
  switch (type) {
    case LogType::Error:
      return "Error: ";
    case LogType::Assert:
      return "Assertion: ";
    case LogType::Warning:
      return "Warning: ";
    case LogType::Exception:
      return "Exception: ";
    default:
      return "";
  }
}

// Adds matches in the order of the tree and goes on below a match, so an object can be found
// inside another one with the same name. A destroyed object is left out with everything below it.
void Collect(GameObject& object, std::string_view name, std::vector<GameObject*>& found) {
  if (object.IsDestroyed()) return;
  if (object.Name() == name) found.push_back(&object);
  for (const auto& child : object.Children())
    Collect(*child, name, found);
}

std::string TextBelow(const GameObject& object) {
  std::string text;
  for (const Label* const label : object.GetAllInChildren<Label>()) {
    const std::string shown = label->ShownText();
    if (!text.empty() && !shown.empty()) text += ' ';
    text += shown;
  }
  return text;
}

// Removes the choice in brackets from the end of a name and returns it: "[2]" is the third object,
// "[Claim]" the first one that shows this text.
std::string_view TakeChoice(std::string_view& step) {
  // In "Row[2]", the bracket is at 3 and the size is 6, so the choice has 6 - 3 - 2 = 1 character
  // and the step becomes "Row".
  const size_t bracket = step.rfind('[');
  if (bracket == std::string_view::npos || !step.ends_with(']')) return {};
  const std::string_view choice = step.substr(bracket + 1, step.size() - bracket - 2);
  step = step.substr(0, bracket);
  return choice;
}

// Removes all objects except the chosen one.
void Choose(std::string_view choice, std::vector<GameObject*>& objects) {
  // Inactive objects go first, so that a number counts only active ones.
  std::erase_if(objects, [](const GameObject* each) { return !each->IsActiveInHierarchy(); });
  size_t index = 0;
  const char* const end = choice.data() + choice.size();
  // The choice is a number only if from_chars reads it to its end. "2 Gems" stops after the digit
  // and is therefore searched for as a text, which replaces the index.
  if (std::from_chars(choice.data(), end, index).ptr != end) {
    const auto found = std::ranges::find_if(objects, [choice](const GameObject* each) {
      return TextBelow(*each).find(choice) != std::string::npos;
    });
    // If no object shows the text, this is the size of the list, and the check below returns
    // nothing.
    index = static_cast<size_t>(found - objects.begin());
  }
  objects = index < objects.size() ? std::vector{objects[index]} : std::vector<GameObject*>();
}

// Returns the object that was switched off: the inactive object itself, or one above it.
const GameObject& SwitchedOff(const GameObject& object) {
  const GameObject* each = &object;
  while (each->IsActive() && each->Parent())
    each = each->Parent();
  return *each;
}

std::filesystem::path SavePicture(std::string_view name) {
  const std::filesystem::path file = BuildFolder() / "pictures" / name;
  // The name can contain folders, such as "failed/", so the parent of the file is created instead
  // of just "pictures".
  std::filesystem::create_directories(file.parent_path());
  ScreenPicture::Current().Save(file, kPictureWidth);
  return file;
}

}  // namespace

// The subscription is the last member and so is initialized last: the lists that Hear fills exist
// before a message can arrive. The listener keeps a pointer to this driver, which is why the
// driver can't be copied.
TestDriver::TestDriver(Runtime& runtime, float frameSeconds)
    : _runtime(runtime),
      _frameSeconds(frameSeconds),
      _listener(Log::Listen([this](std::string_view message, std::string_view, LogType type) {
        Hear(message, type);
      })) {}

TestDriver::~TestDriver() {
  // Errors can be logged after the last step. They have to be reported before HasFailure is asked,
  // so that they lead to a picture too.
  ReportErrors();
  for (const std::string& text : _expectedErrors)
    ADD_FAILURE() << "this expected error was never logged: " << text;
  if (testing::Test::HasFailure()) LeavePicture();
}

// Saves a picture of the last frame, since it says more about a failure than the test's messages.
// Doesn't draw a sheet, since that needs further frames, and parts of the game may be gone.
void TestDriver::LeavePicture() {
  const testing::TestInfo* const test = testing::UnitTest::GetInstance()->current_test_info();
  if (!test || !_runtime.Find<Canvas>()) return;
  const std::string name = std::string(test->test_suite_name()) + '.' + test->name() + ".png";
  std::string file = "failed/" + name;
  // Names of parameterized tests contain slashes, which would become folders. The first 7
  // characters are "failed/", whose slash has to stay.
  std::ranges::replace(file.begin() + 7, file.end(), '/', '-');
  Log::Guard([&] { std::printf("last picture: %s\n", SavePicture(file).c_str()); });
}

// Adds each message to the full log, and warnings and unexpected errors to the recent lines as
// well. An expected error uses up its entry, so an error that is logged twice needs two calls of
// ExpectError. Its text is compared with the whole line, including a prefix such as "Error: ".
void TestDriver::Hear(std::string_view message, LogType type) {
  const std::string line = std::string(NameOf(type)) + std::string(message);
  _log.push_back(line);
  if (type == LogType::Log) return;
  if (type != LogType::Warning) {
    const auto expected = std::ranges::find_if(
        _expectedErrors, [&](const std::string& text) { return line.find(text) != line.npos; });
    if (expected != _expectedErrors.end()) {
      _expectedErrors.erase(expected);
      return;
    }
    _hasErrors = true;
  }
  if (type == LogType::Warning && _hasErrors) return;  // many warnings would hide the error
  // Drops the oldest line, so that a report shows the ten lines nearest to its end.
  if (_recentLines.size() == kRecentLines) _recentLines.erase(_recentLines.begin());
  _recentLines.push_back(line);
}

void TestDriver::ReportErrors() {
  // Clears the flag and the lines while reading them, so that an error is reported once. Without
  // an error, the warnings stay, and show what came before if an error follows in a later frame.
  if (!std::exchange(_hasErrors, false)) return;
  std::string lines;
  for (const std::string& line : std::exchange(_recentLines, {}))
    lines += '\n' + line;
  ADD_FAILURE() << "logged in frame " << _runtime.Time().FrameCount << ", last:" << lines;
}

void TestDriver::Step(int frames) {
  for (int i = 0; i < frames; ++i) {
    if (BeforeFrame) BeforeFrame();
    _runtime.Step(_frameSeconds);
    EXPECT_EQ(_runtime.Routines().CountLost(), 0) << "a routine has outlived its object";
    // Reports within the loop, so that the failure names the frame of the error even if many
    // frames are run at once.
    ReportErrors();
  }
}

void TestDriver::Advance(double seconds) {
  // Rounds up to whole frames. The 0.001 absorbs rounding errors of the division: 30.0000002 stays
  // at 30 frames instead of becoming 31, while 30.5 still becomes 31.
  Step(static_cast<int>(std::ceil(seconds / _frameSeconds - 0.001)));
}

testing::AssertionResult TestDriver::RunUntil(const std::function<bool()>& condition,
                                              double seconds) {
  const int frames = static_cast<int>(seconds / _frameSeconds);
  // Checks before each step, so a condition that already holds takes no time, and it is checked
  // once even if `seconds` is 0.
  for (int i = 0; i <= frames; ++i) {
    if (condition()) return testing::AssertionSuccess();
    Step();
  }
  return testing::AssertionFailure()
         << "the condition wasn't met within " << seconds << " seconds; on the screen:\n"
         << Dump();
}

// Compares looks at the screen that are five frames apart. At 60 frames per second, `unchanged`
// has to reach 30, since 30 / 60 = 0.5 seconds, which takes six equal looks in a row. A change
// that is undone between two looks goes unnoticed.
testing::AssertionResult TestDriver::RunUntilIdle(double seconds) {
  std::vector<SeenObject> last = LookAtScreen();
  std::string changing;
  int unchanged = 0;
  for (double time = 0; time < seconds; time += kLookFrames * _frameSeconds) {
    Step(kLookFrames);
    std::vector<SeenObject> now = LookAtScreen();
    if (now == last) {
      unchanged += kLookFrames;
      if (unchanged * _frameSeconds >= kQuietSeconds) return testing::AssertionSuccess();
      continue;
    }
    unchanged = 0;
    // Remembers the latest difference, since the failure names the object that kept the screen
    // busy.
    changing = FindDifference(last, now);
    last = std::move(now);
  }
  return testing::AssertionFailure()
         << changing << " still changes after " << seconds << " seconds";
}

std::vector<GameObject*> TestDriver::FindAll(std::string_view name) const {
  std::vector<GameObject*> bases;
  for (const auto& scene : _runtime.Scenes()) {
    for (const auto& root : scene->Roots())
      bases.push_back(root.get());
  }
  // Follows the path name by name, with the objects found so far in `bases`. The first name is
  // searched for in whole trees, including their roots, and each further one at any depth below
  // the bases. So "Shop/Icon" also finds an Icon that is not a direct child of Shop. An empty name
  // leaves the roots.
  for (bool isFirst = true; !name.empty(); isFirst = false) {
    const size_t slash = std::min(name.find('/'), name.size());
    std::string_view step = name.substr(0, slash);
    // Without a further slash, `slash` is the size of the name and slash + 1 would be beyond its
    // end. "A/B" first becomes "B" and then an empty name, which ends the loop.
    name.remove_prefix(std::min(slash + 1, name.size()));
    const std::string_view choice = TakeChoice(step);
    std::vector<GameObject*> found;
    for (GameObject* const base : bases) {
      if (isFirst) {
        Collect(*base, step, found);
      } else {
        for (const auto& child : base->Children())
          Collect(*child, step, found);
      }
    }
    // Removes duplicates: an object is found several times if several objects above it have the
    // same name.
    bases.clear();
    for (GameObject* const each : found) {
      if (std::ranges::find(bases, each) == bases.end()) bases.push_back(each);
    }
    // Has to come after duplicates are removed, since a number would count them too.
    if (!choice.empty()) Choose(choice, bases);
  }
  // Both partitions are stable. Visible objects end up first, then other active ones, then
  // inactive ones, each group in the order of the tree. Find takes the first object, and AimAt
  // relies on this order too.
  std::ranges::stable_partition(bases, &GameObject::IsActiveInHierarchy);
  // Visible objects come first, since screens below the current one can have objects with the same
  // names.
  if (bases.size() > 1) {
    std::ranges::stable_partition(bases,
                                  [](const GameObject* each) { return Platform::IsSeen(*each); });
  }
  return bases;
}

GameObject* TestDriver::Find(std::string_view name) {
  const std::vector<GameObject*> found = FindAll(name);
  return found.empty() ? nullptr : found.front();
}

GameObject& TestDriver::Get(std::string_view name) {
  if (GameObject* const object = Find(name)) return *object;
  throw std::invalid_argument("There is no " + std::string(name) + "; on the screen:\n" + Dump());
}

// Returns the point to touch, or a refusal that names the first obstacle. The checks build on each
// other: only an active object with a rectangle has a point, and only a point on the screen can be
// tested for what covers it. A tap also needs something that reacts to it, while a press is
// content if the touch reaches the object, for example to drag it.
TestDriver::Aim TestDriver::AimAt(std::string_view name, bool isTap) {
  const auto refuse = [&](auto... reason) {
    return Aim{{}, (std::string(name) + ... + std::string(reason))};
  };
  const std::vector<GameObject*> found = FindAll(name);
  if (found.empty()) return refuse(" is not there");
  GameObject& object = *found.front();
  if (!object.IsActiveInHierarchy()) {
    return refuse(" is not active: ", SwitchedOff(object).Path(), " is switched off");
  }
  // Since visible objects come first, a visible second one means that the name fits at least two
  // objects a person can see. Hidden ones with the same name don't count.
  if (found.size() > 1 && Platform::IsSeen(*found[1])) {
    return refuse(" is not the only one: there are ", found[0]->Path(), " and ", found[1]->Path());
  }
  const RectTransform* const rectangle = object.Transform().AsRectangle();
  if (!rectangle) return refuse(" has no rectangle");
  const Vector2 point =
      Camera::Main().WorldToScreenPoint(rectangle->ToWorld(rectangle->Rect().Center())).Flat();
  const Vector2 screen = ScreenView::Current().ScreenSize();
  if (!Rect{0, 0, screen.X, screen.Y}.Contains(point)) return refuse(" is outside of the screen");

  const Graphic* const hit = RayCasts::Current().Topmost(point);
  // The topmost graphic has to belong to the object, or the touch would go elsewhere. The branch
  // then looks for the most telling reason: no graphic at all, an obstacle to the object's own
  // graphic, or another object on top.
  if (!hit || !hit->Object().IsBelow(object)) {
    const Graphic* const own = object.GetInChildren<Graphic>();
    if (!own) return refuse(" has nothing that could be touched");
    const std::string_view obstacle = RayCasts::ObstacleTo(*own, point);
    if (!obstacle.empty()) return refuse(" can't be touched: ", obstacle);
    return refuse(" is covered by ", hit ? hit->Object().Path() : "something unseen");
  }
  if (!isTap) return {point, {}};
  const GameObject* handler = Input::FindHandler<IPointerClickHandler>(&hit->Object());
  // A click handler outside of the object is replaced only if a press handler belongs to the
  // object. Otherwise it is kept, so a tap on a picture can count for the button around it.
  if (!handler || !handler->IsBelow(object)) {
    // Some objects react to the press instead of the click.
    const GameObject* const pressed = Input::FindHandler<IPointerDownHandler>(&hit->Object());
    if (pressed && pressed->IsBelow(object)) handler = pressed;
  }
  if (!handler) return refuse(" does nothing when it is tapped");
  // The object handles clicks itself, but at this point another handler would get them.
  if (handler != &object && object.Get<IPointerClickHandler>()) {
    return refuse(" is covered by its part ", handler->Path());
  }
  const Selectable* const control = handler->Get<Selectable>();
  if (control && !control->IsInteractable()) {
    // A control that allows interaction by itself, but can't be used, is blocked by a group, and
    // the message says so.
    return refuse(" is not interactable", control->IsOwnInteractable() ? ", for a group" : "");
  }
  return {point, {}};
}

testing::AssertionResult TestDriver::PressAt(const Aim& aim) {
  if (!aim.Refusal.empty()) return testing::AssertionFailure() << aim.Refusal;
  Input::Current().ReportPress(aim.Point);
  // The press gets a frame of its own, before a move or release can follow.
  Step();
  return testing::AssertionSuccess();
}

testing::AssertionResult TestDriver::Tap(std::string_view name) {
  const testing::AssertionResult pressed = PressAt(AimAt(name, true));
  // After a refusal, no pointer is down and no frame has passed, so there is nothing to release.
  if (pressed) Release();
  return pressed;
}

// Goes past the checks of AimAt and touches whatever is at this point. An aim without a refusal
// can't fail, so the result isn't needed.
void TestDriver::TapAt(Vector2 screen) {
  PressAt({screen, {}});
  Release();
}

testing::AssertionResult TestDriver::Press(std::string_view name) {
  return PressAt(AimAt(name, false));
}

void TestDriver::MoveBy(Vector2 units, int frames) {
  const Vector2 way = Multiply(units, ScreenView::Current().PixelsPerUnit());
  const Vector2 start = Input::Current().PointerPosition();
  for (int i = 1; i <= frames; ++i) {
    // Each point is computed from the start, so rounding errors don't add up, and the last factor
    // is exactly 1. With 100 units, 2 pixels per unit and 5 frames, the pointer is 40, 80, 120,
    // 160 and 200 pixels from the start.
    Input::Current().ReportMove(start + way * (static_cast<float>(i) / static_cast<float>(frames)));
    Step();
  }
}

void TestDriver::Release() {
  Input::Current().ReportRelease();
  Step();
}

testing::AssertionResult TestDriver::Drag(std::string_view name, Vector2 units, int frames) {
  const testing::AssertionResult pressed = Press(name);
  if (!pressed) return pressed;
  MoveBy(units, frames);
  Release();
  return pressed;
}

testing::AssertionResult TestDriver::Type(std::string text) {
  if (!Input::Current().Focus()) {
    return testing::AssertionFailure() << "no text field has the focus for \"" << text << '"';
  }
  Input::Current().ReportText(std::move(text));
  Step();
  return testing::AssertionSuccess();
}

void TestDriver::PressBack() {
  Input::Current().ReportBack();
  Step();
}

bool TestDriver::IsSeen(std::string_view name) {
  const GameObject* const object = Find(name);
  return object && Platform::IsSeen(*object);
}

std::string TestDriver::TextOf(std::string_view name) {
  return TextBelow(Get(name));
}

std::vector<std::string> TestDriver::ListOf(std::string_view name) {
  std::vector<std::string> texts;
  for (const auto& child : Get(name).Children()) {
    // Asks only for the child's own state, so the children of a hidden list are still listed.
    if (child->IsActive() && !child->IsDestroyed()) texts.push_back(TextBelow(*child));
  }
  return texts;
}

bool TestDriver::IsOn(std::string_view name) {
  const Toggle* const toggle = Get(name).Get<Toggle>();
  if (!toggle) throw std::invalid_argument(std::string(name) + " is not a toggle");
  return toggle->IsOn();
}

std::string TestDriver::Dump() {
  return Describe(LookAtScreen());
}

std::filesystem::path TestDriver::Picture(std::string_view name) {
  // Saved before a sheet is drawn, since DrawSheet changes the size and language of the screen and
  // runs further frames.
  const std::filesystem::path file = SavePicture(name);
  if (DrawsSheets()) DrawSheet(_runtime, BuildFolder() / "sheets" / file.stem());
  return file;
}

}  // namespace Platform
