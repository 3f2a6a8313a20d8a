#pragma once

#include <httplib.h>

#include <cstdint>
#include <map>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "data/tables/binding.h"

namespace Brannick::Server {

// An answer, and the tables in it.
class Received {
 public:
  explicit Received(const httplib::Result& result);

  int Status = 0;
  std::string Body;

  template <class Table>
  bool Has() const {
    return _tables.contains(std::string(Table::TypeName));
  }
  // All of that type, in their order.
  template <class Table>
  std::vector<Table> All() const {
    std::vector<Table> all;
    const auto [first, last] = _tables.equal_range(std::string(Table::TypeName));
    for (auto each = first; each != last; ++each)
      all.push_back(Brannick::Tables::Bind<Table>(each->second));
    return all;
  }
  // The last one; an empty one when there is none.
  template <class Table>
  Table Get() const {
    const auto all = All<Table>();
    return all.empty() ? Table() : all.back();
  }

 private:
  std::multimap<std::string, std::vector<std::uint8_t>> _tables;
};

// Talks to the server as the game does.
class TestClient {
 public:
  using Parameters = std::vector<std::pair<std::string, std::string>>;

  explicit TestClient(const std::string& address, std::string device = "device 1");

  Received Ask(const std::string& path, const Parameters& parameters = {});
  // The same request once more.
  Received AskAgain();
  Received Fetch(const std::string& address);

  // All that a game does until the player is in; gives the answer to the login.
  Received Start();

  std::string Token;

 private:
  httplib::Client _http;
  std::string _device;
  std::string _last;
  int _number = 0;
};

}  // namespace Brannick::Server
