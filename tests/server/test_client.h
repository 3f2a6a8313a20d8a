#pragma once

#include <httplib.h>

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "data/tables/binding.h"
#include "data/tables/player/battle_setup.h"

namespace Brannick::Server {

// An answer, and the tables in it.
class Received {
 public:
  explicit Received(const httplib::Result& result);

  int Status = 0;
  std::string Body;

  // Returns all tables of this type in the order of the answer.
  template <class Table>
  std::vector<Table> All() const {
    std::vector<Table> all;
    for (const auto& [name, bytes] : _tables) {
      if (name == Table::TypeName) all.push_back(Tables::Bind<Table>(bytes));
    }
    return all;
  }
  // Returns the last table of this type, or an empty one if there is none.
  template <class Table>
  Table Get() const {
    const auto all = All<Table>();
    return all.empty() ? Table() : all.back();
  }

 private:
  std::vector<std::pair<std::string, std::vector<std::uint8_t>>> _tables;
};

// Returns how many of an item the player has, or 0 if the answer doesn't say it.
std::uint32_t AmountOf(const Received& answer, std::uint16_t itemId);

// Talks to the server as the game does.
class TestClient {
 public:
  using Parameters = std::vector<std::pair<std::string, std::string>>;

  TestClient() = default;
  explicit TestClient(const std::string& address) { Connect(address); }
  void Connect(const std::string& address);

  Received Ask(const std::string& path, const Parameters& parameters = {});
  // Sends the last request again.
  Received AskAgain();
  // Sends a request without any headers.
  Received Fetch(const std::string& address);

  // Sends all requests that a game sends until the player is logged in. Returns the login's answer.
  Received Start();
  Tables::BattleSetup Begin(const std::string& type, int levelNo, const Parameters& more = {});
  // Ends the last battle. `more` replaces values of the report.
  Received End(bool isWon, const Parameters& more = {});

  std::string Token;
  std::string Language;  // chosen by the player; not sent if empty
  int Number = 0;        // the number of the last request

 private:
  using Values = std::map<std::string, std::string>;

  std::optional<httplib::Client> _http;
  std::string _last;
  Values _battle;
  std::int32_t _seed = 0;
};

}  // namespace Brannick::Server
