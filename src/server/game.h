#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>
#include <string_view>

#include "server/world.h"

namespace Brannick::Server {

// The reply to a request: the tables of an answer, a file, a page for a browser, or nothing at all.
// `Unknown` is an error 404.
struct Reply {
  enum class Kind { Answer, File, Page, Nothing, Unknown };

  Kind Is = Kind::Answer;
  Server::Answer Answer;
  const Bytes* File = nullptr;
  std::string Page;
};

// Answers requests, however they are transported.
class Game {
 public:
  explicit Game(Server::World& world) : _world(world) {}

  Reply Ask(const Request& request);
  static bool IsPayment(std::string_view path);

 private:
  struct Sent {
    std::string Address;
    Server::Answer Answer;
  };

  Reply AskWithoutPlayer(const Request& request);
  void ReportUnanswered(const Request& request);
  Answer AskAsPlayer(const Request& request);
  Answer Play(const Request& request, Account& account);

  Server::World& _world;
  // The last player created for each device, in case the client missed the answer and asks again.
  std::map<std::string, Sent> _created;
  std::set<std::string, std::less<>> _unanswered;  // unknown paths that were already logged
};

}  // namespace Brannick::Server
