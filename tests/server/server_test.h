#pragma once

#include <gtest/gtest.h>
#include <unistd.h>

#include <atomic>
#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "server/game_server.h"
#include "tests/server/test_client.h"
#include "tests/support/paths.h"

namespace Brannick::Server {

// A server with its own clock, and a client that talks to it.
class ServerTest : public testing::Test {
 protected:
  explicit ServerTest(bool isVeteran = false) {
    options.IsVeteran = isVeteran;
    Restart(true);
  }
  ~ServerTest() override { std::filesystem::remove_all(_folder); }

  void Restart(bool isDataLost = false) {
    server.reset();
    if (isDataLost) std::filesystem::remove_all(_folder);
    server.emplace(options);
    client.Connect(server->Address());
  }

  std::atomic<std::int64_t> now = 1'800'000'000;
  std::vector<std::string> log;
  const std::filesystem::path _folder =
      std::filesystem::path(testing::TempDir()) / ("players_" + std::to_string(getpid()));
  GameServer::Options options{.Content = BuildFolder() / "content",
                              .Players = _folder,
                              .Now = [this] { return now.load(); },
                              .Seed = 1,
                              .Log = [this](const std::string& line) { log.push_back(line); }};
  std::optional<GameServer> server;
  TestClient client;
};

// New players start as advanced ones, who have nearly everything.
class VeteranServerTest : public ServerTest {
 protected:
  VeteranServerTest() : ServerTest(true) {}
};

}  // namespace Brannick::Server
