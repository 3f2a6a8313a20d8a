/*
 * Follows an asset from the request to the finished handle, whether its file was shipped with the
 * game, downloaded earlier or has to come from a server. The tests start a loader, ask for files
 * by ID, answer the server's requests themselves and step the world until the handle is complete.
 * Another call of Start plays a restart, which keeps the files on the device. The width of the
 * picture shows which file was used: 4 for the small one, 8 for the large one, and 0 if there is
 * none. A derived fixture plays whole games in which several addresses lack some of the files.
 */
#include "framework/services/assets/asset_web_provider.h"

#include <gtest/gtest.h>

#include "framework/core/kernel/process_state.h"
#include "tests/framework/services/assets/web_assets.h"
#include "tests/framework/services/assets/written_bundle.h"
#include "tests/support/platform/set_field.h"

namespace Ostrel::Vantic::Assets {
namespace {

using Platform::Sprite;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

const Bytes small = PictureOf(4, {0, 0, 255, 255});
const Bytes large = PictureOf(8, {0, 0, 255, 255});

struct AssetWebProviderTest : testing::Test, WebAssets {
  AssetWebProviderTest() {
    Kernel::ProcessState::Reset();
    // The names of 2, 3 and 4 have no hash, so the tests can answer them with either picture. File
    // 1 must match the hash in its name.
    Files.Names = {{1, largeName}, {2, "two.png"}, {3, "three.png"}, {4, "four.png"}};
  }

  std::filesystem::path Downloaded(const std::string& name) const {
    return DataFolder() / "assets" / name;
  }

  // Both names stand for the same picture, but each has the hash of another content. An answer
  // with the small picture therefore counts as damaged when largeName was asked for.
  const std::string largeName = NameWithHash("#1 Picture", large);
  const std::string smallName = NameWithHash("#1 Picture", small);
};

TEST_F(AssetWebProviderTest, ADownloadIsStoredForTheNextRun) {
  Start();
  const auto handle = Loader->LoadAssetAsync(1);
  Answer(large);
  StepUntil([&] { return handle->IsCompleted(); });
  EXPECT_EQ(WidthOf(*handle), 8);
  EXPECT_EQ(handle->Source(), AssetSource::Remote);
  EXPECT_THAT(Server->Asked, ElementsAre(largeName));

  // After the restart the file comes from the device, so the new server isn't asked at all.
  Start();
  EXPECT_EQ(WidthOf(*LoadToTheEnd(1)), 8);
  EXPECT_THAT(Server->Asked, IsEmpty());
}

TEST_F(AssetWebProviderTest, DamagedDownloadsAreRepeatedThreeTimes) {
  Start();
  const auto handle = Loader->LoadAssetAsync(1);
  // The first download and two repeats fail, once with an empty answer. The third repeat brings
  // the right content.
  for (int i = 0; i < 3; ++i)
    Answer(i == 1 ? Bytes() : small);
  Answer(large);
  StepUntil([&] { return handle->IsCompleted(); });
  EXPECT_EQ(WidthOf(*handle), 8);

  Files.Names[5] = NameWithHash("Other", large);
  Loader->LoadAssetAsync(5);
  // Four damaged answers use up the download and its three repeats. If no error came, StepUntil
  // would give up with std::logic_error, which EXPECT_THROW doesn't accept as std::runtime_error.
  const auto fail = [&] {
    for (int i = 0; i < 4; ++i)
      Answer(small);
    StepUntil([] { return false; });
  };
  EXPECT_THROW(fail(), std::runtime_error);
  EXPECT_FALSE(exists(Downloaded(Files.Names[5])));

  // The game restarts. This time, another address has an intact file.
  Start();
  const auto again = Loader->LoadAssetAsync(5);
  // The same four answers ended the first run with an exception. Now the loader goes on, and the
  // fifth answer is used.
  for (int i = 0; i < 4; ++i)
    Answer(small);
  Answer(large);
  StepUntil([&] { return again->IsCompleted(); });
  EXPECT_EQ(WidthOf(*again), 8);
}

TEST_F(AssetWebProviderTest, AFileThatIsDamagedOnTheDeviceIsDownloadedAgain) {
  Files.Names[5] = NameWithHash("Bundle", WriteBundle({{"a.png", large}}), ".vantic3d");
  WriteFile(Downloaded(largeName), Bytes(large.begin(), large.begin() + 9));
  // The first content is no archive. The second is a sound bundle, but not the one whose hash is
  // in the name. Either way the request completes without a picture and the file is deleted, so
  // that it can be fetched again.
  for (const Bytes& damaged : {BytesOf("PK"), WriteBundle({{"a.pn", large}})}) {
    WriteFile(Downloaded(Files.Names[5]), damaged);
    Start();
    EXPECT_EQ(WidthOf(*LoadToTheEnd(5)), 0);
    EXPECT_FALSE(exists(Downloaded(Files.Names[5])));
  }

  // The first request meets the file that was cut off after 9 bytes and still completes. The next
  // request then downloads the picture.
  LoadToTheEnd(1)->Release();
  const auto handle = Loader->LoadAssetAsync(1);
  Answer(large);
  StepUntil([&] { return handle->IsCompleted(); });
  EXPECT_EQ(WidthOf(*handle), 8);
}

TEST_F(AssetWebProviderTest, LimitsSimultaneousDownloadsAndKeepsTheirOrder) {
  SetField(Config, "_maxConcurrentAssetsDownloading", "2");
  Start();
  for (uint64_t id = 2; id <= 4; ++id)
    Loader->LoadAssetAsync(id);
  StepUntil([&] { return Server->Waiting.size() == 2; });
  Answer(small);
  StepUntil([&] { return Server->Asked.size() == 3; });
  EXPECT_THAT(Server->Asked, ElementsAre("two.png", "three.png", "four.png"));

  Loader->LoadAssetAsync(1);
  // Waits until the request for file 1 has left the loader's own queue. The downloads of three.png
  // and four.png take up both places, so it can't start yet.
  StepUntil([&] { return !Loader->LoadingCount(); });
  Application.Reload.Invoke({});
  Answer(small);
  Answer(small);
  // The two answers have freed both places. These steps give file 1 the chance to start, which the
  // reload must prevent.
  for (int i = 0; i < 20; ++i)
    Step();
  EXPECT_EQ(Server->Asked.size(), 3) << "no download starts while the game restarts";
}

TEST_F(AssetWebProviderTest, FilesOnTheDeviceComeBeforeDownloads) {
  Start();
  WriteFile(Downloaded("three.png"), small);
  WriteFile(Downloaded("four.png"), small);
  // Fills a queue directly, without the loader, to see the order alone: 3 and 4 are on the device
  // and move ahead of 1 and 2. Within each pair the order of the requests is kept.
  IAssetProvider::RequestQueue queue;
  for (uint64_t id = 1; id <= 4; ++id)
    Provider->Enqueue(Files.Convert(id), queue, nullptr);
  std::vector<uint64_t> ids;
  while (queue.Count() > 0)
    ids.push_back(queue.Dequeue()->AssetInfo.ID);
  EXPECT_THAT(ids, ElementsAre(3, 4, 1, 2));
}

TEST_F(AssetWebProviderTest, FilesThatComeWithTheGameAreNotDownloaded) {
  Ship(1, largeName, large);
  Start();
  const auto packed = LoadToTheEnd(1);
  EXPECT_EQ(WidthOf(*packed), 8);
  EXPECT_EQ(packed->Source(), AssetSource::Stream);
  EXPECT_TRUE(Provider->IsCachedLocally(Files.Convert(1)));

  // The small picture doesn't match the hash in this name, yet it is used: the width of 4 proves
  // that the installed file was read and not the packed one.
  WriteFile(DataFolder() / "assets_installed" / largeName, small);
  Start();
  EXPECT_EQ(WidthOf(*LoadToTheEnd(1)), 4) << "installed files are preferred to packed ones";
  EXPECT_THAT(Server->Asked, IsEmpty());
}

TEST_F(AssetWebProviderTest, AShippedFileIsShownUntilTheBetterOneIsDownloaded) {
  SetField(Config, "_maxConcurrentAssetsDownloading", "1");
  Ship(1, smallName, small);
  // The verifier accepts the shipped file although the list of files names a newer one. Without
  // this entry the shipped file isn't shown, as the next test demonstrates.
  Verifier.Names = {smallName};
  Start();
  // The better file is wanted from this moment on. The second handle must still get it, and only
  // once.
  LoadToTheEnd(1)->Release();  // a first user loads the file and releases it again
  const auto handle = LoadToTheEnd(1);
  EXPECT_EQ(WidthOf(*handle), 4);
  EXPECT_EQ(handle->Info().FileName, smallName);
  int updates = 0;
  handle->OnUpdated([&](AssetHandle&) { ++updates; });

  Answer(large);
  StepUntil([&] { return updates > 0; });
  EXPECT_EQ(WidthOf(*handle), 8);
  EXPECT_EQ(updates, 1);
  // One release is enough, so the update has left no extra reference behind.
  handle->Release();
  EXPECT_TRUE(handle->IsReleased());

  Start();
  EXPECT_EQ(LoadToTheEnd(1)->Info().FileName, largeName);
}

TEST_F(AssetWebProviderTest, AnOutdatedShippedFileIsNotShown) {
  Ship(1, smallName, small);
  Start();
  const auto handle = Loader->LoadAssetAsync(1);
  Answer(large);
  StepUntil([&] { return handle->IsCompleted(); });
  EXPECT_EQ(WidthOf(*handle), 8);
}

TEST_F(AssetWebProviderTest, BetterFilesAreDownloadedAfterAllOthers) {
  SetField(Config, "_maxConcurrentAssetsDownloading", "1");
  Ship(1, smallName, small);
  Verifier.Names = {smallName};
  Start();
  Loader->LoadAssetAsync(2);
  // The single place must be taken by two.png before the other requests arrive, otherwise their
  // order would prove nothing.
  StepUntil([&] { return Server->IsWaitingForResponse(); });
  LoadToTheEnd(1);
  Loader->LoadAssetAsync(3);
  // File 3 has to reach the download queue before the first answer frees the place. Only then can
  // it overtake the better version of file 1, which was queued earlier.
  StepUntil([&] { return !Loader->LoadingCount(); });
  Step();
  for (int i = 0; i < 3; ++i)
    Answer(i < 2 ? small : large);
  EXPECT_THAT(Server->Asked, ElementsAre("two.png", "three.png", largeName));
}

TEST_F(AssetWebProviderTest, ABrokenBetterFileIsIgnored) {
  const Bytes sound = WriteBundle({{"a.png", small}});
  const std::string shipped = NameWithHash("Bundle", sound, ".vantic3d");
  // The hash fits the broken content, so the download is accepted and stored. The fault shows up
  // when the file is opened as a bundle.
  const std::string better = NameWithHash("Bundle", BytesOf("broken"), ".vantic3d");
  Files.Names[6] = better;
  Ship(6, shipped, sound);
  Verifier.Names = {shipped};
  Start();
  const auto handle = LoadToTheEnd(6);
  Answer(BytesOf("broken"));
  // Waits until the file is stored and a single thread of the pool is still in use. The steps
  // after that let the main thread deal with the result, which must leave the shown picture alone.
  StepUntil([&] {
    return exists(Downloaded(better)) && Pool->GetThreadsInfo().ThreadsInUse.size() == 1;
  });
  for (int i = 0; i < 10; ++i)
    Step();
  EXPECT_EQ(WidthOf(*handle), 4);
}

TEST_F(AssetWebProviderTest, DownloadsAreShownEvenIfTheyCantBeStored) {
  // A file now stands where the folder for downloads should be, so nothing can be stored there.
  WriteFile(DataFolder() / "assets", BytesOf("in the way"));
  Start();
  const auto handle = Loader->LoadAssetAsync(1);
  Answer(large);
  StepUntil([&] { return handle->IsCompleted(); });
  EXPECT_EQ(WidthOf(*handle), 8);
  EXPECT_THAT(Logger->TakeLines(), testing::Contains(testing::HasSubstr("cannot store the file")));
}

TEST_F(AssetWebProviderTest, AFailedDownloadRestartsTheGame) {
  Start();
  const auto handle = Loader->LoadAssetAsync(1);
  StepUntil([&] { return Server->IsWaitingForResponse(); });
  const auto request = Server->Waiting.front().first;
  // With false, as when no answer came, the handle stays open. With true, as for a 404, it
  // completes without an asset. Both ask for a restart.
  Provider->OnDownloadError(request, "no answer", false);
  EXPECT_FALSE(handle->IsCompleted());
  Provider->OnDownloadError(request, "404", true);
  EXPECT_TRUE(handle->IsCompleted());
  EXPECT_FALSE(handle->HasAsset<Sprite>());
  EXPECT_THAT(Reloads, ElementsAre("unable to download graphic", "unable to download graphic"));
  // The name becomes part of an address, so "#" is written as %23 and the space as %20.
  EXPECT_EQ(request->UrlPartReplacements(),
            (Brannick::Net::INetworkRequest::Replacements{
                {":name", Base::ReplaceAll(largeName, "#1 ", "%231%20")}}));
}

// Says where the files 1 to 6 are: each string lists the files that the device or an address has.
// An address with "?" sends a web page instead of any file, and one with "-" never answers.
struct Places {
  std::string Device;
  std::array<std::string, 3> Addresses;
};

// Plays whole games against several addresses. AnswerAll is the server, and Play is one run of the
// game from its start until the files are loaded or a hasty player restarts.
struct MissingAssetsTest : AssetWebProviderTest {
  void AnswerAll(const Places& places) {
    while (Server->IsWaitingForResponse()) {
      const auto request = Server->Waiting.front().first;
      const auto& asset = *dynamic_cast<const GetAssetRequest&>(*request).AssetRequest;
      const std::string& files = places.Addresses[asset.Address];
      // The names in this test begin with the ID of the file, so the first character is looked up
      // in the list of the address. The web page for "?" doesn't match the hash in the name and
      // counts as a damaged download.
      if (files == "?" || files.find(request->Endpoint()[0]) != std::string::npos) {
        Server->Answer(files == "?" ? BytesOf("<html>") : small);
      } else {
        // The request is removed by hand, or the loop would meet it again. The flag is false for
        // "-", which stands for no answer at all.
        Server->Waiting.pop_front();
        Provider->OnDownloadError(request, "", files != "-");
      }
    }
  }

  // Loads all files, at once or one after the other, and returns those that are missing. If the
  // game must restart, a hasty player lets it do so at once. Another player waits until the other
  // files have been loaded.
  std::string Play(const Places& places, bool isReversed, bool isAtOnce, bool isHasty) {
    Reloads.clear();
    Start();
    std::vector<std::shared_ptr<AssetHandle>> handles;
    // Answers the waiting requests each time it is asked, so StepUntil keeps the server going as
    // well.
    const auto isOver = [&] {
      AnswerAll(places);
      return (isHasty && !Reloads.empty()) ||
             std::ranges::all_of(handles, &AssetHandle::IsCompleted);
    };
    // A hasty player asks for no more files once a restart is due, so there may be fewer than six
    // handles. In reverse order the IDs run from 6 down to 1.
    for (uint64_t i = 1; i <= 6 && !(isHasty && !Reloads.empty()); ++i) {
      handles.push_back(Loader->LoadAssetAsync(isReversed ? 7 - i : i));
      if (!isAtOnce || i == 6) StepUntil(isOver);
    }
    std::string missing;
    // Handles that a restart cut short count as missing too. The caller uses the result of the
    // last run, so this doesn't matter.
    for (const auto& handle : handles)
      if (WidthOf(*handle) == 0) missing += handle->Info().FileName[0];
    std::ranges::sort(missing);
    return missing;
  }
};

TEST_F(MissingAssetsTest, OnlyFilesThatNoAddressHasAreMissing) {
  int games = 0;
  // Each entry pairs the places with the files that must be missing in the end. For example, with
  // "2356" at the first address and nothing elsewhere, files 1 and 4 can't be found. If another
  // address has file 1, it must be found there, even if an address in between sends web pages or
  // doesn't answer.
  for (const auto& [places, nowhere] : std::vector<std::pair<Places, std::string>>{
           {{"", {"23456", "", ""}}, "1"},
           {{"", {"23456", "23456", ""}}, "1"},
           {{"", {"2356", "", ""}}, "14"},
           {{"", {"2356", "2356", ""}}, "14"},
           {{"", {"246", "", ""}}, "135"},
           {{"", {"246", "246", ""}}, "135"},
           {{"", {"23456", "123456", ""}}, ""},
           {{"", {"23456", "1", ""}}, ""},
           {{"", {"23456", "23456", "1"}}, ""},
           {{"", {"23456", "?", "1"}}, ""},
           {{"", {"23456", "-", "1"}}, ""},
           {{"", {"", "123456", ""}}, ""},
           {{"", {"", "", "123456"}}, ""},
           {{"", {"", "", ""}}, "123456"},
           {{"2345", {"23456", "", ""}}, "1"},
           {{"34", {"3456", "3456", ""}}, "12"},
       }) {
    // Three bits choose the player: 1 for reverse order, 2 for all files at once, 4 for a hasty
    // one. Flags of 5 mean a hasty player who loads the files one by one from 6 to 1.
    for (int flags = 0; flags < 8; ++flags) {
      SCOPED_TRACE(Base::Join(places.Addresses, "|") + " " + std::to_string(flags));
      Kernel::ProcessState::Reset();
      // The number makes the names differ from game to game. Otherwise the files that an earlier
      // game stored would be found on the device.
      ++games;
      for (uint64_t id = 1; id <= 6; ++id)
        Files.Names[id] = NameWithHash(Base::Format("{0} of game {1}", id, games), small);
      for (const char file : places.Device)
        WriteFile(Downloaded(Files.Names[file - '0']), small);
      std::string missing;
      int starts = 0;
      // Restarts as long as the game asks for it. A fourth start is allowed so that a game that
      // never settles ends the loop and fails the check below, which permits three.
      do {
        missing = Play(places, flags & 1, flags & 2, flags & 4);
        ++starts;
      } while (!Reloads.empty() && starts <= 3);
      EXPECT_EQ(missing, nowhere);
      EXPECT_LE(starts, 3);
    }
  }
}

TEST_F(AssetWebProviderTest, OnlyOldDownloadsAreDeleted) {
  Start();
  const auto installed = DataFolder() / "assets_installed" / "old.png";
  const auto inFolder = Downloaded("folder") / "old.png";
  for (const auto& path : {Downloaded("two.png"), Downloaded("old.png"), inFolder, installed})
    WriteFile(path, small);
  // The names given here are kept, and three.png needn't exist. Files in a subfolder or in the
  // folder for installed files stay, although they aren't named.
  Loader->ClearOldFiles({"two.png", "three.png"});
  StepUntil([&] { return !exists(Downloaded("old.png")); });
  for (const auto& path : {Downloaded("two.png"), inFolder, installed})
    EXPECT_TRUE(exists(path)) << path;
}

TEST_F(AssetWebProviderTest, UnknownAndBrokenFilesCompleteToo) {
  Start();
  // None of these names has a hash that could expose the broken content, so it gets as far as the
  // code that reads each type.
  Files.Names = {{1, "a.txt"}, {2, "a.bank"}, {3, "a.png"}, {4, "a.vantic3d"}};
  for (const auto& [id, name] : Files.Names)
    WriteFile(Downloaded(name), BytesOf("broken"));
  EXPECT_FALSE(LoadToTheEnd(1)->HasAsset<Sprite>());
  EXPECT_FALSE(LoadToTheEnd(2)->HasAsset<Sprite>());
  EXPECT_EQ(WidthOf(*LoadToTheEnd(3)), 2) << "broken pictures are replaced by an invisible one";
  EXPECT_FALSE(LoadToTheEnd(4)->HasAsset<Sprite>());
}

}  // namespace
}  // namespace Ostrel::Vantic::Assets
