#include "tests/support/framework/test_assets.h"

#include <charconv>

#include "framework/core/threading/background_worker.h"
#include "framework/services/assets/asset_request.h"

namespace Ostrel::Vantic::Assets {
namespace {

struct IdleWorker final : Core::Threading::IBackgroundWorker {
  std::shared_ptr<Core::Threading::IThreadRun> TryExecuteOnBackgroundThread(
      Core::Threading::BackgroundAction, std::string_view) override {
    return nullptr;
  }
};

}  // namespace

class TestAssets::Provider final : public IAssetProvider {
 public:
  struct File {
    std::shared_ptr<IAssetResource> Resource;
    std::shared_ptr<AssetRequest> Request;
    int Loads = 0;
  };

  explicit Provider(std::shared_ptr<Core::IOstrelLogger> logger) : _logger(std::move(logger)) {}

  // Doesn't use the queue, since no job empties it.
  std::shared_ptr<AssetRequest> Enqueue(const AssetInfo& info, RequestQueue&,
                                        Platform::GameObject* parent) override {
    File& file = Files[info.ID];
    ++file.Loads;
    file.Request = std::make_shared<AssetRequest>(_logger, info, parent, AssetRequest::Options());
    const auto request = file.Request;
    const auto found = !file.Resource && Find ? Find(info.ID) : nullptr;
    if (found) file.Resource = std::make_shared<AssetResourceObject>(found);
    if (file.Resource) request->Complete(file.Resource);
    return request;
  }
  bool IsCachedLocally(const AssetInfo& info) override {
    return Files[info.ID].Resource != nullptr;
  }
  void ClearOldCache(std::unordered_set<std::string>) override {}

  void Set(uint64_t fileId, std::shared_ptr<IAssetResource> resource) {
    File& file = Files[fileId];
    file.Resource = std::move(resource);
    const auto request = file.Request;
    if (!request) return;
    if (!request->Handle->IsCompleted()) return request->Complete(file.Resource);
    const auto better = std::make_shared<AssetHandle>(_logger, request->AssetInfo);
    better->SetResource(file.Resource, AssetSource::Remote);
    request->Handle->UpdateResource(*better);
  }

  std::map<uint64_t, File> Files;
  Finder Find;

 private:
  const std::shared_ptr<Core::IOstrelLogger> _logger;
};

AssetInfo TestAssets::Converter::Convert(uint64_t fileId) {
  return fileId == 0 ? AssetInfo() : AssetInfo(fileId, std::to_string(fileId) + ".png");
}

AssetInfo TestAssets::Converter::Convert(std::string_view name) {
  uint64_t id = 0;
  std::from_chars(name.data(), name.data() + name.size(), id);
  return Convert(id);
}

TestAssets::TestAssets(std::shared_ptr<Core::IOstrelLogger> logger)
    : _logger(std::make_shared<Core::OstrelLoggerWrapper>(std::move(logger), "ASSETS")),
      _provider(std::make_shared<Provider>(_logger)),
      Loader({.Logger = _logger,
              .BackgroundWorker = std::make_shared<IdleWorker>(),
              .AssetProvider = _provider,
              .Converter = _converter}) {}

TestAssets::~TestAssets() = default;

void TestAssets::Set(uint64_t fileId, std::shared_ptr<Platform::Asset> asset) {
  SetResource(fileId, std::make_shared<AssetResourceObject>(std::move(asset)));
}

void TestAssets::SetResource(uint64_t fileId, std::shared_ptr<IAssetResource> resource) {
  _provider->Set(fileId, std::move(resource));
}

void TestAssets::FindBy(Finder find) {
  _provider->Find = std::move(find);
}

int TestAssets::Loads(uint64_t fileId) const {
  return _provider->Files[fileId].Loads;
}

int TestAssets::References(uint64_t fileId) const {
  const auto& request = _provider->Files[fileId].Request;
  return request ? request->Handle->ReferenceCount() : 0;
}

}  // namespace Ostrel::Vantic::Assets
