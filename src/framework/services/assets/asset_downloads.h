#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <string>
#include <unordered_set>

#include "base/liveness.h"
#include "framework/services/assets/asset_services.h"
#include "framework/services/assets/downloaded_assets.h"
#include "net/contract/network_communicator.h"

namespace Ostrel::Vantic::Assets {

// Requests a file from the content server. The file's name replaces ":name" in the address.
class GetAssetRequest final : public Brannick::Net::INetworkRequest {
 public:
  explicit GetAssetRequest(std::shared_ptr<Assets::AssetRequest> request);

  std::string Endpoint() const override;
  const Brannick::Net::NameValueCollection& Parameters() const override { return _none; }
  const Brannick::Net::NameValueCollection& Headers() const override { return _none; }
  Replacements UrlPartReplacements() const override;

  const std::shared_ptr<Assets::AssetRequest> AssetRequest;

 private:
  const Brannick::Net::NameValueCollection _none;
};

// Downloads files from the content server in order of priority, and only a limited number at a
// time. If a file doesn't match the hash in its name, it is downloaded again. For the main thread
// only.
class AssetDownloads final : public Base::Living {
 public:
  using Communicator = Brannick::Net::INetworkCommunicator<Brannick::Net::BytesResponse>;

  AssetDownloads(AssetServices services, std::shared_ptr<const DownloadedAssets> downloadedAssets,
                 uint32_t maxConcurrentDownloads);

  void SetCommunicator(std::shared_ptr<Communicator> communicator) {
    _communicator = std::move(communicator);
  }
  void Add(std::shared_ptr<AssetRequest> request);
  // Returns whether the game must restart because the file couldn't be downloaded. It restarts only
  // once per file and twice in all, and then goes on without the files. Otherwise, one bad file
  // would keep all players out of the game.
  bool MustRestartFor(const std::string& fileName);
  // Requests the file from the next address of the content server. Returns false if all addresses
  // have been tried.
  bool TryElsewhere(const std::shared_ptr<AssetRequest>& request);
  // Fails the request and starts the next one.
  void GiveUp(const std::shared_ptr<AssetRequest>& request);
  // Drops all waiting requests and sends no more.
  void ShutDown();

 private:
  using Request = std::shared_ptr<AssetRequest>;
  using Answer = std::shared_ptr<Brannick::Net::BytesResponse>;

  void SendNext();
  void Send(const Request& request);
  void Check(const Request& request, const Answer& answer);
  void OnIntact(const Request& request);
  void OnDamaged(const Request& request, const std::string& hash, int64_t size);

  const AssetServices _services;
  const std::shared_ptr<const DownloadedAssets> _downloadedAssets;
  const uint32_t _maxConcurrentDownloads;
  std::shared_ptr<Communicator> _communicator;
  std::deque<Request> _waiting;
  std::unordered_set<Request> _inProgress;
  bool _mustRestart = false;
  bool _isShutDown = false;
};

}  // namespace Ostrel::Vantic::Assets
