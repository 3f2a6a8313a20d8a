#include "framework/services/assets/asset_downloads.h"

#include <algorithm>
#include <stdexcept>

#include "base/format.h"
#include "framework/core/kernel/process_state.h"
#include "framework/core/utils/crypto.h"
#include "framework/services/assets/asset_request.h"
#include "platform/network/http_client.h"

namespace Ostrel::Vantic::Assets {
namespace {

constexpr int32_t kMaxRetries = 3;
constexpr int kMaxRestarts = 2;
constexpr int kAddressCount = 3;  // two from the server and the built-in one

// Files that couldn't be downloaded, and how often the game has restarted because of them.
struct MissingFiles {
  std::unordered_set<std::string> FileNames;
  int Restarts = 0;
  // The index of the content server's address that new requests try first. It is the last one that
  // delivered a file after another address had failed.
  int Address = 0;
};

MissingFiles& TheMissingFiles() {
  return Kernel::ProcessState::Current().Slot<MissingFiles>();
}

}  // namespace

GetAssetRequest::GetAssetRequest(std::shared_ptr<Assets::AssetRequest> request)
    : AssetRequest(std::move(request)) {}

std::string GetAssetRequest::Endpoint() const {
  return AssetRequest->AssetInfo.FileName;
}

Brannick::Net::INetworkRequest::Replacements GetAssetRequest::UrlPartReplacements() const {
  return {{":name", Platform::EscapeForUrl(Endpoint())}};
}

AssetDownloads::AssetDownloads(AssetServices services,
                               std::shared_ptr<const DownloadedAssets> downloadedAssets,
                               uint32_t maxConcurrentDownloads)
    : _services(std::move(services)),
      _downloadedAssets(std::move(downloadedAssets)),
      _maxConcurrentDownloads(maxConcurrentDownloads) {}

void AssetDownloads::Add(Request request) {
  const auto isLessWanted = [&](const Request& other) {
    return other->Priority > request->Priority;
  };
  _waiting.insert(std::ranges::find_if(_waiting, isLessWanted), std::move(request));
  SendNext();
}

void AssetDownloads::GiveUp(const Request& request) {
  request->Fail();
  _inProgress.erase(request);
  SendNext();
}

bool AssetDownloads::MustRestartFor(const std::string& fileName) {
  MissingFiles& missing = TheMissingFiles();
  const bool isNew = missing.FileNames.insert(fileName).second;
  if (!isNew || _mustRestart || missing.Restarts == kMaxRestarts) return false;
  ++missing.Restarts;
  return _mustRestart = true;
}

bool AssetDownloads::TryElsewhere(const Request& request) {
  if (++request->AddressesWithout == kAddressCount) return false;
  request->Address = (request->Address + 1) % kAddressCount;
  Send(request);
  return true;
}

void AssetDownloads::ShutDown() {
  _isShutDown = true;
  _waiting.clear();
}

void AssetDownloads::SendNext() {
  while (!_waiting.empty() && _inProgress.size() < _maxConcurrentDownloads) {
    const Request request = std::move(_waiting.front());
    _waiting.pop_front();
    _inProgress.insert(request);
    request->Address = TheMissingFiles().Address;
    Send(request);
  }
}

void AssetDownloads::Send(const Request& request) {
  if (_isShutDown) return;
  _communicator->SendRequest(std::make_shared<GetAssetRequest>(request),
                             {.ResponseReceived = {this, [this, request](const Answer& answer) {
                                                     Check(request, answer);
                                                   }}});
}

// Checks the file on a background job, because this takes time if the file is large.
void AssetDownloads::Check(const Request& request, const Answer& answer) {
  const Base::Callback<void()> onIntact(this, [this, request] { OnIntact(request); });
  const Base::Callback<void(const std::string&, int64_t)> onDamaged(
      this, [this, request](const auto& hash, int64_t size) { OnDamaged(request, hash, size); });
  const auto check = [=, files = _downloadedAssets](const auto& dispatcher, auto&) {
    const int64_t size = answer ? static_cast<int64_t>(answer->Data.size()) : -1;
    const std::string hash = size > 0 ? Core::Utils::Crypto::GenerateMD5(answer->Data) : "";
    const std::string_view expected = AssetNameRules::GetHash(request->AssetInfo.FileName);
    if (size <= 0 || (!expected.empty() && hash != expected)) {
      dispatcher->TryExecuteOnMainThreadAsync([=] { onDamaged(hash, size); });
      return;
    }
    dispatcher->TryExecuteOnMainThreadAsync(onIntact);
    files->Add(request, std::move(answer->Data));
  };
  _services.BackgroundWorker->TryExecuteOnBackgroundThread(check, "AssetDownloads.Check");
}

void AssetDownloads::OnIntact(const Request& request) {
  if (request->AddressesWithout > 0) TheMissingFiles().Address = request->Address;
  _inProgress.erase(request);
  SendNext();
}

void AssetDownloads::OnDamaged(const Request& request, const std::string& hash, int64_t size) {
  _services.Logger->Info(Base::Format(
      "file hash doesn't match\n{0}\nfile hash: {1}\ncalculated hash: {2}\ndownloaded size: "
      "{3}\nretries: {4}",
      request->AssetInfo.ToString(), AssetNameRules::GetHash(request->AssetInfo.FileName), hash,
      size, request->Retries));
  if (request->Retries == kMaxRetries) {
    // The game is restarted by throwing an exception that the main thread doesn't catch.
    if (MustRestartFor(request->AssetInfo.FileName)) {
      throw std::runtime_error("file hash doesn't match");
    }
    if (!TryElsewhere(request)) GiveUp(request);
    return;
  }
  ++request->Retries;
  Send(request);
}

}  // namespace Ostrel::Vantic::Assets
