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

enum class Trouble;  // of the world

// What no player should meet, and how he got there.
struct Finding {
  Kind Is;
  std::string What;
  int Step = 0;
  std::vector<std::string> Trail;  // the last steps
  std::string Screen;              // as text
};

// A screen and the way there from home: buttons as `Platform::TestDriver` finds them, "back",
// "sleep 8" for hours, "fight" to the end of a battle, "hold" and "drag" before the name of a
// thing. A way that begins with "play" waits for the screen while he plays freely. Without a way he
// finds the screen by pressing everything on the others.
struct Visit {
  Brannick::PanelType Screen;
  std::vector<std::string> Way = {};
};

// The steps from home that first opened a screen, and the one that left it.
struct Journey {
  std::string Way;
  std::string Exit;
  RECORD(Way, Exit);
};

// What a player has seen.
struct Journal {
  std::map<Brannick::PanelType, Journey> Screens;
  std::map<std::string, int> Buttons;  // how often he pressed each
  RECORD(Screens, Buttons);
};

// Plays the game as a curious person does: he presses what he has not pressed yet, and notes what
// he doesn't like. The same seed makes the same steps.
class Player : public Base::Living {
 public:
  struct Options {
    std::uint32_t Seed = 1;
    bool IsVeteran = false;
    bool HasTutorials = false;
    double EnemyStrength = 1;
    // He never ends the game, takes his time, and doesn't look closely: that would take too long.
    bool IsEndurance = false;
    // Whoever has it presses everything twice, so far apart. That turns switches back. At times he
    // presses "back" before he sees what has come.
    std::chrono::milliseconds Haste{};
  };
  explicit Player(const Options& options);
  ~Player();

  void Play(int steps);
  // Each in turn.
  void Go(const std::vector<Visit>& visits);
  // On all these screens he presses everything.
  void Explore(const std::vector<Visit>& visits);
  // Meanwhile the server fails, the client is killed, clocks jump. Each time the world becomes good
  // again, and he must be able to go on. `only` names one kind of trouble.
  void PlayInBadWorld(int incidents, std::string_view only = "");

  int PlayedMinutes() const;  // of the game's time, without the hours slept
  RunningGame& Game() { return *_game; }
  const std::vector<Finding>& Findings() const { return _findings; }
  // All steps, and a picture and a text for each finding.
  const std::filesystem::path& Reports() const { return _reports; }
  // With a number that is another one when he has seen anything else so far.
  std::string LastStep() const;
  Journal WriteJournal() const { return {Journeys(), _buttons}; }

 private:
  struct Place {  // a screen, or one of its tabs
    std::set<std::string> Buttons;
    std::map<std::string, std::string> LeadTo;  // other places, by the button
    int VainLooks = 0;                          // in a row, that found nothing new to press
  };
  using Look = std::map<std::int32_t, std::string>;  // texts by the ids of their objects

  // The program, on the data that the last run has left.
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
  // One step: what he does, and what comes of it.
  using Action = std::function<void(const std::vector<Touchable>&)>;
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
  void Take(const std::string& stretch);
  void TapNamed(const std::string& name, const std::string& how);
  void Fight();
  bool IsAutomatic();
  bool IsHasty() const { return _options.Haste.count() > 0; }
  void Act(const std::vector<Touchable>& touchables);
  void Tap(const Touchable& touchable, bool isLong);
  void TapTwice(const Touchable& touchable);
  void Insist(const Touchable& touchable);
  int ChooseBreak();
  void Sleep(int hours);
  void ChangeWindow();
  void GoBack();
  void DragSomething();
  void Drag(const Touchable& thing, Platform::Vector2 way);
  const Touchable* ChooseTile(const std::vector<Touchable>& touchables);
  const Touchable* Choose(const std::vector<Touchable>& touchables);
  // The first button of the shortest way to a place with buttons that were never pressed.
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
  // What is still there after some seconds.
  void FindLasting(Kind kind, const std::function<std::vector<std::string>()>& look);

  const Options _options;
  const std::filesystem::path _folder;
  const std::filesystem::path _reports;
  std::mt19937 _random;
  std::int64_t _now = 1'780'000'000;
  std::chrono::nanoseconds _played{};  // in former runs of the program
  std::unique_ptr<RunningGame> _game;
  double _patience = 60;     // however busy the machine is
  bool _isMisled = false;    // about what the server has
  bool _isWorldBad = false;  // errors and restarts are no wonder then
  int _step = 0;
  std::ofstream _steps;
  std::vector<std::string> _trail;
  std::size_t _fingerprint = 0;
  std::vector<Finding> _findings;
  std::set<std::string> _known;  // what was found already

  std::map<std::string, Place> _places;
  std::map<std::string, int> _buttons;                            // how often each was pressed
  std::map<Brannick::PanelType, std::vector<std::string>> _ways;  // the steps that led to a screen
  std::map<std::string, std::string> _exits;                      // how places were left first
  std::set<Brannick::PanelType> _seen;                            // on this visit
  std::optional<Brannick::PanelType> _goal;                       // of this visit
  bool _isReturning = false;                                      // if the way still leads there
  int _searches = 0;                 // steps since he found a new button
  std::set<std::string> _left;       // places, by the back button since he tapped something
  std::set<std::string> _ownPlaces;  // where he presses everything; all when there are none
  // Buttons that he hasn't pressed, and what he did before he saw them: he repeats that.
  std::map<std::string, std::string> _shown;
  Countdowns _countdowns;

  // Of this step.
  std::vector<std::string> _log;
  std::string _action;
  std::string _vain;  // the button that was tapped in the step before, and nothing happened
  Platform::Vector2 _touched;
  bool _hasInsisted = false;
  Look _before;
  Promises _promises;
  int _requestsBefore = 0;  // reports go their own ways and don't count
  size_t _linksBefore = 0;
  bool _hasChanged = false;
  size_t _complaints = 0;
  int _stepsHere = 0;
  int _triesToLeave = 0;
  int _stepsWithoutButtons = 0;
};

}  // namespace Robot
