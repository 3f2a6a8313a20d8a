#include <algorithm>
#include <array>
#include <utility>

#include "app/contract/panel_type.h"
#include "app/contract/panels_manager.h"
#include "data/tables/player/server_state.h"
#include "framework/services/storage/file_storage.h"
#include "platform/device/host.h"
#include "tests/robot/robot.h"
#include "tests/support/tables/written_tables.h"

namespace Robot {

using namespace Brannick;
using Brannick::Server::GameServer;

enum class Trouble {
  ServerErrors,
  CutAnswers,
  Noise,
  LateAnswer,
  VeryLateAnswer,
  OldAnswers,
  LostAnswer,  // the server stops after it has saved, but before it answers
  DeadServer,
  ServerDeadForMinutes,
  ClosedServer,
  OtherDate,
  KilledGame
};
constexpr auto EnumNames(Trouble) {
  using enum Trouble;
  return std::to_array<Base::EnumEntry>({{ServerErrors, "ServerErrors"},
                                         {CutAnswers, "CutAnswers"},
                                         {Noise, "Noise"},
                                         {LateAnswer, "LateAnswer"},
                                         {VeryLateAnswer, "VeryLateAnswer"},
                                         {OldAnswers, "OldAnswers"},
                                         {LostAnswer, "LostAnswer"},
                                         {DeadServer, "DeadServer"},
                                         {ServerDeadForMinutes, "ServerDeadForMinutes"},
                                         {ClosedServer, "ClosedServer"},
                                         {OtherDate, "OtherDate"},
                                         {KilledGame, "KilledGame"}});
}

namespace {

const std::string Auto = "BattlePanel/Auto";

// The buttons that the player taps one after the other, beginning at the main screen. The trouble
// begins just before the last button, which sends a request to the server.
struct Deed {
  std::string Name;
  std::vector<std::string> Way;
};

const std::vector<Deed>& Deeds() {
  static const std::vector<Deed> deeds{
      {"Battle", {"Home/Battle", "Foot/Fight"}},
      {"EndOfBattle", {"Home/Battle", "Foot/Fight", Auto}},
      {"Payment",
       {"BottomMenu/Shop", "ShopScreenPanel/Buttons/Gems",
        "Gems/OfferInstanceGridCollectionSlot[3]/Buy", "PurchaseConfirmationPopup/Yes"}},
      {"Summon",
       {"BottomMenu/Summon", "SummonCardInstanceBehaviour[3]", "SummonPreviewScreen/Summon"}},
      {"Claim", {"HomeScreenPanel/Chest", "IdleRewardsPopup/Collect"}},
      {"QuestClaim", {"Right/Quests", "QuestSlotBehaviour[Claim]/Claim"}},
      {"MissionClaim",
       {"BottomMenu/Explore", "ExploreScreenPanel/Missions", "MissionCard[Gems]/Action",
        "ConfirmationPopup/Right", "MissionCard[Claim]/Action"}},
      {"EventClaim", {"EventGridCollectionSlot[Gathering]/Card"}},
      {"Ascension",
       {"BottomMenu/Heroes", "DeckTab/Team/Slots[0]", "HeroInstanceDetailsScreen/Ascend",
        "AscendScreen/Auto", "AutoAscendPopup/Ascend"}},
      {"Anything", {}},
  };
  return deeds;
}

}  // namespace

// Combines each kind of trouble with each deed in turn.
void Player::PlayInBadWorld(int incidents, std::string_view only) {
  _jobTimeout = _game->JobTimeout = 1;
  std::vector<Trouble> troubles;
  for (const auto& [number, name] : Base::kEnumEntries<Trouble>)
    if (only.empty() || only == name) troubles.push_back(static_cast<Trouble>(number));
  std::vector<Deed> deeds = Deeds();
  std::ranges::shuffle(troubles, _random);
  std::ranges::shuffle(deeds, _random);
  // Sacrifices heroes first. With a full deck, the player couldn't summon, and a popup would stop
  // him before each battle.
  Go({{PanelType::MainScreen,
       {"BottomMenu/Heroes", "Foot/Level/LevelUp", "SelectMax", "Sheet/LevelUp"}}});
  for (size_t i = 0; i < static_cast<size_t>(incidents); ++i) {
    const size_t kind = i % troubles.size();
    const Deed& deed = deeds[(kind + i / troubles.size()) % deeds.size()];
    const std::string name =
        std::to_string(i) + "_" + std::string(Base::EnumText(troubles[kind])) + "_" + deed.Name;
    GoHome();
    Watch([&] { MeetTrouble(troubles[kind], deed.Way, name); });
    Play(1 + Random(3));
    _game->Driver.Picture((_reports / (name + "_later.png")).string());
    Watch([&] { EndIncident(name); });
    _isWorldBad = false;
    Play(2);
  }
}

// Taps the buttons of `way`. The trouble begins just before the last one.
void Player::MeetTrouble(Trouble trouble, const std::vector<std::string>& way,
                         const std::string& name) {
  for (size_t i = 0; i + 1 < way.size() && TapIfThere(way[i]); ++i)
    Rest();
  Note("begins: " + name);
  _isWorldBad = true;
  Begin(trouble);
  const int requests = _game->Server.CountRequests("api/");
  if (way.empty()) {
    Act(FindTouchables());
  } else {
    TapIfThere(way.back());
  }
  if (trouble == Trouble::LostAnswer) {
    static_cast<void>(
        _game->Driver.RunUntil([&] { return _game->Server.CountRequests("api/") != requests; }, 5));
    _game->Server.Stop();
  }
  // Waits for up to a second. A battle gets up to a minute, since its end has to reach the server.
  const int frames = Random(!way.empty() && way.back() == Auto ? 3600 : 60);
  for (int i = 0; i < frames && (i < 60 || TopScreen() == PanelType::Battle); ++i)
    _game->Driver.Step();
  _game->Driver.Picture((_reports / (name + ".png")).string());
  if (trouble == Trouble::KilledGame) KillGame();
}

// Taps a button, unless that isn't possible, for example because the player can't afford the
// purchase. Closes popups that may open on the way to a battle.
bool Player::TapIfThere(const std::string& button) {
  const bool isTapped = static_cast<bool>(_game->Driver.RunUntil(
      [&] {
        for (const char* const greeting : {"FullDeckPopup/Fight", "NewBattleItemPopup/Continue"})
          if (_game->Driver.IsSeen(greeting)) static_cast<void>(_game->Driver.Tap(greeting));
        if (button == Auto && IsAutomatic()) return true;
        return static_cast<bool>(_game->Driver.Tap(button));
      },
      5));
  Note((isTapped ? "tap " : "no ") + button);
  return isTapped;
}

void Player::Begin(Trouble trouble) {
  using std::chrono::milliseconds;
  GameServer& server = _game->Server;
  const auto answer = [&](Brannick::Server::Script script) {
    server.SetScript("api/", std::move(script));
  };
  const int times = 1 + Random(3);
  switch (trouble) {
    using enum Trouble;
    case ServerErrors:
      return answer({.Times = times, .Status = 503});
    case CutAnswers:
      return answer({.Times = times, .MissingBytes = 1 + static_cast<size_t>(Random(50))});
    case Noise: {
      // Sends at least 30 random bytes, since fewer could look like a text by chance.
      std::string noise(static_cast<size_t>(30 + Random(300)), ' ');
      for (char& each : noise)
        each = static_cast<char>(Random(256));
      _isMisled = true;
      return answer({.Times = times, .Text = noise});
    }
    case LateAnswer:
      return answer({.Times = 1, .Delay = milliseconds(2000)});
    case VeryLateAnswer:
      return answer({.Times = 1, .Delay = milliseconds(10'000)});
    case OldAnswers:
      _isMisled = true;
      return answer({.Times = times, .IsOld = true});
    case LostAnswer:
      return answer({.Delay = std::chrono::minutes(1)});
    case DeadServer:
      return server.Stop();
    case ServerDeadForMinutes:
      server.Stop();
      for (int i = 0; i < 600; ++i)
        _game->Runtime.Step(0.3);
      return;
    case ClosedServer: {
      const auto alert = WrittenBytes<Tables::Alert>("{Type: Maintenance, Msg: \"3600\"}");
      server.SetScript("unlogged/", {.Tables = {{"Alert", alert}}});
      return answer({.Tables = {{"Alert", alert}}});
    }
    case OtherDate: {
      auto& clock = Platform::Host::Current().ManualClock();
      return clock.SetNow(clock.Now() + std::chrono::hours(Random(100) - 50));
    }
    case KilledGame:
      return;
  }
}

// Ends the game like a crash: all that it hasn't written to disk yet is lost.
void Player::KillGame() {
  Note("the game is killed");
  const auto device = _folder / "device";
  const auto killed = _folder / "killed";
  std::filesystem::remove_all(killed);
  std::filesystem::copy(device, killed, std::filesystem::copy_options::recursive);
  _game->Server.Stop();
  EndGame();
  std::filesystem::remove_all(device);
  std::filesystem::rename(killed, device);
  StartGame();
}

// Ends the trouble. The player reads and confirms all messages, and the game must soon work again.
void Player::EndIncident(const std::string& name) {
  _game->Server.ClearScripts();
  _game->Server.Start();
  Note("the world is good again");
  const auto hasRecovered = [&] {
    return Awaited().empty() && !IsBlocked() && TopScreen() && TopScreen() != PanelType::Reload;
  };
  // Waits until the game has worked for 3 seconds, since effects of the trouble may come late.
  for (int i = 0, quietSeconds = 0; i < 120 && quietSeconds < 3; ++i) {
    ReadMessages(name);
    _game->Driver.Advance(1);
    quietSeconds = hasRecovered() ? quietSeconds + 1 : 0;
  }
  if (!hasRecovered()) Find(Kind::Blocked, "doesn't recover, waits for " + Awaited());
  // The client can't recognize an outdated answer, and it takes random bytes for a refusal. In both
  // cases, it only gets the true data at the next login.
  if (std::exchange(_isMisled, false)) StartGame();
  // Finds out whether the player has paid for something that he hasn't received yet.
  const Ostrel::Vantic::FileStorage files(_folder / "device");
  const std::string pending = "store/pending_purchases";
  const auto isPaidFor = [&] {
    return files.FileExists(pending) && files.LoadText(pending).value_or("[]") != "[]";
  };
  // If the shop's answer was lost, the goods come after the next start.
  if (isPaidFor()) StartGame();
  for (int i = 0; i < 30 && isPaidFor(); ++i)
    _game->Driver.Advance(1);
  if (isPaidFor()) Find(Kind::Books, "goods that were paid for don't come");
}

// Reads and confirms the game's messages. A message with technical terms is a fault, since only
// developers would understand it.
void Player::ReadMessages(const std::string& name) {
  for (const auto& [window, button] : {std::pair{"GameReloadPanel/Window", "/OkButtonClicked"},
                                       {"ReloadPopup", "/Ok"},
                                       {"Maintenance", "/Play"}}) {
    if (!_game->Driver.IsSeen(window)) continue;
    const std::string text = _game->Driver.TextOf(window);
    Note("reads: " + text);
    _game->Driver.Picture((_reports / (name + "_message.png")).string());
    const bool isTechnical =
        std::ranges::any_of(std::array{"_", "::", "xception", "http", "null", "{"},
                            [&](const char* sign) { return text.find(sign) != text.npos; });
    if (text.size() < 20 || isTechnical) Find(Kind::Restart, "says to the player: " + text);
    if (_game->Driver.IsSeen(std::string(window) + button)) {
      static_cast<void>(_game->Driver.Tap(std::string(window) + button));
    }
  }
}

}  // namespace Robot
