#include <gtest/gtest.h>
#include <httplib.h>

#include "app/contract/panel_type.h"
#include "data/root/network_settings.h"
#include "data/tables/player/server_state.h"
#include "framework/core/engine/ostrel_image.h"
#include "framework/core/kernel/process_state.h"
#include "framework/services/assets/included_assets.h"
#include "framework/services/assets/streaming_assets_installer.h"
#include "platform/content/content.h"
#include "platform/effects/texture.h"
#include "server/game_server.h"
#include "tests/framework/services/assets/web_assets.h"
#include "tests/support/application/running_game.h"
#include "tests/support/paths.h"
#include "tests/support/platform/test_driver.h"
#include "tests/support/tables/written_tables.h"

namespace Ostrel::Vantic::Assets {
namespace {

constexpr uint64_t background = 30000;

constexpr std::string_view screen = R"(
object "Screen" {
  Canvas {}
  object "Home" {
    RectTransform { _anchorMin: (0, 0) _anchorMax: (1, 1) _sizeDelta: (0, 0) }
    OstrelImage {}
  }
})";

// Sends requests over the network, on a background thread.
struct HttpCommunicator final : AssetDownloads::Communicator {
  HttpCommunicator(std::string address, std::shared_ptr<Core::Threading::IBackgroundWorker> worker)
      : Address(std::move(address)), Worker(std::move(worker)) {}

  void SendRequest(Brannick::Net::RequestPointer request, Callbacks callbacks) override {
    const auto ask = [address = Address, request, callbacks](const auto& dispatcher, auto&) {
      std::string path = "/assets/:name";
      for (const auto& [place, text] : request->UrlPartReplacements())
        path = Base::ReplaceAll(path, place, text);
      const httplib::Result answer = httplib::Client(address).Get(path);
      auto response = std::make_shared<Brannick::Net::BytesResponse>();
      if (answer && answer->status == 200) response->Data = BytesOf(answer->body);
      dispatcher->TryExecuteOnMainThreadAsync(
          [callbacks, response] { callbacks.ResponseReceived(response); });
    };
    Worker->TryExecuteOnBackgroundThread(ask, "HttpCommunicator");
  }
  bool IsWaitingForResponse() const override { return false; }

  const std::string Address;
  const std::shared_ptr<Core::Threading::IBackgroundWorker> Worker;
};

struct AssetsFromServerTest : testing::Test, WebAssets {
  AssetsFromServerTest() {
    Platform::Host::Current().UsePackedFiles(BuildFolder() / "packed");
    const auto shipped = GetAssetsPaths(Platform::Host::Current().Packed(), *Logger);
    for (const StreamingAssetInfo& file : shipped.value()) {
      if (file.Id == background) Shipped = file.FileName;
    }
    const std::string name = Shipped.substr(0, Shipped.rfind('_'));
    for (const auto& file :
         std::filesystem::directory_iterator(BuildFolder() / "content/graphics")) {
      const std::string other = file.path().filename();
      if (other.starts_with(name) && other != Shipped) Better = other;
    }
    Files.Names = {{background, Better}};
    Verifier.Names = {Shipped};
  }

  void Install() {
    PlayerPrefsLocalDataStorage settings(Logger, "KP_", std::make_shared<Platform::SettingsStore>(),
                                         nullptr);
    LocalDataGroup shared(Logger, "shared", settings);
    StreamingAssetsInstaller installer(
        {.Logger = Logger,
         .BackgroundWorker = Worker,
         .FileStorage = Services.FileStorage,
         .InstalledVersion = shared.Create<std::string>("streaming_assets_installed_version")},
        "1.0.1");
    const auto installing = Runner.Run(installer.Install([](float) {}));
    StepUntil([&] { return !installing.IsRunning(); });
  }

  std::string Shipped;  // name of the picture that comes with the game, in low quality
  std::string Better;
  Brannick::Server::GameServer GameServer{
      {.Content = BuildFolder() / "content", .Players = DataFolder() / "players"}};
  Platform::TestDriver Driver{Runtime};
};

TEST_F(AssetsFromServerTest, ShowsTheShippedPictureUntilTheBetterOneIsDownloaded) {
  Install();
  EXPECT_TRUE(Services.FileStorage->FileExists("assets_installed/" + Shipped));
  Start();
  std::string address = GameServer.Address();
  address.pop_back();
  Provider->SetNetworkCommunicator(std::make_shared<HttpCommunicator>(address, Worker));

  auto& image = *Platform::ReadObject(screen, "screen").GetInChildren<OstrelImage>();
  const auto width = [&] { return image.Sprite() ? image.Sprite()->Texture()->Width() : 0; };
  image.LoadAssetAsync(*Loader, background);
  StepUntil([&] { return width() > 0; });
  const int shippedWidth = width();
  const auto before = Driver.Picture("assets_shipped.png");
  StepUntil([&] { return width() != shippedWidth; });
  EXPECT_EQ(width(), 2 * shippedWidth);
  const auto after = Driver.Picture("assets_downloaded.png");
  EXPECT_NE(file_size(before), file_size(after)) << "the picture is sharper now";
  EXPECT_EQ(Services.FileStorage->LoadFile("assets/" + Better).size(),
            file_size(BuildFolder() / "content/graphics" / Better));
  EXPECT_EQ(GameServer.CountRequests("assets"), 1);

  Platform::Destroy(&image.Object());
  Step();
  EXPECT_TRUE(Loader->AllAssetsAreReleased());
}

// Pictures can only be downloaded from the address that the server sends, not from the built-in
// one. The server lacks one picture, and only this may cause errors.
TEST(AssetsOfTheGameTest, AllLoadExceptTheOneThatTheServerLacks) {
  RunningGame game;
  const std::string server = game.Server.Address();
  const std::string urls = Base::Format(
      R"({{StaticUrl: "{0}unlogged/getstaticdata/:name/:crc/", AssetsUrl: "{0}assets/:name"}})",
      server);
  game.Server.SetScript(
      "unlogged/geturls",
      {.Tables = {{"UrlConfig", WrittenBytes<Brannick::Tables::UrlConfig>(urls)}}});
  Kernel::ProcessState::Current().Slot<Brannick::Data::ServerAddresses>().Assets =
      server + "nothing/:name";
  game.Server.SetScript("nothing/", {.Status = 404});
  for (const auto& file : std::filesystem::directory_iterator(BuildFolder() / "content/graphics")) {
    const std::string name = file.path().filename();
    if (name.starts_with("item_gems_")) game.Server.SetScript("assets/" + name, {.Status = 404});
  }
  for (const int addresses : {1, 3}) {
    for (int i = 0; i < addresses; ++i)
      game.Driver.ExpectError("[NETWORK_ASSETS]");
    game.Driver.ExpectError("unable to download graphic asset");
  }
  ASSERT_TRUE(game.RunUntil([&] {
    static_cast<void>(game.Driver.Tap("PrivacyPolicy/Panel/Accept"));
    return game.Driver.IsSeen("GameReloadPanel");
  }));
  ASSERT_TRUE(game.RunUntil([&] {
    static_cast<void>(game.Driver.Tap("GameReloadPanel/Window/OkButtonClicked"));
    return !game.Services();
  }));
  ASSERT_TRUE(game.RunUntilShown(Brannick::PanelType::MainScreen));
  EXPECT_TRUE(game.CloseAllPopups());
}

}  // namespace
}  // namespace Ostrel::Vantic::Assets
