/*
 * Runs the sample game's HTTP server on its own thread and lets tests disturb its answers. Each
 * request is turned into a `Request` that knows nothing of HTTP, and under one mutex it passes the
 * client rules and the game, before a script may alter the reply. The methods for tests take the
 * same mutex, so they can be called while clients are connected. Stopping wakes delayed answers
 * and breaks their connections. Starting again builds a new implementation from the stored
 * options, so nothing that was only in memory survives.
 */
#include "server/game_server.h"

#include <condition_variable>
#include <mutex>
#include <thread>

#include "base/read_file.h"
#include "data/tables/static/versions_generated.h"
#include "data/tables/verification.h"
#include "server/client_rules.h"
#include "server/game.h"
#include "server/http_server.h"

namespace Brannick::Server {
namespace {

using namespace std::chrono_literals;

constexpr const char* kHost = "127.0.0.1";

std::int64_t TimeOfMachine() {
  return std::chrono::system_clock::to_time_t(std::chrono::system_clock::now());
}

void PrintLine(const std::string& line) {
  std::fprintf(stderr, "Game server: %s\n", line.c_str());
}

Schema::ServerDataT ReadOwnData(const std::filesystem::path& file) {
  const Bytes bytes = Base::ReadBytes(file);
  // Unpacking follows the offsets in the file without checking them, so the bytes must be verified
  // first.
  if (!Tables::Verify<Schema::ServerData>(bytes)) {
    throw std::runtime_error("Not a server data file: " + file.string());
  }
  Schema::ServerDataT data;
  flatbuffers::GetRoot<Schema::ServerData>(bytes.data())->UnPackTo(&data);
  return data;
}

// The events are read before `data` is moved into the world.
World MakeWorld(const GameServer::Options& options) {
  auto own = ReadOwnData(options.Content / "server_data");
  StaticData data(options.Content / "static_data");
  auto events = data.Get<Tables::StaticEvents>();
  // The initializers run in this order, so `Graphics` gets its copy of the list before `OwnData`
  // takes over `own`.
  return {.Now = options.Now ? options.Now : TimeOfMachine,
          .Random = std::mt19937(options.Seed ? *options.Seed : std::random_device()()),
          .Seed = options.Seed,
          .EnemyStrength = options.EnemyStrength,
          .Log = options.Log ? options.Log : PrintLine,
          .Data = std::move(data),
          .Graphics = GraphicFiles(options.Content / "graphics", *own.Graphics),
          .OwnData = std::move(own),
          .Events = std::move(events),
          .IsVeteran = options.IsVeteran,
          .IsForDevelopers = options.IsForDevelopers,
          .HasTutorials = options.HasTutorials,
          .CheckPayment = options.CheckPayment,
          .Players = Accounts(options.Players)};
}

// Returns the list of hashes with a wrong one for this table.
Records::StaticDataCrcT SpoilHash(const Tables::StaticDataCrc& hashes, const std::string& table) {
  Records::StaticDataCrcT list;
  // Unpacks a copy, so the world's own hashes stay correct for later answers.
  flatbuffers::GetRoot<Records::StaticDataCrc>(hashes.ByteBuffer().data())->UnPackTo(&list);
  for (std::string& entry : list.Data) {
    // The slash keeps longer names out: for the table "level", an entry "level/..." is spoiled but
    // "levels/..." isn't.
    if (entry.starts_with(table + "/")) entry = table + "/" + std::string(40, '0');
  }
  return list;
}

// Slashes at both ends of the path are removed, so "/api/x/" becomes "api/x" and "/" becomes
// empty. Scripts and counts use this form.
Request ReadRequest(const httplib::Request& received) {
  Request request;
  request.Address = received.target;
  request.Path = received.path;
  request.Path.erase(0, request.Path.find_first_not_of('/'));
  request.Path.erase(request.Path.find_last_not_of('/') + 1);
  request.Body = received.body;
  request.Parameters.insert(received.params.begin(), received.params.end());
  // A form field replaces a query parameter of the same name. The contents also go into the
  // address, so that it reflects the submitted values and not just the URL.
  for (const auto& [name, content] : FormOf(received)) {
    request.Parameters[name] = content;
    request.Body += content + "\n";
    request.Address += content;
  }
  // A header that the client didn't send gets no entry, rather than an empty one.
  for (const char* const name :
       {"qz-token", "device_id", "platform", "version", "language", "game_language"}) {
    if (received.has_header(name)) request.Headers[name] = received.get_header_value(name);
  }
  return request;
}

}  // namespace

class GameServer::Implementation {
 public:
  // The handlers, the port and the address must all be set before the thread starts, because
  // requests can arrive from then on.
  explicit Implementation(const Options& options)
      : _world(MakeWorld(options)), _game(_world), _paymentDelay(options.PaymentDelay) {
    const auto answer = [this](const httplib::Request& received, httplib::Response& response) {
      Answer(ReadRequest(received), response);
    };
    _http.Get(".*", answer);
    _http.Post(".*", answer);
    _http.set_tcp_nodelay(true);
    // By default, two servers could share a port, and clients would reach either of them.
    _http.set_socket_options([](int socket) {
      const int yes = 1;
      setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    });
    // Otherwise the library would close a connection after far fewer requests.
    _http.set_keep_alive_max_count(1'000'000);
    _http.set_keep_alive_timeout(1);
    // With port 0, the real port is only known after binding. If this throws, no thread exists yet
    // that would have to be joined.
    const int port = Bind(options.Port);
    _world.Address = "http://" + std::string(kHost) + ":" + std::to_string(port) + "/";
    _thread = std::thread([this] { _http.listen_after_bind(); });
    // Waits until the server runs, because before that a stop would have no effect.
    while (!_http.is_running())
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }

  ~Implementation() { Stop(); }

  // Stops the server. Its counts, reports and complaints can still be read.
  void Stop() {
    // A second call does nothing, so the destructor can follow an explicit stop.
    if (!_thread.joinable()) return;
    {
      // Without the lock, the flag could change just after a delayed answer has checked it and
      // before it sleeps, and that answer would miss the notification.
      const std::lock_guard lock(_mutex);
      _isStopping = true;
    }
    _stopping.notify_all();
    _http.stop();
    _thread.join();
  }

  // Holds the lock from start to end, except during the delay, so the game handles one request at
  // a time.
  void Answer(const Request& request, httplib::Response& response) {
    std::unique_lock lock(_mutex);
    ++_requests[request.Path];
    // Looks for the player before the game runs, because the request itself may change the
    // accounts.
    _rules.OnBegin(request, _world.Players.Find(request.Token()) != nullptr);
    Reply reply = _game.Ask(request);
    const bool isAfterCrash = !request.Text("after_crash").empty();
    if (reply.Is == Reply::Kind::Nothing || isAfterCrash || request.Path == "support/question") {
      KeepReport(request);
    }
    if (request.Path == "unlogged/createplayer") _rules.OnPlayerCreated(request);
    // The game has already carried out the request here, so a script only changes what the client
    // receives.
    const Script script = TakeScript(request.Path);
    Send(std::move(reply), script, response);
    std::string& last = _lastAnswers[request.Path];
    // Without an earlier answer for this path, the new one is sent.
    if (script.IsOld && !last.empty()) response.body = last;
    // Stores the body as it was sent, including a script's changes. Paths outside "api/" are never
    // stored, so `IsOld` has no effect on them.
    if (request.Path.starts_with("api/")) last = response.body;
    const auto delay = script.Delay + (Game::IsPayment(request.Path) ? _paymentDelay : 0ms);
    // Waiting releases the lock, so other requests are answered meanwhile. A stop ends the wait
    // early.
    if (delay.count() > 0) _stopping.wait_for(lock, delay, [this] { return _isStopping; });
    // What the request changed in the game remains, but the client can't know it, as after a real
    // failure.
    if (_isStopping) BreakConnection(response);
    _rules.OnEnd(request);
  }

  // Must be declared before `_game`, which is constructed with a reference to it.
  World _world;
  Game _game;
  ClientRules _rules;
  std::map<std::string, Script> _scripts;
  std::map<std::string, std::string> _lastAnswers;
  std::map<std::string, int> _requests;
  std::vector<std::pair<std::string, std::string>> _reports;
  mutable std::mutex _mutex;  // guards all members above

 private:
  // Returns the port that was really opened, which differs from the argument if that is 0.
  int Bind(int port) {
    if (port == 0)
      port = _http.bind_to_any_port(kHost);
    else if (!_http.bind_to_port(kHost, port))
      port = -1;
    if (port < 0)
      throw std::runtime_error(
          "The game server can't open its port. Another program may be using it");
    return port;
  }

  void KeepReport(const Request& request) {
    constexpr std::size_t kMax = 100;
    // The oldest report makes room, so the last 100 remain.
    if (_reports.size() == kMax) _reports.erase(_reports.begin());
    _reports.emplace_back(request.Path, request.Body);
  }

  // Uses up one turn of the first matching script and returns a copy, or a default script that
  // changes nothing. The map is sorted, so "api/" comes before "api/x" and wins while it has turns
  // left. A script without turns stays in the map but is skipped.
  Script TakeScript(const std::string& path) {
    const auto found = std::ranges::find_if(_scripts, [&](const auto& script) {
      return script.second.Times > 0 &&
             (script.first.ends_with('/') ? path.starts_with(script.first) : path == script.first);
    });
    if (found == _scripts.end()) return {};
    --found->second.Times;
    return found->second;
  }

  // The reply is moved, because its tables may be large.
  void Send(Reply reply, const Script& script, httplib::Response& response) {
    response.status = script.Status;
    std::string body;
    // A script's text takes precedence over every kind of reply, even an unknown path, which then
    // keeps the script's status.
    if (script.Text) {
      body = *script.Text;
    } else if (reply.Is == Reply::Kind::File) {
      body.assign(reply.File->begin(), reply.File->end());
    } else if (reply.Is == Reply::Kind::Answer) {
      if (!script.WrongHashOf.empty()) {
        reply.Answer.Add(SpoilHash(_world.Data.Crc(), script.WrongHashOf));
      }
      for (const auto& [name, bytes] : script.Tables)
        reply.Answer.Add(name, bytes);
      body = reply.Answer.Frame();
    } else if (reply.Is == Reply::Kind::Page) {
      body = std::move(reply.Page);
    } else if (reply.Is == Reply::Kind::Unknown) {
      response.status = 404;
    }
    // The minimum prevents an underflow: with 10 bytes and 25 missing ones, the body becomes
    // empty.
    body.resize(body.size() - std::min(body.size(), script.MissingBytes));
    // An answer that should be compressed must have a text type, because the HTTP library
    // compresses nothing else.
    response.set_header("Content-Type", reply.Is == Reply::Kind::Page ? "text/html; charset=utf-8"
                                        : script.IsCompressed         ? "text/plain"
                                                                      : "application/octet-stream");
    response.body = std::move(body);
  }

  // Breaks the connection, as if the machine had failed before the answer was sent.
  static void BreakConnection(httplib::Response& response) {
    response.body.clear();
    // Promises one byte but fails to provide it, so the library gives up the connection instead of
    // completing the answer.
    response.set_content_provider(1, "application/octet-stream",
                                  [](auto, auto, auto&) { return false; });
  }

  const std::chrono::milliseconds _paymentDelay;
  HttpServer _http;
  std::thread _thread;
  std::condition_variable _stopping;
  // Also guarded by `_mutex`. It is never reset, because a restart creates a new object.
  bool _isStopping = false;
};

GameServer::GameServer(const Options& options)
    : _options(options), _implementation(std::make_unique<Implementation>(options)) {
  const std::string& address = Address();
  _options.Port = std::stoi(address.substr(address.rfind(':') + 1));
}

GameServer::~GameServer() = default;

void GameServer::Stop() {
  _implementation->Stop();
}

void GameServer::Start() {
  // The old implementation exists until the new one is complete, so it has to give up the port
  // first.
  Stop();
  _implementation = std::make_unique<Implementation>(_options);
}

// The reference points into the current implementation, so it is invalid after `Start`.
const std::string& GameServer::Address() const {
  return _implementation->_world.Address;
}

void GameServer::SetScript(const std::string& path, Script script) {
  const std::lock_guard lock(_implementation->_mutex);
  // Replaces an earlier script for the same path, including its remaining turns.
  _implementation->_scripts[path] = std::move(script);
}

void GameServer::ClearScripts() {
  const std::lock_guard lock(_implementation->_mutex);
  _implementation->_scripts.clear();
}

void GameServer::ReplaceTable(const std::string& name, Bytes bytes) {
  const std::lock_guard lock(_implementation->_mutex);
  _implementation->_world.Data.Replace(name, std::move(bytes));
}

int GameServer::CountRequests(std::string_view pathStart) const {
  const std::lock_guard lock(_implementation->_mutex);
  int count = 0;
  for (const auto& [path, times] : _implementation->_requests) {
    // Compares plain text, so "api/hero" also counts "api/heroes", and an empty start counts all
    // requests.
    if (path.starts_with(pathStart)) count += times;
  }
  return count;
}

std::vector<std::pair<std::string, std::string>> GameServer::Reports() const {
  // Returns a copy, because clients may add reports as soon as the lock is released.
  const std::lock_guard lock(_implementation->_mutex);
  return _implementation->_reports;
}

std::vector<std::string> GameServer::Complaints() const {
  const std::lock_guard lock(_implementation->_mutex);
  return _implementation->_rules.Complaints();
}

}  // namespace Brannick::Server
