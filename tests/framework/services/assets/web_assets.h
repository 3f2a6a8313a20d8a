#pragma once

#include "base/format.h"
#include "base/text.h"
#include "framework/core/utils/crypto.h"
#include "framework/services/assets/asset_web_provider.h"
#include "framework/services/assets/assets_loader.h"
#include "platform/effects/texture.h"
#include "tests/framework/services/assets/started_requests.h"

namespace Ostrel::Vantic::Assets {

// Returns the name that a file has on the server.
inline std::string NameWithHash(const std::string& name, const Bytes& content,
                                const std::string& ending = ".png") {
  return name + "_" + Core::Utils::Crypto::GenerateMD5(content) + ending;
}

// Stores requests until the test answers them.
struct TestServer final : AssetDownloads::Communicator {
  void SendRequest(Brannick::Net::RequestPointer request, Callbacks callbacks) override {
    Asked.push_back(request->Endpoint());
    Waiting.push_back({std::move(request), std::move(callbacks)});
  }
  bool IsWaitingForResponse() const override { return !Waiting.empty(); }

  // Answers the oldest request.
  void Answer(Bytes content) {
    const auto [request, callbacks] = std::move(Waiting.front());
    Waiting.pop_front();
    auto response = std::make_shared<Brannick::Net::BytesResponse>();
    response->Data = std::move(content);
    callbacks.ResponseReceived(response);
  }

  std::vector<std::string> Asked;
  std::deque<std::pair<Brannick::Net::RequestPointer, Callbacks>> Waiting;
};

struct LowestQuality final : IAssetsVerifier {
  bool IsValidForLowestQuality(uint64_t, std::string_view fileName) override {
    return Names.contains(std::string(fileName));
  }
  std::unordered_set<std::string> Names;
};

// A run of the game with a server. Each call of Start begins another run.
struct WebAssets : AssetWorld {
  void Start() {
    Loader = nullptr;
    Server = std::make_shared<TestServer>();
    Provider = std::make_shared<AssetWebProvider>(AssetWebProvider::Parts{
        .Services = Services,
        .Config = Config,
        .SoundBankFileLoader = nullptr,
        .AssetsVerifier = Verifier,
        .ApplicationController = Application,
        .ReloadGame = [this](std::string_view message) { Reloads.emplace_back(message); },
    });
    Provider->SetNetworkCommunicator(Server);
    Loader = std::make_unique<AssetsLoader>(AssetsLoader::Services{
        .Logger = Logger,
        .BackgroundWorker = Worker,
        .AssetProvider = Provider,
        .Converter = Files,
    });
  }

  std::shared_ptr<AssetHandle> LoadToTheEnd(uint64_t id) {
    auto handle = Loader->LoadAssetAsync(id);
    StepUntil([&] { return handle->IsCompleted(); });
    return handle;
  }
  void Answer(const Bytes& content) {
    StepUntil([&] { return Server->IsWaitingForResponse(); });
    Server->Answer(content);
  }
  // Returns the width of the sprite, or 0 if there is none.
  static int WidthOf(AssetHandle& handle) {
    const auto sprite = handle.GetAsset<Platform::Sprite>();
    return sprite ? sprite->Texture()->Width() : 0;
  }
  // Adds the file to those that come with the game.
  void Ship(uint64_t id, const std::string& fileName, const Bytes& content) {
    Pack("bundles_included/" + Base::ToLower(fileName), content);
    ShippedList += (ShippedList.empty() ? "" : ",") +
                   Base::Format(R"({{"Id":{0},"Quality":50,"FileName":"{1}"}})", id, fileName);
    Pack("bundles_included.json", BytesOf("[" + ShippedList + "]"));
  }

  TestFiles Files;
  LowestQuality Verifier;
  std::shared_ptr<TestServer> Server;
  std::shared_ptr<AssetWebProvider> Provider;
  std::unique_ptr<AssetsLoader> Loader;
  std::vector<std::string> Reloads;
  std::string ShippedList;
};

}  // namespace Ostrel::Vantic::Assets
