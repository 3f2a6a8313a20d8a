#pragma once

#include <map>
#include <string>

#include "server/world.h"

namespace Brannick::Server {

// What comes back: the tables of an answer, a file, or nothing at all.
struct Reply {
  enum class Kind { Answer, File, Nothing, Unknown };

  Kind Is = Kind::Answer;
  Server::Answer Answer;
  const Bytes* File = nullptr;
};

// Answers requests, whatever way they come.
class Game {
 public:
  explicit Game(Server::World& world) : _world(world) {}

  Reply Ask(const Request& request);

 private:
  struct Sent {
    std::string Address;
    Server::Answer Answer;
  };

  Reply AskOpenly(const Request& request);
  Answer AskAsPlayer(const Request& request);
  Answer Play(const Request& request, Account& account);

  Server::World& _world;
  // The last answer on each path, to whom it went: whoever missed it asks the same again.
  std::map<std::string, std::map<std::string, Sent>> _sent;
};

}  // namespace Brannick::Server
