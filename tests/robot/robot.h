#pragma once

#include <array>
#include <chrono>
#include <cstdint>
#include <fstream>
#include <functional>
#include <map>
#include <optional>
#include <random>
#include <set>
#include <string>
#include <vector>

#include "app/contract/forward.h"
#include "base/enum_names.h"
#include "base/liveness.h"
#include "base/record.h"
#include "tests/robot/promises.h"
#include "tests/robot/touchables.h"
#include "tests/support/application/running_game.h"

namespace Robot {

enum class Kind { Error, Complaint, Restart, Blocked, Books, DeadEnd, NoEffect, Missing, Flaw };
constexpr auto EnumNames(Kind) {
  using enum Kind;
  return std::to_array<Base::EnumEntry>({{Error, "error"},
                                         {Complaint, "complaint of the server"},
                                         {Restart, "restart"},
                                         {Blocked, "blocked input"},
                                         {Books, "books that differ"},
                                         {DeadEnd, "dead end"},
                                         {NoEffect, "button without effect"},
                                         {Missing, "missing screen or button"},
                                         {Flaw, "flaw"}});
}

enum class Trouble;  // see bad_world.cpp

// A fault that no player should meet, and the steps that led to it.
struct Finding {
  Kind Is;
  std::string What;
  int Step = 0;
  std::vector<std::string> Trail;  // the last steps
  std::string Screen;              // all that was visible, as text
};

// A screen, and the steps that lead there from the main screen:
// - a button, as `Platform::TestDriver` finds it; "hold" or "drag" may be in front of its name
// - "back", "home", "restart", "reinstall"
// - "sleep 8": the game is in the background for 8 hours
// - "fight": plays to the end of a battle
// - "collect": closes the popups with rewards
// - "play", as the first step: plays freely until the screen opens
// Without steps, the player finds the screen by pressing everything on the other screens.
struct Visit {
  Brannick::PanelType Screen;
  std::vector<std::string> Way = {};
};

// How the player first reached a screen from the main screen, and how he left it.
struct Journey {
  std::string Way;
  std::string Exit;
  RECORD(Way, Exit);
};

// The screens and buttons that a player has seen.
struct Journal {
  std::map<Brannick::PanelType, Journey> Screens;
  std::map<std::string, int> Buttons;  // how often each was pressed
  RECORD(Screens, Buttons);
};

// Plays the game as a curious person does: presses buttons that he hasn't pressed yet, and notes
// faults. The same seed gives the same steps.
class Player : public Base::Living {
 public:
  struct Options {
    std::uint32_t Seed = 1;
    bool IsVeteran = false;
    bool HasTutorials = false;
    double EnemyStrength = 1;
    // Plays for hours: never quits the game, takes his time, and leaves out checks that take too
    // long.
    bool IsEndurance = false;
    // If not 0, the player taps everything twice, with this time between the taps. Sometimes he
    // also presses "back" soon afterwards, even before a new screen has opened.
    std::chrono::milliseconds Haste{};
  };
  explicit Player(const Options& options);
  ~Player();

  void Play(int steps);
  // Makes these visits one after the other.
  void Go(const std::vector<Visit>& visits);
  // Makes these visits, and presses everything on their screens.
  void Explore(const std::vector<Visit>& visits);
  // Plays while the server fails, the client is killed or clocks jump. After each incident all is
  // well again, and the player must be able to continue. If `only` isn't empty, all incidents are
  // of this kind.
  void PlayInBadWorld(int incidents, std::string_view only = "");

  int PlayedMinutes() const;  // in the game's time, without the hours slept
  RunningGame& Game() { return *_game; }
  const std::vector<Finding>& Findings() const { return _findings; }
  // The folder with all steps, and with a picture and a text for each finding.
  const std::filesystem::path& Reports() const { return _reports; }
  // Returns the last step, with a number that depends on all that the player has seen so far.
  std::string LastStep() const;
  Journal WriteJournal() const { return {Journeys(), _buttons}; }

 private:
  struct Place {  // a screen, or one of its tabs
    std::set<std::string> Buttons;
    std::map<std::string, std::string> LeadTo;  // the place that each button leads to
    int VainLooks = 0;                          // steps in a row without a new button
  };
  using Look = std::map<std::int32_t, std::string>;  // texts by the ids of their objects

  // Start and end the program. Each run continues with the data of the run before.
  void StartGame();
  void EndGame();
  void Reinstall();
  void Begin(Trouble trouble);
  void MeetTrouble(Trouble trouble, const std::vector<std::string>& way, const std::string& name);
  bool TapIfThere(const std::string& button);
  void KillGame();
  void EndIncident(const std::string& name);
  void ReadMessages(const std::string& name);
  void Watch(const std::function<void()>& play);
  // What the player does in a step. The argument lists all objects that he can touch.
  using Action = std::function<void(const std::vector<Touchable>&)>;
  // Makes one step: calls `action` and checks the result.
  void Do(const Action& action);
  void DoOnce(const Action& action);
  void Walk(const Visit& visit);
  bool IsAtGoal() const;
  bool IsAtHome() const;
  void PressAll(const Visit& visit);
  bool IsOwn(const std::string& place) const;
  bool HasNews(const std::string& place) const;
  bool PressNew(const std::vector<Touchable>& touchables);
  void Leave(const std::vector<Touchable>& touchables);
  void GoHome();
  void TakeStep(const std::string& stretch);
  void TapNamed(const std::string& name, const std::string& how);
  void Fight();
  bool IsAutomatic();
  bool IsHasty() const { return _options.Haste.count() > 0; }
  void Act(const std::vector<Touchable>& touchables);
  void Tap(const Touchable& touchable, bool isLong);
  void TapTwice(const Touchable& touchable);
  void RetryTap(const Touchable& touchable);
  int ChooseBreak();
  void Sleep(int hours);
  void ChangeWindow();
  void GoBack();
  void DragSomething();
  void Drag(const Touchable& thing, Platform::Vector2 way);
  const Touchable* ChooseTile(const std::vector<Touchable>& touchables);
  const Touchable* Choose(const std::vector<Touchable>& touchables);
  // Returns the first button on the shortest way to a place with buttons that were never pressed.
  std::string FindWayToNews(const std::string& from) const;

  void Remember(const std::string& place, const std::vector<Touchable>& touchables);
  void See();
  void Rest();
  int LongestStay() const;
  std::string Awaited() const;
  bool IsBlocked() const;
  bool HadEffect() const;
  void CheckBooks();
  void CheckCounters();
  void CheckPromises();
  void CheckBadges();
  void CheckLook();
  void CheckAll();
  void CheckLog();

  std::map<Brannick::PanelType, Journey> Journeys() const;
  std::string CurrentPlace() const;
  std::optional<Brannick::PanelType> TopScreen() const;
  int Random(int count) { return static_cast<int>(_random() % static_cast<unsigned>(count)); }
  void Note(const std::string& step);
  void Find(Kind kind, const std::string& what);
  // Reports only faults that are still there after some seconds.
  void FindLasting(Kind kind, const std::function<std::vector<std::string>()>& look);

  const Options _options;
  const std::filesystem::path _folder;
  const std::filesystem::path _reports;
  std::mt19937 _random;
  std::int64_t _now = 1'780'000'000;
  std::chrono::nanoseconds _played{};  // in earlier runs of the program
  std::unique_ptr<RunningGame> _game;
  double _jobTimeout = 60;   // seconds; long enough for a busy machine
  bool _isMisled = false;    // the client may have wrong data
  bool _isWorldBad = false;  // whether errors and restarts are expected
  int _step = 0;
  std::ofstream _steps;
  std::vector<std::string> _trail;
  std::size_t _fingerprint = 0;
  std::vector<Finding> _findings;
  std::set<std::string> _known;  // faults that were found already

  std::map<std::string, Place> _places;
  std::map<std::string, int> _buttons;                            // how often each was pressed
  std::map<Brannick::PanelType, std::vector<std::string>> _ways;  // the steps that led to a screen
  std::map<std::string, std::string> _exits;  // the action that first left each place
  std::set<Brannick::PanelType> _seen;        // screens seen on this visit
  std::optional<Brannick::PanelType> _goal;   // the screen to visit
  bool _isReturning = false;                  // repeats old steps, so a missing button is no fault
  int _searches = 0;                          // steps since the last new button
  std::set<std::string> _left;                // places left by "back" since the last tap
  std::set<std::string> _ownPlaces;           // where to press everything; empty means everywhere
  // For each button that was never pressed, the action that made it appear. The player repeats this
  // action.
  std::map<std::string, std::string> _shown;
  Countdowns _countdowns;

  // The following fields belong to the current step.
  std::vector<std::string> _log;
  std::string _action;
  std::string _tapWithoutEffect;  // the button that was tapped without effect in the step before
  Platform::Vector2 _touched;
  bool _hasInsisted = false;
  Look _before;
  Promises _promises;
  int _requestsBefore = 0;  // requests to "api/" before the step; error reports go elsewhere
  size_t _linksBefore = 0;
  bool _hasChanged = false;
  size_t _complaints = 0;
  int _stepsHere = 0;
  int _triesToLeave = 0;
  int _stepsWithoutButtons = 0;
};

}  // namespace Robot
