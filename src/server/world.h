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

// The game as it stands, for whoever answers a request.
struct World {
  std::function<std::int64_t()> Now;  // in seconds since 1970
  std::mt19937 Random;
  std::optional<std::uint32_t> Seed;  // of tests, which want the same players each time
  std::string Address;                // of the server: "http://127.0.0.1:4711/"
  double EnemyStrength = 1;
  std::function<void(const std::string&)> Log;
  StaticData Data;
  GraphicFiles Graphics;
  Schema::ServerDataT Own;
  Tables::StaticEvents Events;      // as the sample game has them, without dates
  std::int64_t EventTableDay = -1;  // for which clients have their dates
  bool IsVeteran = false;           // whoever begins to play now
  bool IsForDevelopers = false;
  bool HasTutorials = false;  // else new players have completed them
  Server::CheckPayment CheckPayment;
  Accounts Players;
};

struct Call {
  Server::World& World;
  const Server::Request& Request;
  std::int64_t Now;
  Server::Answer Answer;
  std::string_view Rest;        // of the path, behind what its route names
  const Bytes* File = nullptr;  // sent instead of the answer

  // In the language of whoever asks.
  Server::Texts Texts() const { return {World.Data, Request.Language()}; }
};

struct PlayerCall : Call {
  Server::Account& Account;
};

// A function that can't do what is asked throws this. The player reads it, and nothing has changed.
// The reason is the tag of a text, with a value for its place; what only faulty clients and
// developers get to read may be plain English.
struct Refusal : std::runtime_error {
  explicit Refusal(const std::string& reason, Base::FormatArgument value = {},
                   Records::AlertType type = Records::AlertType_Generic)
      : std::runtime_error(reason), Value(std::move(value)), Type(type) {}

  std::string Explain(const Texts& texts) const { return texts.Get(what(), {&Value, 1}); }

  Base::FormatArgument Value;
  Records::AlertType Type;
};

// Events end while somebody looks at them.
struct EventEnded : Refusal {
  EventEnded() : Refusal("T_EVENT_ENDED", {}, Records::AlertType_EventEnded) {}
};

// Whether a request takes something from the player, and a hasty second one would do so again.
enum class Spends : bool { No, Yes };

// Paths and what answers them. One that ends with a slash stands for all that begin with it.
template <class OneCall>
struct RouteOf {
  std::string_view Path;
  void (*Answer)(OneCall& call);
  Server::Spends Spends = Server::Spends::No;
};
using Route = RouteOf<Call>;
using PlayerRoute = RouteOf<PlayerCall>;

// The functions that answer requests, a file for each part of the game. Changed records are saved
// and sent by themselves.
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
