#pragma once

#include <chrono>
#include <cstdint>
#include <filesystem>
#include <functional>
#include <limits>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "server/payment.h"

namespace Brannick::Server {

// What a test has a path answer instead, or besides.
struct Script {
  int Times = std::numeric_limits<int>::max();
  int Status = 200;
  std::chrono::milliseconds Delay{0};
  bool IsPacked = false;            // if the client takes gzip
  std::optional<std::string> Text;  // in place of the tables
  std::size_t MissingBytes = 0;     // of the end
  bool IsOld = false;               // what the path answered the last time
  std::vector<std::pair<std::string, std::vector<std::uint8_t>>> Tables;  // behind the others
  std::string WrongHashOf;  // a table, in the list of hashes
};

// A game server of our own, for one machine: it serves the sample game over HTTP, to this machine
// only.
class GameServer {
 public:
  struct Options {
    std::filesystem::path Content;           // the compiled sample game
    std::filesystem::path Players;           // a folder for their files
    std::function<std::int64_t()> Now = {};  // in seconds since 1970; else the time of the machine
    std::optional<std::uint32_t> Seed = {};  // of all chance; else another one each time
    double EnemyStrength = 1;                // with 3 every battle is lost
    bool IsVeteran = false;                  // new players have played for a long time already
    bool HasTutorials = false;               // else new players have completed them
    bool IsForDevelopers = false;            // who have a console here
    Server::CheckPayment CheckPayment = {};  // else nobody can pay; called by any thread
    int Port = 0;                            // the system's choice when 0
    std::function<void(const std::string&)> Log = {};  // else the terminal; called by any thread
    std::chrono::milliseconds PaymentDelay{0};  // before answers to requests that spend something
  };

  // Returns once it can be asked.
  explicit GameServer(const Options& options);
  // Clients should have closed their connections; an idle one holds it up for a tenth of a second.
  ~GameServer();

  // "http://127.0.0.1:4711/"
  const std::string& Address() const;

  // As when the machine fails. It comes back at the same address, with what it has saved.
  void Stop();
  void Start();

  // For tests. Paths have no slashes at their ends; with one, all paths below are meant.
  void SetScript(const std::string& path, Script script);
  void ClearScripts();
  void ReplaceTable(const std::string& name, std::vector<std::uint8_t> bytes);
  // How many requests came to the paths that begin so.
  int CountRequests(std::string_view pathStart) const;
  // The last ones that clients sent about themselves, such as errors: their paths and texts.
  std::vector<std::pair<std::string, std::string>> Reports() const;
  // What clients did that none may do.
  std::vector<std::string> Complaints() const;

 private:
  class Implementation;

  Options _options;
  std::unique_ptr<Implementation> _implementation;
};

}  // namespace Brannick::Server
