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

// Changes what a path answers, for tests.
struct Script {
  int Times = std::numeric_limits<int>::max();
  int Status = 200;
  std::chrono::milliseconds Delay{0};
  bool IsCompressed = false;        // compressed, if the client accepts gzip
  std::optional<std::string> Text;  // sent in place of the tables
  std::size_t MissingBytes = 0;     // cut off at the end
  bool IsOld = false;               // sends the path's previous answer again
  // Added to the answer's own tables.
  std::vector<std::pair<std::string, std::vector<std::uint8_t>>> Tables;
  std::string WrongHashOf;  // name of a table whose hash is wrong in the answer
};

// A game server for one machine. It serves the sample game over HTTP, and only to this machine.
class GameServer {
 public:
  struct Options {
    std::filesystem::path Content;  // folder with the sample game's compiled tables and pictures
    std::filesystem::path Players;  // the folder with the players' files
    std::function<std::int64_t()> Now = {};  // in seconds since 1970; the machine's time by default
    std::optional<std::uint32_t> Seed = {};  // of all random numbers; random by default
    double EnemyStrength = 1;                // a factor; with 3, every battle is lost
    bool IsVeteran = false;                  // new players start as advanced ones
    bool HasTutorials = false;               // if false, new players have completed all tutorials
    bool IsForDevelopers = false;            // adds a console, drafts and a list of all accounts
    Server::CheckPayment CheckPayment = {};  // without it, nobody can pay; called on any thread
    int Port = 0;                            // 0 lets the system choose
    std::function<void(const std::string&)> Log = {};  // prints by default; called on any thread
    std::chrono::milliseconds PaymentDelay{0};  // before answers to requests that spend something
  };

  // Returns once the server can answer requests.
  explicit GameServer(const Options& options);
  // Clients should close their connections first, because idle ones delay the end of the server for
  // a moment.
  ~GameServer();

  // "http://127.0.0.1:4711/"
  const std::string& Address() const;

  // `Stop` ends the server as if the machine had failed. `Start` brings it back at the same
  // address, with the data that it had saved.
  void Stop();
  void Start();

  // For tests. `path` doesn't begin with a slash. It only ends with one if it stands for all paths
  // below it.
  void SetScript(const std::string& path, Script script);
  void ClearScripts();
  void ReplaceTable(const std::string& name, std::vector<std::uint8_t> bytes);
  // Returns the number of requests whose path begins with `pathStart`.
  int CountRequests(std::string_view pathStart) const;
  // Returns the paths and texts of the last reports that clients sent, such as errors.
  std::vector<std::pair<std::string, std::string>> Reports() const;
  // Returns messages about requests that broke the rules for clients, up to a limit.
  std::vector<std::string> Complaints() const;

 private:
  class Implementation;

  Options _options;
  std::unique_ptr<Implementation> _implementation;
};

}  // namespace Brannick::Server
