// Visits given screens and presses everything there.
#include <algorithm>
#include <regex>

#include "app/contract/panel_type.h"
#include "app/contract/panels_manager.h"
#include "base/enum_names.h"
#include "base/number_text.h"
#include "platform/scene/game_object.h"
#include "tests/robot/board.h"
#include "tests/robot/robot.h"
#include "tests/robot/tours.h"

namespace Robot {

using Brannick::PanelType;

namespace {

// Returns whether the button's name matches. If it is just "Button", the name of its parent counts.
bool Matches(std::string_view button, const std::regex& names) {
  constexpr std::string_view part = "/Button";
  if (button.ends_with(part)) button.remove_suffix(part.size());
  return std::regex_match(button.begin(), button.end(), names);
}

// Returns whether a button opens a page, or a list that covers others.
bool IsPage(std::string_view button) {
  static const std::regex names(".*/((Tabs|Buttons|Bar|More)/\\w+|ToRow)");
  return Matches(button, names);
}

// Returns whether a button closes a screen on which the back button may not help.
bool LeadsOut(std::string_view button) {
  static const std::regex names(
      "SummonAnimationScreen|DialoguePanel/Skip|"
      ".*/(Window/Right|Close|Cross|Back|Leave|Next|Later|Claim|Collect|Yes|No|Done)");
  return Matches(button, names);
}

// Returns the button's place in the order of pressing: first come buttons that change nothing, last
// those that work only once.
int Turn(std::string_view button) {
  static const std::regex uses(".*/(Buy|Unlock|Use|Merge|Ready|Fight.*|BottomMenu/.*)");
  static const std::regex decisions(
      ".*/(Window/Left|Yes|No|Claim|Collect|States|Take|Great|Four|MergeAll|Start)");
  static const std::regex all(".*All/Look");
  return Matches(button, all)         ? 5
         : Matches(button, decisions) ? 4
         : LeadsOut(button)           ? 3
         : Matches(button, uses)      ? 2
         : IsPage(button)             ? 1
                                      : 0;
}

// Returns whether the same steps lead to the screen again. Fights and restarts may lead elsewhere
// the second time.
bool CanReturn(const Visit& visit) {
  return std::ranges::none_of(visit.Way, [](const std::string& stretch) {
    return stretch == "home" || stretch == "fight" || stretch == "restart";
  });
}

// Returns whether the game itself opens the screen while the player plays.
bool IsLed(const Visit& visit) {
  return !visit.Way.empty() && visit.Way.front() == "play";
}

}  // namespace

void Player::Go(const std::vector<Visit>& visits) {
  for (const Visit& visit : visits) {
    _seen.clear();
    Walk(visit);
    if (_seen.contains(visit.Screen)) continue;
    Find(Kind::Missing,
         std::string(Base::EnumText(visit.Screen)) + " doesn't open by " + visit.Way.back());
  }
}

// Takes the visit's steps, but stops when the screen is open, since some screens open by
// themselves.
void Player::Walk(const Visit& visit) {
  const bool isLed = IsLed(visit);
  for (int i = 0; isLed && i < 300 && !_seen.contains(visit.Screen); ++i)
    Play(1);
  if (!isLed && visit.Way.front() != "home") GoHome();
  if (!isLed && visit.Screen != PanelType::MainScreen) _goal = visit.Screen;
  for (const std::string& stretch : visit.Way)
    if (stretch != "play" && !IsAtGoal()) TakeStep(stretch);
  See();
  _goal.reset();
}

bool Player::IsAtGoal() const {
  return _goal && TopScreen() == _goal;
}

void Player::Explore(const std::vector<Visit>& visits) {
  for (const Visit& visit : visits)
    if (visit.Way.empty()) _ownPlaces.insert(Base::EnumText(visit.Screen));
  for (const Visit& visit : visits) {
    if (visit.Way.empty()) continue;
    Go({visit});
    if (IsLed(visit)) continue;
    _ownPlaces.insert(CurrentPlace());
    PressAll(visit);
  }
  for (const Visit& visit : visits) {
    if (!_ways.contains(visit.Screen))
      Find(Kind::Missing, "no button leads to " + std::string(Base::EnumText(visit.Screen)));
  }
}

// Presses everything on the screens of the tour, until the player knows no way to another new
// button.
void Player::PressAll(const Visit& visit) {
  const std::string goal = CurrentPlace();
  bool isDone = false;
  for (_searches = 0; _searches < 12 && !isDone; ++_searches) {
    if (IsAtHome() && goal != CurrentPlace() && HasNews(goal) && CanReturn(visit)) {
      _isReturning = true;
      Walk(visit);
      _isReturning = false;
      _searches += 3;
    }
    Do([&](const std::vector<Touchable>& touchables) {
      if (PressNew(touchables)) return;
      const std::string way = FindWayToNews(CurrentPlace());
      const auto next = std::ranges::find(touchables, way, &Touchable::Name);
      if (next != touchables.end()) return Tap(*next, false);
      isDone = way.empty() && IsAtHome();
      isDone ? Note(_action = "look around") : Leave(touchables);
    });
  }
}

// Returns whether the player presses everything at this place. In a tour, he does so on the tour's
// own screens, otherwise on all.
bool Player::IsOwn(const std::string& place) const {
  return _ownPlaces.empty() || _ownPlaces.contains(place) ||
         _ownPlaces.contains(place.substr(0, place.find('.')));
}

// Returns whether the place has buttons that were never pressed. The player gives up after some
// steps, since a button that he saw once may not appear again.
bool Player::HasNews(const std::string& name) const {
  constexpr int longestSearch = 5;  // steps
  const auto place = _places.find(name);
  if (!IsOwn(name) || place == _places.end()) return IsOwn(name);
  const auto isNew = [this](const std::string& button) {
    return _buttons.at(button) == 0 && !MayStayUnpressed(button);
  };
  return place->second.VainLooks < longestSearch &&
         std::ranges::any_of(place->second.Buttons, isNew);
}

// Presses a new button, or repeats the action that made it appear if it can't be seen now. Returns
// false if there is nothing new here.
bool Player::PressNew(const std::vector<Touchable>& touchables) {
  if (_ownPlaces.empty() || !IsOwn(CurrentPlace())) return false;
  const Touchable* choice = nullptr;
  for (const Touchable& each : touchables) {
    if (each.Name == _tapWithoutEffect && each.Point == _touched &&
        !MayHaveNoEffect(_tapWithoutEffect)) {
      RetryTap(each);
      return true;
    }
    if (_buttons[each.Name] > 0 || MayStayUnpressed(each.Name)) continue;
    if (!choice || Turn(each.Name) < Turn(choice->Name)) choice = &each;
  }
  if (choice) _searches = 0;
  for (const std::string& button : _places[CurrentPlace()].Buttons) {
    if (choice || _buttons[button] > 0 || MayStayUnpressed(button)) continue;
    const auto shower = std::ranges::find(touchables, _shown[button], &Touchable::Name);
    if (shower != touchables.end()) choice = &*shower;
    _shown.erase(button);
  }
  for (const Touchable& each : touchables) {
    if (choice || !HasNews(CurrentPlace())) break;
    if (IsPage(each.Name) && _buttons[each.Name] < 4) choice = &each;
  }
  if (choice) Tap(*choice, false);
  return choice != nullptr;
}

// Opens the main screen and closes the popups that greet the player there. They open one after the
// other, a moment after he has arrived.
void Player::GoHome() {
  const auto isAway = [this] { return !IsAtHome(); };
  for (int i = 0; i < 60 && _game->Driver.RunUntil(isAway, 2) && !IsAtGoal(); ++i) {
    Do([this](const std::vector<Touchable>& touchables) {
      if (TopScreen() == PanelType::MainScreen || !PressNew(touchables)) Leave(touchables);
    });
  }
}

bool Player::IsAtHome() const {
  return CurrentPlace() == "MainScreen.3";
}

// Uses the back button first, and if that hasn't helped, another button.
void Player::Leave(const std::vector<Touchable>& touchables) {
  const auto home =
      std::ranges::find(touchables, "MainScreenPanel/BottomMenu/Home", &Touchable::Name);
  if (home != touchables.end()) return Tap(*home, false);
  std::vector<Touchable> exits;
  std::ranges::copy_if(touchables, std::back_inserter(exits), &LeadsOut, &Touchable::Name);
  if (_left.insert(CurrentPlace()).second || exits.empty()) return GoBack();
  const auto timesPressed = [this](const Touchable& each) { return _buttons[each.Name]; };
  Tap(*std::ranges::min_element(exits, {}, timesPressed), false);
}

void Player::TakeStep(const std::string& stretch) {
  const size_t blank = stretch.find(' ');
  const std::string word = stretch.substr(0, blank);
  if (stretch == "fight") return Fight();
  if (stretch == "home") return GoHome();
  if (stretch == "collect") {
    const auto isPaid = [this] { return TopScreen() == PanelType::RewardsPopup; };
    while (_game->Driver.RunUntil(isPaid, 3))
      TakeStep("RewardsPopup/Collect");
    return;
  }
  Do([&](const auto&) {
    if (stretch == "back") return GoBack();
    if (stretch == "reinstall") return Reinstall();
    if (stretch == "restart") {
      Note("restart");
      return StartGame();
    }
    if (word == "sleep") return Sleep(Base::ParseWhole<int>(stretch.substr(blank + 1)).value());
    const bool isHow = word == "hold" || word == "drag";
    TapNamed(isHow ? stretch.substr(blank + 1) : stretch, isHow ? word : "tap");
  });
}

// Waits until the object can be touched, since it may still be moving.
void Player::TapNamed(const std::string& name, const std::string& how) {
  const Platform::GameObject* object = nullptr;
  for (int i = 0; i < 20; ++i) {
    object = _game->Driver.Find(name);
    for (const Touchable& each : FindTouchables()) {
      if (!object || !each.Object->IsBelow(*object)) continue;
      if (how != "drag") return Tap(each, how == "hold");
      return Drag(each, {0, 500});
    }
    _game->Driver.Step(10);
  }
  _action = "missing";
  Note("look for " + name);
  if (_isReturning) return;
  const auto refusal = _game->Driver.Tap(name);
  Find(Kind::Missing, refusal ? name + " isn't among the things to touch" : refusal.message());
}

// Plays by auto battle to the end. Everything that opens in between is read and closed.
void Player::Fight() {
  const auto isOver = [this] {
    using enum PanelType;
    const auto top = TopScreen();
    return top == BattleVictory || top == BestScoreEventVictory || top == BattleDefeat;
  };
  bool wasAutomatic = false;
  for (int i = 0; i < 60 && !isOver(); ++i) {
    Do([&](const auto&) {
      if (TopScreen() != PanelType::Battle) return GoBack();
      if (!IsAutomatic()) {
        // If auto battle has stopped during the battle, taps the tile that the board suggests.
        // Otherwise, or without a suggestion, switches auto battle on.
        const auto hasHint = [] { return !FindHint().empty(); };
        const bool follows = wasAutomatic && _game->Driver.RunUntil(hasHint, 10);
        return TapNamed(follows ? FindHint() : "BattlePanel/Auto", "tap");
      }
      wasAutomatic = true;
      Note("wait");
      _action = "wait";
      static_cast<void>(
          _game->Driver.RunUntil([&] { return TopScreen() != PanelType::Battle; }, 10));
    });
  }
  if (!isOver()) Find(Kind::DeadEnd, "the battle doesn't end");
}

// Starts the game on a device that has lost all files, but still has its account.
void Player::Reinstall() {
  Note("reinstall");
  EndGame();
  std::filesystem::remove_all(_folder / "device");
  StartGame();
}

}  // namespace Robot
