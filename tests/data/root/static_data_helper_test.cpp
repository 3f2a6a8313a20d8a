/*
 * Checks how a device keeps its static tables and its list of pictures in step with the server.
 * The list of table hashes comes from _services.Server, the tables themselves from _files, so a
 * test can answer or damage one without the other. Tests of tables usually call Publish() to set
 * what the server offers, StartAnew() to simulate a new start of the game, and Sync() to run a
 * download to its end. The tests of graphic files use a helper with hooks instead, and the last
 * one checks the switch to another address for assets.
 */
#include "data/root/static_data_helper.h"

#include <gmock/gmock.h>

#include "app/contract/game_master.h"
#include "base/digest.h"
#include "data/root/graphic_files_cache.h"
#include "data/root/graphic_files_helper.h"
#include "data/tables/catalogue.h"
#include "data/tables/player/server_state.h"
#include "framework/core/kernel/dispatcher.h"
#include "framework/core/kernel/process_state.h"
#include "net/requests/start_requests.h"
#include "platform/scene/game_object.h"
#include "tests/support/data_root/data_services.h"
#include "tests/support/platform/locked_folder.h"

namespace Brannick::Data {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class StaticData : public testing::Test {
 protected:
  StaticData() { _services.Services.SetStaticDataHelper(_helper.get()); }

  // Replaces the server's tables.
  void Publish(const std::vector<AnsweringCommunicator::Table>& tables) {
    // An entry of the list is the table's name, a slash and the SHA-1 of its bytes. The comma
    // after the last entry does no harm to the parser of the table text.
    std::string list;
    std::vector<std::string> hashes;
    for (const auto& table : tables) {
      hashes.push_back(Base::Sha1(table.Bytes));
      list += "\"" + table.Name + "/" + hashes.back() + "\",";
      // Tables of an earlier call keep their answers in _files, but they are no longer listed.
      _files.On(table.Name, {table});
    }
    // The global hash is the SHA-1 of all table hashes, sorted and joined without a separator.
    // Sorting makes it independent of the order in which the tables are passed.
    std::ranges::sort(hashes);
    std::string all;
    for (const std::string& hash : hashes)
      all += hash;
    _services.Server.On(
        "unlogged/getstaticdatacrcs",
        {AnsweringCommunicator::Written<Tables::StaticDataCrc>("{Data: [" + list + "]}"),
         AnsweringCommunicator::Written<Tables::StaticDataGlobalCrc>("{Crc: \"" + Base::Sha1(all) +
                                                                     "\"}")});
  }

  // Syncs, and returns the names of the tables that were downloaded.
  std::vector<std::string> Sync() {
    bool isFinished = false;
    _helper->LoadStaticData([&] { isFinished = true; });
    // One answer can cause a request to the other communicator, so both are answered in turn until
    // neither waits. A forced reload ends the loop as well. Reloads isn't emptied here, so after a
    // reload another Sync() in the same test would skip the loop.
    while (!isFinished && _services.Application.Reloads.empty() &&
           (_services.Server.IsWaitingForResponse() || _files.IsWaitingForResponse())) {
      _services.Server.AnswerAll();
      _files.AnswerAll();
    }
    // Exactly one of the two must happen: the sync calls back, or the game reloads.
    EXPECT_NE(isFinished, !_services.Application.Reloads.empty());
    return _files.TakeRequests();
  }

  // The files on the device and the data root stay, and only the helper is new. It must be
  // registered again, because the assignment destroys the one that the services point to.
  void StartAnew() {
    _helper = Make();
    _services.Services.SetStaticDataHelper(_helper.get());
  }
  std::unique_ptr<StaticDataHelper> Make() {
    auto helper = std::make_unique<StaticDataHelper>(_services.Services, _services.Logger);
    helper->SetNetworkCommunicator(&_files);
    return helper;
  }

  DataServices _services;
  AnsweringCommunicator _files{_services.DataRoot, {.IsExpected = &StaticDataHelper::IsExpected}};
  // Make() uses _services and _files, so this member has to be declared after them.
  std::unique_ptr<StaticDataHelper> _helper = Make();

  const AnsweringCommunicator::Table _summons =
      AnsweringCommunicator::Written<Tables::StaticSummons>("{Collection: [{Id: 1}]}");
  const AnsweringCommunicator::Table _heroes =
      AnsweringCommunicator::Written<Tables::StaticHeroes>("{Collection: [{Id: 7}]}");
};

TEST_F(StaticData, DownloadsOnlyChangedTables) {
  Publish({_summons, _heroes});
  // The heroes are requested first, although the summons were published first.
  EXPECT_THAT(Sync(), ElementsAre("StaticHeroes", "StaticSummons"));
  EXPECT_FALSE(_helper->IsUpdateRequired());

  StartAnew();
  EXPECT_THAT(Sync(), IsEmpty());
  EXPECT_EQ(_services.DataRoot.StaticHeroes().Collection()[0]->Id(), 7);

  const auto heroes =
      AnsweringCommunicator::Written<Tables::StaticHeroes>("{Collection: [{Id: 8}]}");
  // Only the heroes are listed now, so the file of the summons has to disappear from the device.
  Publish({heroes});
  StartAnew();
  EXPECT_THAT(Sync(), ElementsAre("StaticHeroes"));
  EXPECT_EQ(_services.DataRoot.StaticHeroes().Collection()[0]->Id(), 8);
  EXPECT_FALSE(_services.Services.FileStorage()->FileExists("static_data/StaticSummons"));
}

// Keeps the progress callback and never answers, so a download stays unfinished for as long as the
// test wants to report progress.
struct SlowLine final : StaticDataHelper::Communicator {
  void SendRequest(Net::RequestPointer, Callbacks callbacks) override {
    OnProgress = std::move(callbacks.OnProgress);
  }
  bool IsWaitingForResponse() const override { return true; }
  Base::Callback<void(const Net::DownloadProgress&)> OnProgress;
};

// Records the last loading state. The test doesn't hand it to the helper; it is reached through
// the game object named GameMaster.
struct LoadingGame final : IGameMaster {
  Brannick::ServiceLocator* ServiceLocator() const override { return nullptr; }
  void LoadGame(Ostrel::Core::IDependencyInjector&) override {}
  void LoadingStateChanged(const GameLoadingEventArgs& args) override { State = args; }
  const std::optional<GameLoadingEventArgs>& LastLoadingState() const override { return State; }
  void ReloadInternal(IApplicationController*, std::string_view, bool) override {}
  std::optional<GameLoadingEventArgs> State;
};

TEST_F(StaticData, ReportsTheProgressOfADownload) {
  auto& game = Platform::GameObject::Create("GameMaster").Add<LoadingGame>();
  _services.Services.SetDispatcher(std::make_shared<Ostrel::Core::Threading::DispatcherMock>());
  SlowLine line;
  _helper->SetNetworkCommunicator(&line);
  Publish({_heroes, _summons});  // their sizes are unknown, so each table is half of the progress
  // An empty callback will do, since SlowLine never lets the sync finish.
  _helper->LoadStaticData({});
  _services.Server.AnswerAll();
  EXPECT_EQ(game.State->Pct, 0.0F);
  line.OnProgress({.DownloadedBytes = 60, .TotalBytesToDownload = 100});
  // 60 of 100 bytes are 0.6 of the first table, and that table is half of the whole: 0.6 * 0.5 =
  // 0.3.
  EXPECT_EQ(game.State->Pct, 0.3F);
  line.OnProgress({.DownloadedBytes = 5120});  // some servers don't send the total size
  // Without a total, these 5120 bytes count as half of the table: 0.5 * 0.5 = 0.25. The progress
  // may therefore fall.
  EXPECT_EQ(game.State->Pct, 0.25F);
}

// Files can't be replaced if they belong to another user, for example.
TEST_F(StaticData, WorksIfFilesCannotBeReplaced) {
  Publish({_summons, _heroes});
  Sync();
  // The first sync has to come before this, as it creates the files that then can't be replaced.
  const LockedFolder folder(_services.Services.FileStorage()->GetAbsolutePath("static_data"));
  Publish({AnsweringCommunicator::Written<Tables::StaticHeroes>("{Collection: [{Id: 8}]}")});
  // The new table is used from memory but can't be stored, so the second start has to download it
  // again.
  for (int start = 0; start < 2; ++start) {
    StartAnew();
    EXPECT_THAT(Sync(), ElementsAre("StaticHeroes"));
    EXPECT_EQ(_services.DataRoot.StaticHeroes().Collection()[0]->Id(), 8);
  }
}

TEST_F(StaticData, TablesThatDontMatchTheirHashAreNeverUsed) {
  const auto damaged =
      AnsweringCommunicator::Written<Tables::StaticHeroes>("{Collection: [{Id: 666}]}");
  Publish({_heroes, _summons});
  for (const auto& table : {_heroes, _summons}) {
    // The table is captured by copy, because the list that the loop runs over is gone when Sync()
    // asks for the files. Each handler counts its own tries: two damaged answers, then the right
    // one.
    _files.On(table.Name, [&, table, tries = 0](const auto&) mutable {
      return AnsweringCommunicator::Tables{++tries < 3 ? damaged : table};
    });
  }
  // Two tables with three attempts each.
  EXPECT_EQ(Sync().size(), 6U);
  EXPECT_THAT(_services.Application.Reloads, IsEmpty())
      << "the third attempt delivers the right table";

  const auto heroes =
      AnsweringCommunicator::Written<Tables::StaticHeroes>("{Collection: [{Id: 8}]}");
  Publish({heroes});
  // This must follow Publish(), which registers the undamaged file. The list still has the hash of
  // the right table, so all three attempts fail, the old heroes with id 7 stay and the game
  // reloads.
  _files.On("StaticHeroes", {damaged});
  StartAnew();
  EXPECT_THAT(Sync(), ElementsAre("StaticHeroes", "StaticHeroes", "StaticHeroes"));
  EXPECT_EQ(_services.DataRoot.StaticHeroes().Collection()[0]->Id(), 7);
  EXPECT_THAT(_services.Application.Reloads,
              ElementsAre("Some game data is damaged. It will be downloaded again. (forced)"));
}

TEST_F(StaticData, AnAlertInsteadOfATableStopsTheSync) {
  Publish({_heroes});
  _files.On("StaticHeroes", {AnsweringCommunicator::Written<Tables::Alert>("{Type: Maintenance}")});
  // Sync() can't be used here, as it expects either an end or a reload, and maintenance leads to
  // neither.
  _helper->LoadStaticData([] { FAIL() << "the sync must not end while the servers are closed"; });
  _services.Server.AnswerAll();
  _files.AnswerAll();
  EXPECT_EQ(_services.DataRoot.Alert().Type(), Tables::AlertType::Maintenance);
  EXPECT_FALSE(_services.Server.IsWaitingForResponse()) << "no other table is requested";
  EXPECT_THAT(_services.Application.Reloads, IsEmpty());
}

TEST_F(StaticData, WithoutAListTheDeviceKeepsItsTables) {
  Publish({_heroes});
  Sync();
  const auto empty = AnsweringCommunicator::Written<Tables::StaticDataCrc>("{}");
  // An answer without a list and one with an empty list are treated alike. Neither means that all
  // tables were removed, so the file of the heroes must survive.
  for (const auto& answer : std::vector<AnsweringCommunicator::Tables>{{}, {empty}}) {
    StartAnew();
    _services.Server.On("unlogged/getstaticdatacrcs", answer);
    EXPECT_THAT(Sync(), IsEmpty());
    EXPECT_TRUE(_services.Services.FileStorage()->FileExists("static_data/StaticHeroes"));
    EXPECT_FALSE(_helper->IsUpdateRequired()) << "an update would be requested after every answer";
  }
}

// The server replaces its tables during the sync, but doesn't send a new list of them.
TEST_F(StaticData, WithoutANewListTheLastOneRemainsValid) {
  const auto empty = AnsweringCommunicator::Written<Tables::StaticDataCrc>("{}");
  for (const auto& answer : std::vector<AnsweringCommunicator::Tables>{{}, {empty}}) {
    // The id is 8 in the first round and 9 in the second, so the hash differs from that of the
    // stored table and a download is needed both times.
    const auto heroes = AnsweringCommunicator::Written<Tables::StaticHeroes>(
        "{Collection: [{Id: " + std::to_string(8 + answer.size()) + "}]}");
    Publish({heroes, _summons});
    // The first request for the heroes takes the list away from the server and delivers the old
    // table, whose hash doesn't match. The next attempt gets the right one, which is accepted only
    // if the earlier list still counts.
    _files.On("StaticHeroes", [&, tries = 0](const auto&) mutable {
      _services.Server.On("unlogged/getstaticdatacrcs", answer);
      return AnsweringCommunicator::Tables{++tries == 1 ? _heroes : heroes};
    });
    StartAnew();
    Sync();
    EXPECT_EQ(_services.DataRoot.StaticHeroes().Collection()[0]->Id(), 8 + answer.size());
  }
}

TEST_F(StaticData, ADeviceWithoutTablesNeedsAList) {
  _services.Server.On("unlogged/getstaticdatacrcs");
  Sync();
  EXPECT_THAT(
      _services.Application.Reloads,
      ElementsAre("The server is having problems. Please try again in a few minutes. (forced)"));
}

TEST_F(StaticData, AHashThatNeverMatchesIsSyncedOnlyOnce) {
  Publish({_heroes});
  const auto global = AnsweringCommunicator::Written<Tables::StaticDataGlobalCrc>("{Crc: \"?\"}");
  // The first entry has no hash, and the second contains a path instead of a plain table name and
  // must not be requested. The global hash above can't match, since a question mark is no SHA-1.
  const auto list = AnsweringCommunicator::Written<Tables::StaticDataCrc>(
      "{Data: [\"StaticHeroes\", \"../evil/1\"]}");
  _services.Server.On("unlogged/getstaticdatacrcs", {list, global});
  EXPECT_THAT(Sync(), ElementsAre("StaticHeroes"));  // a table without a hash is downloaded once
  EXPECT_FALSE(_helper->IsUpdateRequired());
}

TEST_F(StaticData, UnreadableTablesAreDeleted) {
  Publish({_heroes});
  Sync();
  // A FlatBuffer begins with the offset of its root table, low byte first. Here it is 200, far
  // behind the end of these five bytes.
  const std::vector<uint8_t> broken = {200, 0, 0, 0, 1};
  _services.Services.FileStorage()->SaveFile("static_data/StaticHeroes", broken);
  // Publishing the same bytes makes the stored file match its hash, so nothing is downloaded and
  // the damage shows only when the table is read.
  Publish({{"StaticHeroes", broken}});
  StartAnew();
  EXPECT_THAT(Sync(), IsEmpty());
  EXPECT_FALSE(_services.Services.FileStorage()->FileExists("static_data/StaticHeroes"));
}

TEST(GraphicFiles, AreListedInBothQualitiesAndOldOnesAreDeleted) {
  DataServices services;
  std::unordered_set<std::string> kept;
  GraphicFilesHelper files(services.Services,
                           {.GraphicQuality = [] { return 100; },
                            .ClearOldFiles = [&](auto names) { kept = std::move(names); }});
  const auto list = [](const std::string& file, int id = 3) {
    return AnsweringCommunicator::Tables{AnsweringCommunicator::Written<Tables::FilesWithQuality>(
        "{Collection: [{Id: " + std::to_string(id) + ", Name: \"" + file + "\"}]}")};
  };
  services.Server.On("unlogged/files/1.0.1.1046/Android/50", list("low"));
  services.Server.On("unlogged/files/1.0.1.1046/Android/100", list("high"));

  // No FilesUpdate has arrived yet, so nothing is requested.
  files.UpdateIfRequired(nullptr);
  EXPECT_THAT(services.Server.TakeRequests(), IsEmpty());

  services.DataRoot.Store("FilesUpdate", WrittenBytes<Tables::FilesUpdate>("{Ts: 9}"));
  bool isFinished = false;
  files.UpdateIfRequired([&] { isFinished = true; });
  services.Server.AnswerAll();
  EXPECT_TRUE(isFinished);
  EXPECT_FALSE(files.IsUpdateRequired());
  // Both lists were loaded, but only the names for the device's own quality of 100 are kept. The
  // list for 50 serves IsValidForLowestQuality().
  EXPECT_THAT(kept, ElementsAre("high"));
  EXPECT_TRUE(files.IsValidForLowestQuality(3, "low"));
  EXPECT_FALSE(files.IsValidForLowestQuality(3, "high"));

  services.DataRoot.Store("FilesUpdate", WrittenBytes<Tables::FilesUpdate>("{Ts: 10}"));
  // The new list names only id 4. It adds to the known files instead of replacing them, so id 3
  // keeps its picture.
  services.Server.On("unlogged/files/1.0.1.1046/Android/100", list("new", 4));
  files.UpdateIfRequired(nullptr);
  services.Server.AnswerAll();
  EXPECT_THAT(kept, testing::UnorderedElementsAre("high", "new"))
      << "the file with id 3 is still in use";

  // Emptied so that the names from the last update can't be mistaken for a result of the next one.
  kept.clear();
  services.DataRoot.Store("FilesUpdate", WrittenBytes<Tables::FilesUpdate>("{Ts: 11}"));
  // The list for quality 100 is missing from this answer. The update counts as done all the same,
  // and id 3 keeps its name from the earlier list.
  services.Server.On("unlogged/files/1.0.1.1046/Android/100");
  files.UpdateIfRequired(nullptr);
  services.Server.AnswerAll();
  EXPECT_FALSE(files.IsUpdateRequired());
  EXPECT_THAT(kept, IsEmpty());
  EXPECT_EQ(services.DataRoot.GraphicFilesCache().Convert(3).FileName, "high")
      << "devices with high quality never show files of low quality";
}

TEST(GraphicFiles, NeedAnInitialList) {
  DataServices services;
  GraphicFilesHelper files(services.Services, {.GraphicQuality = [] { return 100; }});
  services.DataRoot.Store("FilesUpdate", WrittenBytes<Tables::FilesUpdate>("{Ts: 9}"));
  for (const char* const quality : {"50", "100"})
    services.Server.On(std::string("unlogged/files/1.0.1.1046/Android/") + quality);
  files.UpdateIfRequired([] { FAIL() << "the game must not start without a list of pictures"; });
  services.Server.AnswerAll();
  EXPECT_THAT(
      services.Application.Reloads,
      ElementsAre("The server is having problems. Please try again in a few minutes. (forced)"));
}

TEST(GraphicFiles, UseTheBuiltInAddressIfThereIsNoSecondOne) {
  // A pair holds the configured second address and the one expected after the switch.
  for (const auto& [backup, next] :
       {std::pair("second", "second"), {"", "http://server/assets/:name"}}) {
    // Both rounds run in one process, so its state is reset before the services of the next round
    // are created.
    Ostrel::Kernel::ProcessState::Reset();
    DataServices services;
    services.DataRoot.Store(
        "UrlConfig", WrittenBytes<Tables::UrlConfig>("{AssetsUrl: \"first\", AssetsUrlBackup: \"" +
                                                     std::string(backup) + "\"}"));
    NetworkSettings& addresses = *services.Services.NetworkSettings();
    EXPECT_EQ(addresses.GetAssetsUrl(), "first");
    addresses.SwitchAssetsUrl(1);
    EXPECT_EQ(addresses.GetAssetsUrl(), next);
  }
}

}  // namespace
}  // namespace Brannick::Data
