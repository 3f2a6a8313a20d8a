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

  // All of that type, in their order.
  template <class Table>
  std::vector<Table> All() const {
    std::vector<Table> all;
    for (const auto& [name, bytes] : _tables) {
      if (name == Table::TypeName) all.push_back(Tables::Bind<Table>(bytes));
    }
    return all;
  }
  // The last one; an empty one when there is none.
  template <class Table>
  Table Get() const {
    const auto all = All<Table>();
    return all.empty() ? Table() : all.back();
  }

 private:
  std::vector<std::pair<std::string, std::vector<std::uint8_t>>> _tables;
};

// How many of an item the player has by this answer; 0 when it doesn't say.
std::uint32_t AmountOf(const Received& answer, std::uint16_t itemId);

// Talks to the server as the game does.
class TestClient {
 public:
  using Parameters = std::vector<std::pair<std::string, std::string>>;

  TestClient() = default;
  explicit TestClient(const std::string& address) { Connect(address); }
  void Connect(const std::string& address);

  Received Ask(const std::string& path, const Parameters& parameters = {});
  // The same request once more.
  Received AskAgain();
  // Without any headers.
  Received Fetch(const std::string& address);

  // All that a game does until the player is in; gives the answer to the login.
  Received Start();
  Tables::BattleSetup Begin(const std::string& type, int levelNo, const Parameters& more = {});
  // Ends the battle that began last. What is given besides replaces what the report has.
  Received End(bool isWon, const Parameters& more = {});

  std::string Token;
  std::string Language;  // that the player has chosen
  int Number = 0;        // of the last request

 private:
  using Values = std::map<std::string, std::string>;

  std::optional<httplib::Client> _http;
  std::string _last;
  Values _battle;
  std::int32_t _seed = 0;
};

}  // namespace Brannick::Server
