#include "server/game_server.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>

#include "base/digest.h"
#include "base/text.h"
#include "data/tables/building.h"
#include "data/tables/catalogue.h"
#include "tests/server/test_client.h"
#include "tests/support/paths.h"

namespace Brannick::Server {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

class GameServerTest : public testing::Test {
 protected:
  GameServerTest() { std::filesystem::remove_all(_folder); }
  ~GameServerTest() override { std::filesystem::remove_all(_folder); }

  GameServer::Options OptionsOfTest() {
    return {.Content = BuildFolder() / "content",
            .Players = _folder,
            .Now = [this] { return _now; },
            .Seed = 1};
  }

  std::int64_t _now = 1'800'000'000;

 private:
  const std::filesystem::path _folder =
      std::filesystem::path(testing::TempDir()) /
      ("players of " + std::string(testing::UnitTest::GetInstance()->current_test_info()->name()));
};

// What stands between the names of a path.
std::string Filled(std::string address, std::string_view name, std::string_view hash) {
  return Base::ReplaceAll(Base::ReplaceAll(address, ":name", name), ":crc", hash);
}

TEST_F(GameServerTest, AFreshClientGetsAllDataAndItsPlayer) {
  const GameServer server(OptionsOfTest());
  TestClient client(server.Address());
  const auto urls = client.Ask("unlogged/geturls");
  EXPECT_EQ(urls.Get<Tables::WorldState>().ServerTimestamp(), _now);
  const std::string dataAddress = urls.Get<Tables::UrlConfig>().StaticUrl().value();

  const auto hashes = client.Ask("unlogged/getstaticdatacrcs");
  std::vector<std::string> digests;
  for (const std::string& entry : hashes.Get<Tables::StaticDataCrc>().Data()) {
    const auto parts = Base::Split(entry, "/");
    const std::string name(parts[0]);
    digests.emplace_back(parts[1]);
    const auto table = client.Fetch(Filled(dataAddress, name, parts[1]));
    EXPECT_EQ(Base::Sha1(table.Body.substr(table.Body.find(name + ":0\n") + name.size() + 3)),
              parts[1])
        << name;
  }
  EXPECT_GE(digests.size(), 39u);
  EXPECT_EQ(hashes.Get<Tables::StaticDataGlobalCrc>().Crc(), Tables::GlobalCrc(digests));

  const auto created = client.Ask("unlogged/createplayer", {{"name", "Ada"}, {"tutorial", "1"}});
  const auto login = created.Get<Tables::PlayerLogin>();
  client.Token = login.Token().value();
  const auto init = client.Ask("api/player/init");
  const auto player = init.Get<Tables::Player>();
  EXPECT_EQ(player.Id(), login.Id());
  EXPECT_EQ(player.Name(), "Ada");
  EXPECT_EQ(init.Get<Tables::PlayerLogin>().Id(), login.Id());
  EXPECT_THAT(init.All<Tables::PlayerHeroRef>(), SizeIs(5));
  EXPECT_THAT(server.Complaints(), IsEmpty());
}

}  // namespace
}  // namespace Brannick::Server
