#include "tests/robot/robot.h"

#include <gtest/gtest-spi.h>
#include <unistd.h>

#include <algorithm>
#include <deque>
#include <fstream>

#include "app/contract/input_blocker.h"
#include "app/contract/panel_behaviour.h"
#include "app/contract/panel_instance.h"
#include "app/contract/panel_type.h"
#include "app/contract/panels_manager.h"
#include "app/contract/tutorial_state.h"
#include "base/enum_names.h"
#include "base/number_text.h"
#include "base/text.h"
#include "data/root/data_root.h"
#include "data/tables/player/player.h"
#include "framework/core/threading/thread_pool.h"
#include "framework/services/assets/assets_loader.h"
#include "framework/services/ports/device_account.h"
#include "framework/services/ports/outside_services.h"
#include "model/items/currencies.h"
#include "model/player/current_player.h"
#include "model/texts/localization.h"
#include "model/texts/string_formatter.h"
#include "net/contract/network_communicator.h"
#include "platform/device/application.h"
#include "platform/device/host.h"
#include "platform/scene/game_object.h"
#include "platform/ui/input.h"
#include "platform/ui/label.h"
#include "tests/robot/board.h"
#include "tests/robot/books.h"
#include "tests/robot/tours.h"
#include "tests/support/paths.h"
#include "tests/support/platform/look_check.h"
#include "tests/support/platform/seen_screen.h"
#include "ui/toolkit/badges/collect_badge.h"

namespace Robot {
namespace {

using namespace Brannick;
using Brannick::Server::GameServer;
using Ostrel::Vantic::Ports::DeviceAccount;
using Ostrel::Vantic::Ports::OutsideServices;
using Platform::SeenObject;

constexpr double kQuietSeconds = 0.3;
constexpr double kLongestRest = 8;  // seconds to wait, since some objects never stop moving
constexpr double kLongestBlock = 10;
constexpr double kLongestAnswer = 30;
constexpr size_t kTrail = 25;
constexpr int kLongestWait = 5;  // steps with nothing to touch before the robot reports it
constexpr int kLongStay = 50;    // steps on a screen or tab before the player tries to leave it

// Ids instead of pointers, since a new object may have the address of an old one.
using Objects = std::vector<std::int32_t>;

void Collect(const Platform::GameObject& object, Objects& active) {
  if (!object.IsActive() || object.IsDestroyed()) return;
  active.push_back(object.InstanceId());
  for (const auto& child : object.Children())
    Collect(*child, active);
}

Objects ActiveObjects() {
  Objects active;
  for (const auto& scene : Platform::Runtime::Current().Scenes()) {
    for (const auto& root : scene->Roots())
      Collect(*root, active);
  }
  return active;
}

std::string ActiveParts(const Platform::GameObject& object) {
  std::string parts;
  for (const auto& child : object.Children()) {
    if (!child->IsActive()) continue;
    const auto* const label = child->Get<Platform::Label>();
    parts += " " + child->Name() + (label ? " " + label->Text() : "") + ActiveParts(*child);
  }
  return parts;
}

// The positions and scales of all active objects, except one object and its children.
using Poses = std::map<std::int32_t, std::pair<Platform::Vector3, Platform::Vector3>>;

Poses LookAtPoses(const Platform::GameObject& other) {
  Poses poses;
  const auto add = [&](const auto& self, const Platform::GameObject& object) -> void {
    if (!object.IsActive() || object.IsDestroyed() || &object == &other) return;
    const Platform::Transform& place = object.Transform();
    poses[object.InstanceId()] = {place.LocalPosition(), place.LocalScale()};
    for (const auto& child : object.Children())
      self(self, *child);
  };
  for (const auto& scene : Platform::Runtime::Current().Scenes()) {
    for (const auto& root : scene->Roots())
      add(add, *root);
  }
  return poses;
}

Poses Unchanged(Poses before, const Poses& now) {
  std::erase_if(before, [&](const auto& each) {
    const auto found = now.find(each.first);
    return found == now.end() || found->second != each.second;
  });
  return before;
}

std::map<std::int32_t, std::string> LookAround() {
  std::map<std::int32_t, std::string> look;
  const auto add = [&](const auto& self, const std::vector<SeenObject>& seen) -> void {
    for (const SeenObject& each : seen) {
      look[each.Object->InstanceId()] = each.Text + each.State;
      self(self, each.Parts);
    }
  };
  add(add, Platform::LookAtScreen());
  return look;
}

// Returns whether a button leads to a battle. The player prefers these buttons, since the game is
// about battles.
bool LeadsToBattle(std::string_view button) {
  return button.ends_with("Fight") || button.ends_with("Battle") || button.ends_with("/Auto") ||
         button.ends_with("Challenge");
}

std::filesystem::path ReportFolder(std::uint32_t seed) {
  std::string test = testing::UnitTest::GetInstance()->current_test_info()->name();
  std::ranges::replace(test, '/', '_');
  return BuildFolder() / "pictures/robot" / (test + "_" + std::to_string(seed));
}

}  // namespace

// Each step is written to a file at once, since it may explain a crash.
Player::Player(const Options& options)
    : _options(options),
      _folder(Platform::TemporaryFolder() / ("robot-" + std::to_string(getpid()))),
      _reports(ReportFolder(options.Seed)),
      _random(options.Seed) {
  std::filesystem::remove_all(_folder);
  std::filesystem::remove_all(_reports);
  std::filesystem::create_directories(_reports);
  _steps.open(_reports / "steps.txt");
  StartGame();
}

Player::~Player() {
  _game.reset();
  std::error_code error;
  std::filesystem::remove_all(_folder, error);
}

int Player::PlayedMinutes() const {
  using std::chrono::minutes;
  const auto now = Platform::Host::Current().Clock().Uptime();
  return static_cast<int>(std::chrono::duration_cast<minutes>(_played + now).count());
}

void Player::EndGame() {
  if (!_game) return;
  _now = _game->ServerTime();
  _played += Platform::Host::Current().Clock().Uptime();
  _game.reset();
}

void Player::StartGame() {
  EndGame();
  _game =
      std::make_unique<RunningGame>(RunningGame::Options{.EnemyStrength = _options.EnemyStrength,
                                                         .IsVeteran = _options.IsVeteran,
                                                         .IsGreeted = true,
                                                         .HasTutorials = _options.HasTutorials,
                                                         .SteadyStart = _now,
                                                         .Folder = _folder});
  _game->JobTimeout = _jobTimeout;
  // The device's account isn't among the game's files, so it survives when these are lost.
  OutsideServices::Current().PlatformAccount = std::make_shared<DeviceAccount>(_folder / "account");
  _complaints = 0;
  const auto isThere = [&] { return TopScreen() || _game->Driver.IsSeen("PrivacyPolicy/Panel"); };
  EXPECT_TRUE(_game->RunUntil(isThere, 60));
  if (!TopScreen()) {
    EXPECT_TRUE(_game->Driver.Tap("Accept"));
  }
  EXPECT_TRUE(_game->RunUntil([&] { return TopScreen().has_value(); }, 60));
  _game->Driver.Advance(3);  // popups that greet the player open by themselves
}

void Player::Play(int steps) {
  for (int i = 0; i < steps; ++i)
    Do([this](const auto& touchables) { Act(touchables); });
}

// Returns whether auto battle is on.
bool Player::IsAutomatic() {
  const auto* const button = _game->Driver.Find("BattlePanel/Auto");
  if (!button) return false;
  const Look look = LookAround();
  const auto found = look.find(button->InstanceId());
  return found != look.end() && found->second.ends_with('1');
}

// Runs `play`. Test failures in it become findings, and the robot continues.
void Player::Watch(const std::function<void()>& play) {
  testing::TestPartResultArray failures;
  {
    const testing::ScopedFakeTestPartResultReporter listening(
        testing::ScopedFakeTestPartResultReporter::INTERCEPT_ONLY_CURRENT_THREAD, &failures);
    play();
  }
  for (int i = 0; i < failures.size() && !_isWorldBad; ++i)
    Find(Kind::Error, failures.GetTestPartResult(i).message());
}

void Player::Do(const Action& action) {
  Watch([&] { DoOnce(action); });
}

void Player::DoOnce(const Action& action) {
  ++_step;
  // While a battle plays by itself, nothing can be touched. The player then waits for up to 5
  // seconds.
  auto touchables = FindTouchables();
  for (int i = 0; i < 10 && touchables.empty(); ++i) {
    _game->Driver.Advance(0.5);
    touchables = FindTouchables();
  }
  const std::string place = CurrentPlace();
  See();
  _before = _options.IsEndurance ? Look() : LookAround();
  // Sorts the texts, since the order of objects whose files arrive in the same frame is random.
  std::multiset<std::string> seen;
  for (const auto& [id, text] : _before)
    seen.insert(text);
  for (const std::string& text : seen)
    _fingerprint = std::hash<std::string>()(std::to_string(_fingerprint) + text);
  _requestsBefore = _game->Server.CountRequests("api/");
  _linksBefore = Platform::Host::Current().OpenedLinks().size();
  _hasChanged = false;
  _hasInsisted = false;
  if (_game->Services() && _game->Services()->DataRoot()) _promises.Begin(*_game->Services());
  if (_options.IsEndurance) {
    const std::string yes = "ConfirmationPopup/Window/Left";
    const bool wouldLeave =
        _game->Driver.IsSeen(yes) &&
        _game->Driver.TextOf(yes) ==
            _game->Services()->Localization()->Translate("T_LEAVE_GAME_CONFIRMATION_POPUP_YES");
    std::erase_if(touchables,
                  [&](const Touchable& each) { return wouldLeave && each.Name.ends_with(yes); });
  }
  Remember(place, touchables);
  _stepsWithoutButtons = touchables.empty() ? _stepsWithoutButtons + 1 : 0;
  action(touchables);
  Rest();
  if (_options.IsEndurance) _game->Driver.Advance(1.5);
  const std::string next = CurrentPlace();
  ++_stepsHere;
  if (next != place) _stepsHere = _triesToLeave = 0;
  _places[place].LeadTo[_action] = next;
  See();
  if (next != place) _exits.try_emplace(place, _action);
  const auto button = _buttons.find(_action);
  const bool wasVain =
      !_options.IsEndurance && !IsHasty() && button != _buttons.end() && !HadEffect();
  if (wasVain && _hasInsisted) Find(Kind::NoEffect, _action);
  _tapWithoutEffect = wasVain && !_hasInsisted ? _action : "";
  if (Platform::Application::Current().HasQuit()) {
    Note("start again");
    StartGame();
  }
  _log = _game->Driver.TakeLog();
  CheckLog();
  CheckAll();
  See();
}

void Player::Remember(const std::string& name, const std::vector<Touchable>& touchables) {
  Place& place = _places[name];
  ++place.VainLooks;
  for (const Touchable& each : touchables) {
    place.Buttons.insert(each.Name);
    if (_buttons[each.Name] > 0) continue;
    _shown.try_emplace(each.Name, _action);
    place.VainLooks = 0;
  }
}

void Player::See() {
  const auto screen = TopScreen();
  if (!screen) return;
  _ways.try_emplace(*screen, _trail);
  _seen.insert(*screen);
}

void Player::Act(const std::vector<Touchable>& touchables) {
  // Types a text if a field has the focus, but only once in a row, since some fields keep the focus
  // so that more lines can be typed.
  if (Platform::Input::Current().Focus() && _action != "type") {
    const std::string text = Random(2) ? "Robot " + std::to_string(Random(100)) : "x";
    Note("type " + text);
    _action = "type";
    static_cast<void>(_game->Driver.Type(text));
    Platform::Input::Current().ReportSubmit();
    return;
  }
  const auto vain = std::ranges::find_if(touchables, [this](const Touchable& each) {
    return each.Name == _tapWithoutEffect && each.Point == _touched;
  });
  if (vain != touchables.end()) return RetryTap(*vain);
  // Some screens can only be closed by a tap, so the player doesn't press "back" every time.
  if (_stepsHere > LongestStay() && ++_triesToLeave % 2 == 1) return GoBack();
  const int chance = Random(200);
  if (chance < 1) return ChangeWindow();
  if (chance < 4) return Sleep(ChooseBreak());
  if (chance < 14) return DragSomething();
  const Touchable* const choice = chance < 26 ? nullptr : Choose(touchables);
  choice ? Tap(*choice, chance < 36) : GoBack();
  if (!IsHasty() || Random(3) > 0) return;
  _game->Driver.Step(Random(25));
  GoBack();
}

// Returns a tile, or null to choose something else. In a battle, the player mostly taps the board.
const Touchable* Player::ChooseTile(const std::vector<Touchable>& touchables) {
  std::vector<const Touchable*> tiles;
  for (const Touchable& each : touchables) {
    if (each.Name.ends_with("/Slot (#;#)")) tiles.push_back(&each);
  }
  if (tiles.empty() || Random(4) == 0) return nullptr;
  return tiles[Random(static_cast<int>(tiles.size()))];
}

const Touchable* Player::Choose(const std::vector<Touchable>& touchables) {
  if (touchables.empty()) return nullptr;
  if (const Touchable* const tile = ChooseTile(touchables)) return tile;
  const std::string place = CurrentPlace();
  const auto timesPressed = [&](const Touchable& each) {
    const int pressed = _buttons[each.Name];
    if (each.Name.ends_with("TutorialSkip")) return pressed + 5;
    return LeadsToBattle(each.Name) ? (pressed + 3) / 4 : pressed;
  };
  const int least = timesPressed(*std::ranges::min_element(touchables, {}, timesPressed));
  std::vector<const Touchable*> choices;
  const std::string way = least > 0 && Random(4) > 0 ? FindWayToNews(place) : "";
  if (way == "back") return nullptr;
  for (const Touchable& each : touchables) {
    if (way.empty() ? timesPressed(each) == least : each.Name == way) choices.push_back(&each);
  }
  if (choices.empty()) return &touchables[Random(static_cast<int>(touchables.size()))];
  return choices[Random(static_cast<int>(choices.size()))];
}

std::string Player::FindWayToNews(const std::string& from) const {
  std::deque<std::pair<std::string, std::string>> open{{from, ""}};
  std::set<std::string> reached{from};
  while (!open.empty()) {
    const auto [name, way] = open.front();
    open.pop_front();
    if (name != from && HasNews(name)) return way;
    const auto place = _places.find(name);
    // Skips tooltips, since the same tooltip may lead to other screens when it is opened elsewhere.
    const bool isTooltip = name != from && name.find("Tooltip") != name.npos;
    if (place == _places.end() || isTooltip) continue;
    for (const auto& [button, next] : place->second.LeadTo) {
      const bool canRepeat = button == "back" || _buttons.contains(button);
      if (canRepeat && reached.insert(next).second)
        open.emplace_back(next, way.empty() ? button : way);
    }
  }
  return "";
}

// Returns a number of hours. It is mostly less than a day, but the player also comes back after
// days or a month.
int Player::ChooseBreak() {
  const int chance = Random(8);
  if (chance == 0) return 24 * (3 + Random(30));
  return chance < 3 ? 10 + Random(30) : 1 + Random(8);
}

// Puts the game in the background, and lets hours pass on all clocks.
void Player::Sleep(int hours) {
  Note("sleep " + std::to_string(hours) + " hours");
  _action = "sleep";
  Platform::Application::Current().ReportPause(true);
  _game->Driver.Step();
  Platform::Host::Current().ManualClock().Sleep(std::chrono::hours(hours));
  Platform::Application::Current().ReportPause(false);
  _game->Driver.Step();
}

void Player::ChangeWindow() {
  constexpr std::pair<int, int> kSizes[] = {{1080, 1920}, {540, 1170}, {360, 640}, {1920, 1080}};
  const auto [width, height] = kSizes[Random(std::size(kSizes))];
  Note("window " + std::to_string(width) + " x " + std::to_string(height));
  _action = "window";
  Platform::Host::Current().Device().Screen.Resize(width, height);
}

void Player::Tap(const Touchable& touchable, bool isLong) {
  Note((isLong ? "hold " : "tap ") + touchable.Name);
  _action = touchable.Name;
  _touched = touchable.Point;
  ++_buttons[touchable.Name];
  _left.clear();
  if (!MayPromiseElse(touchable.Name)) _promises.Read(*touchable.Object);
  if (!isLong && IsHasty()) return TapTwice(touchable);
  if (!isLong) return _game->Driver.TapAt(touchable.Point);
  const Objects before = ActiveObjects();
  Platform::Input::Current().ReportPress(touchable.Point);
  _game->Driver.Advance(1);
  _hasChanged |= ActiveObjects() != before;
  _game->Driver.Release();
}

// Taps twice. In between, the game doesn't wait for its jobs, so that no answer comes before the
// second tap.
void Player::TapTwice(const Touchable& touchable) {
  auto waitForJobs = std::exchange(_game->Driver.BeforeFrame, {});
  _game->Driver.TapAt(touchable.Point);
  _game->Driver.Advance(std::chrono::duration<double>(_options.Haste).count());
  _game->Driver.TapAt(touchable.Point);
  _game->Driver.BeforeFrame = std::move(waitForJobs);
}

// Called if a tap had no effect. First holds the button for a second, then taps it again. This
// time, a movement on the screen also counts as an effect, unless the object was already moving.
void Player::RetryTap(const Touchable& touchable) {
  Tap(touchable, true);
  _game->Driver.Advance(0.5);
  const Poses before = LookAtPoses(*touchable.Object);
  _game->Driver.Advance(0.3);
  const Poses still = Unchanged(before, LookAtPoses(*touchable.Object));
  _game->Driver.TapAt(touchable.Point);
  for (int i = 0; i < 10 && !_hasChanged; ++i) {
    _game->Driver.Step(3);
    _hasChanged = Unchanged(still, LookAtPoses(*touchable.Object)).size() < still.size();
  }
  _hasInsisted = true;
}

void Player::GoBack() {
  Note("back");
  _action = "back";
  _game->Driver.PressBack();
}

void Player::DragSomething() {
  const auto draggables = FindDraggables();
  if (draggables.empty()) return GoBack();
  const Touchable& thing = draggables[Random(static_cast<int>(draggables.size()))];
  const float distance = static_cast<float>(Random(800) - 600);
  Drag(thing, Random(4) ? Platform::Vector2{0, -distance} : Platform::Vector2{distance, 0});
}

void Player::Drag(const Touchable& thing, Platform::Vector2 way) {
  Note("drag " + thing.Name);
  _action = "drag";
  Platform::Input::Current().ReportPress(thing.Point);
  _game->Driver.Step();
  _game->Driver.MoveBy(way);
  _game->Driver.Release();
}

// Returns after how many steps at one place the player tries to leave it. A tutorial gets more
// steps, since the player can't leave its first battles.
int Player::LongestStay() const {
  const auto* const services = _game->Services();
  return services && IsTutorialActive(*services) ? 4 * kLongStay : kLongStay;
}

// Returns what the game is waiting for. Empty if it isn't waiting.
std::string Player::Awaited() const {
  const auto* const services = _game->Services();
  if (!services || !services->PanelsManager()) return "the start";
  if (services->NetworkCommunicator()->IsWaitingForResponse()) return "the server";
  if (!services->AssetsLoader()->IsLoading()) return "";
  std::string awaited = "pictures";
  for (const auto& thread : services->ThreadPool()->GetThreadsInfo().ThreadsInUse)
    awaited += "; " + thread->CurrentActionName() + " " + thread->LastDebugInfo();
  return awaited + " " + std::to_string(services->AssetsLoader()->LoadingCount());
}

bool Player::IsBlocked() const {
  const auto* const services = _game->Services();
  const auto* const panels = services ? services->PanelsManager() : nullptr;
  // While the heroes slide in before a battle, a shield takes all touches.
  const auto* const shield = _game->Driver.Find("BattlePanel/Arrival/Shield");
  if (shield && shield->IsActiveInHierarchy()) return true;
  return !panels || !panels->InputBlocker() || panels->InputBlocker()->IsBlocking();
}

// Waits until no answer is due, and no object appears or disappears.
void Player::Rest() {
  Objects last = ActiveObjects();
  double awaited = 0;
  double blocked = 0;
  double quiet = 0;
  for (double time = 0; quiet < kQuietSeconds && time < kLongestRest;) {
    constexpr int frames = 3;
    _game->Driver.Step(frames);
    _game->WaitForJobs();
    // After the game has quit, the answers that it waits for never come.
    if (Platform::Application::Current().HasQuit()) return;
    constexpr double passed = frames / 60.0;
    if (const std::string cause = Awaited(); !cause.empty()) {
      awaited += passed;
      if (awaited > kLongestAnswer) {
        return _isWorldBad ? void() : Find(Kind::Blocked, "still waits for " + cause);
      }
      blocked = 0;
      quiet = 0;
      continue;
    }
    const bool isBlocked = IsBlocked();
    blocked = isBlocked ? blocked + passed : 0;
    if (blocked > kLongestBlock) return _isWorldBad ? void() : Find(Kind::Blocked, _action);
    if (!isBlocked) time += passed;
    Objects now = ActiveObjects();
    const bool isSame = now == last;
    _hasChanged |= !isSame;
    quiet = isSame && !isBlocked ? quiet + passed : 0;
    last = std::move(now);
  }
}

// Texts that change by themselves, such as countdowns, don't count as an effect.
bool Player::HadEffect() const {
  if (_hasChanged || _game->Server.CountRequests("api/") != _requestsBefore ||
      Platform::Host::Current().OpenedLinks().size() != _linksBefore) {
    return true;
  }
  const Look now = LookAround();
  if (now.size() != _before.size()) return true;
  Objects changed;
  for (const auto& [object, text] : now) {
    const auto old = _before.find(object);
    if (old == _before.end()) return true;
    if (old->second != text) changed.push_back(object);
  }
  if (changed.empty()) return false;
  // Waits until each countdown has changed again. Some show a second a little longer.
  _game->Driver.Advance(2.1);
  const Look later = LookAround();
  return std::ranges::any_of(changed, [&](std::int32_t object) {
    const auto found = later.find(object);
    return found != later.end() && found->second == now.at(object);
  });
}

// Compares the client's data with the server's several times, since an answer may still be on its
// way from a background job.
void Player::CheckBooks() {
  std::vector<std::string> differences;
  for (int i = 0; i < 5; ++i) {
    _game->WaitForJobs();
    if (!_game->Services() || !Awaited().empty()) return;
    differences = CompareBooks(*_game->Services(), _folder / "server");
    if (differences.empty()) return;
    _game->Driver.Step(10);
  }
  for (const std::string& difference : differences)
    Find(Kind::Books, difference);
}

// Looks twice, since a moving object may cover another one for a moment.
void Player::CheckLook() {
  std::vector<std::string> flaws;
  const std::string seen = FindFlaws();
  for (const std::string_view flaw : Base::Split(seen, "\n")) {
    // Numbers that fly up in a battle pass over everything else.
    if (flaw.empty() || flaw.find("BattlePanel/Animations/") != flaw.npos) continue;
    if (!_known.contains(std::string(flaw))) flaws.emplace_back(flaw);
  }
  if (flaws.empty()) return;
  _game->Driver.Advance(1.5);
  const std::string later = FindFlaws();
  for (const std::string& flaw : flaws) {
    if (later.find(flaw) != later.npos) Find(Kind::Flaw, flaw);
  }
}

// Reports only faults that are still there after some seconds. A number that is counting up, for
// example, isn't a fault.
void Player::FindLasting(Kind kind, const std::function<std::vector<std::string>()>& look) {
  std::vector<std::string> faults = look();
  std::erase_if(faults, [this](const auto& each) { return _known.contains(each); });
  for (int i = 0; i < 5 && !faults.empty(); ++i) {
    _game->Driver.Advance(1);
    const std::vector<std::string> later = _game->Services() ? look() : std::vector<std::string>();
    std::erase_if(faults, [&](const auto& each) { return std::ranges::count(later, each) == 0; });
  }
  for (const std::string& fault : faults)
    Find(kind, fault);
}

void Player::CheckCounters() {
  FindLasting(Kind::Books, [this] {
    const auto& services = *_game->Services();
    auto wrong = FindWrongCounters(services);
    const auto level = std::to_string(services.DataRoot()->CurrentPlayer().Get().Level());
    const auto* const object = _game->Driver.Find("MainScreenPanel/TopMenu/Level/Number");
    // While the number is inactive, it needn't be up to date.
    const bool isOn = object && object->IsActiveInHierarchy();
    const std::string shown = isOn ? object->Get<Platform::Label>()->Text() : level;
    if (shown != level) wrong.push_back("level " + level + " is shown as " + shown);
    return wrong;
  });
}

// Checks that what the player reads is true and in his language, and that buttons disappear when
// their battle or offer is over.
void Player::CheckPromises() {
  // Differences are accepted in two cases: gems that are bought after a defeat pay for the revival
  // at once, and a button that was pressed again may cost twice.
  const bool isRevived = TopScreen() == PanelType::Battle && _action.starts_with("Purchase");
  for (const std::string& broken : _promises.FindBroken(*_game->Services()))
    if (!isRevived && !_hasInsisted) Find(Kind::Books, _action + ' ' + broken);
  FindLasting(Kind::Flaw, [this] {
    auto texts = FindForeignTexts(*_game->Services());
    if (!texts.empty() && !DoesServerKnowLanguage(*_game->Services(), _folder / "server"))
      texts.clear();
    return texts;
  });
  FindLasting(Kind::Flaw, [this] {
    std::vector<std::string> outlived;
    for (const Touchable& each : FindTouchables())
      if (IsOutlived(*each.Object, *_game->Services()))
        outlived.push_back(each.Name + " still works although its battle or offer is over");
    return outlived;
  });
  FindLasting(Kind::Flaw, [this] { return _countdowns.FindEnded(); });
  _countdowns.Remember();
}

// Refreshing a badge must not change it.
void Player::CheckBadges() {
  const auto badges = Platform::Runtime::Current().FindAll<Ui::CollectBadge>();
  const std::vector<Platform::Handle<Ui::CollectBadge>> all(badges.begin(), badges.end());
  for (const auto& badge : all) {
    if (!badge || !badge->IsActiveAndEnabled()) continue;
    const std::string shown = ActiveParts(badge->Object());
    badge->Refresh();
    const std::string fresh = ActiveParts(badge->Object());
    if (shown == fresh) continue;
    Find(Kind::Books, badge->Object().Path() + " shows '" + shown + "' for '" + fresh + "'");
  }
}

// Warnings count as faults of the game, too, except during the trouble of `PlayInBadWorld`.
void Player::CheckLog() {
  for (const std::string& line : _log) {
    // If a game pass ended while the player slept, there is no new one until the game asks for it.
    const bool isPassOver = _action == "sleep" && line == "Warning: Game pass offer not found!";
    if (line.starts_with("Warning: ") && !_isWorldBad && !isPassOver) Find(Kind::Error, line);
  }
}

void Player::CheckAll() {
  if (_isWorldBad) return;
  const auto complaints = _game->Server.Complaints();
  _complaints = std::min(_complaints, complaints.size());  // a new server has no complaints yet
  for (; _complaints < complaints.size(); ++_complaints)
    Find(Kind::Complaint, complaints[_complaints]);
  if (TopScreen() == PanelType::Reload) {
    Find(Kind::Restart, _game->Driver.TextOf("GameReloadPanel/Window/Message"));
  }
  CheckBooks();
  const auto* const services = _game->Services();
  if (!_options.IsEndurance && services && services->Currencies()) {
    CheckCounters();
    FindLasting(Kind::Books, [this] { return FindWrongBattle(*_game->Services()); });
    CheckPromises();
    CheckBadges();
    CheckLook();
  }
  if (_stepsWithoutButtons == kLongestWait) {
    Find(Kind::DeadEnd, "there is nothing to touch at " + CurrentPlace());
  }
  if (_triesToLeave > 20) {
    Find(Kind::DeadEnd, "no way out of " + CurrentPlace());
    _stepsHere = _triesToLeave = 0;
    const auto top = _game->Services()->PanelsManager()->GetTopMostPanel();
    if (top) top->PanelBehaviour()->Close();
  }
}

std::optional<PanelType> Player::TopScreen() const {
  const auto* const services = _game->Services();
  const auto* const panels = services ? services->PanelsManager() : nullptr;
  const auto top = panels ? panels->GetTopMostPanel() : nullptr;
  return top ? std::optional(top->Type()) : std::nullopt;
}

std::string Player::CurrentPlace() const {
  const auto screen = TopScreen();
  if (!screen) return "start";
  const auto top = _game->Services()->PanelsManager()->GetTopMostPanel();
  const auto tab = top->PanelBehaviour() ? top->PanelBehaviour()->CurrentTab() : std::nullopt;
  return std::string(Base::EnumText(*screen)) + (tab ? "." + std::to_string(tab->Index()) : "");
}

void Player::Note(const std::string& step) {
  _trail.push_back(std::to_string(_step) + " " + CurrentPlace() + ": " + step);
  if (_trail.size() > kTrail) _trail.erase(_trail.begin());
  _steps << _trail.back() << std::endl;
}

void Player::Find(Kind kind, const std::string& what) {
  if (kind == Kind::NoEffect && MayHaveNoEffect(what)) return;
  if (!_known.insert(what).second) return;
  _findings.push_back({kind, what, _step, _trail, _game->Driver.Dump()});
  const auto file = _reports / std::to_string(_findings.size());
  _game->Driver.Picture(file.string() + ".png");
  std::ofstream text(file.string() + ".txt");
  text << what << "\n\n";
  for (const std::string& step : _trail)
    text << step << '\n';
  text << '\n' << _findings.back().Screen << "\nthe log of this step\n";
  for (const std::string& line : _log)
    text << line << '\n';
}

std::string Player::LastStep() const {
  return (_trail.empty() ? "" : _trail.back()) + " #" + std::to_string(_fingerprint);
}

std::map<PanelType, Journey> Player::Journeys() const {
  std::map<PanelType, Journey> journeys;
  for (const auto& [screen, way] : _ways) {
    Journey& journey = journeys[screen];
    const auto home = std::find_if(way.rbegin(), way.rend(), [](const std::string& step) {
      return step.find(" MainScreen.") != step.npos;
    });
    for (auto step = home == way.rend() ? way.begin() : home.base() - 1; step != way.end(); ++step)
      journey.Way += (journey.Way.empty() ? "" : " > ") + step->substr(step->find(": ") + 2);
    const auto exit = std::ranges::find_if(_exits, [&](const auto& each) {
      const std::string_view place = each.first;
      return place.substr(0, place.find('.')) == Base::EnumText(screen);
    });
    if (exit != _exits.end()) journey.Exit = exit->second;
  }
  return journeys;
}

}  // namespace Robot
