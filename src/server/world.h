#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <random>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>

#include "server/account.h"
#include "server/answer.h"
#include "server/graphic_files.h"
#include "server/payment.h"
#include "server/request.h"
#include "server/static_data.h"
#include "server/texts.h"

namespace Brannick::Server {

// The state of the game, for the functions that answer requests.
struct World {
  std::function<std::int64_t()> Now;  // in seconds since 1970
  std::mt19937 Random;
  std::optional<std::uint32_t> Seed;  // set by tests that need the same players each time
  std::string Address;                // of the server: "http://127.0.0.1:4711/"
  double EnemyStrength = 1;
  std::function<void(const std::string&)> Log;
  StaticData Data;
  GraphicFiles Graphics;
  Schema::ServerDataT OwnData;
  Tables::StaticEvents Events;      // as the sample game has them, without dates
  std::int64_t EventTableDay = -1;  // the day for which the clients' table of events was made
  bool IsVeteran = false;           // new players start as advanced ones
  bool IsForDevelopers = false;
  bool HasTutorials = false;  // if false, new players have completed all tutorials
  Server::CheckPayment CheckPayment;
  Accounts Players;
};

struct Call {
  Server::World& World;
  const Server::Request& Request;
  std::int64_t Now;
  Server::Answer Answer;
  std::string_view Rest;        // the part of the path after the route's own
  const Bytes* File = nullptr;  // sent instead of the answer

  // Returns the texts in the language of the player who sent the request.
  Server::Texts Texts() const { return {World.Data, Request.Language()}; }
};

struct PlayerCall : Call {
  Server::Account& Account;
};

// Thrown by functions that refuse a request. Nothing is changed then, and the player reads the
// reason. `reason` is the tag of a text, and `value` fills the placeholder of this text, if it has
// one. Reasons that only faulty clients and developers get to read may be plain English.
struct Refusal : std::runtime_error {
  explicit Refusal(const std::string& reason, Base::FormatArgument value = {},
                   Records::AlertType type = Records::AlertType_Generic)
      : std::runtime_error(reason), Value(std::move(value)), Type(type) {}

  std::string Explain(const Texts& texts) const { return texts.Get(what(), {&Value, 1}); }

  Base::FormatArgument Value;
  Records::AlertType Type;
};

// An event may end while the player looks at it.
struct EventEnded : Refusal {
  EventEnded() : Refusal("T_EVENT_ENDED", {}, Records::AlertType_EventEnded) {}
};

// Whether a request takes something from the player, so that a hasty second one would take it
// again.
enum class Spends : bool { No, Yes };

// A path and the function that answers it. A path that ends with a slash stands for all paths that
// begin with it.
template <class OneCall>
struct RouteOf {
  std::string_view Path;
  void (*Answer)(OneCall& call);
  Server::Spends Spends = Server::Spends::No;
};
using Route = RouteOf<Call>;
using PlayerRoute = RouteOf<PlayerCall>;

// The functions that answer requests, in a file for each part of the game. The records that they
// change are saved and sent automatically.
std::span<const Route> StartRoutes();
std::span<const PlayerRoute> LoginRoutes();
std::span<const PlayerRoute> BattleRoutes();
std::span<const PlayerRoute> TeamRoutes();
std::span<const PlayerRoute> MessageRoutes();
std::span<const PlayerRoute> EventRoutes();
std::span<const PlayerRoute> IdleRoutes();
std::span<const PlayerRoute> HeroRoutes();
std::span<const PlayerRoute> SpinRoutes();
std::span<const Route> NameRoutes();
std::span<const PlayerRoute> AccountRoutes();
std::span<const PlayerRoute> DeveloperRoutes();
std::span<const PlayerRoute> SummonRoutes();
std::span<const PlayerRoute> ShopRoutes();
std::span<const PlayerRoute> MissionRoutes();
std::span<const PlayerRoute> ProgressRoutes();

Account NewAccount(World& world, std::string token, const Texts& texts);

}  // namespace Brannick::Server
