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

// Asks the content server for a file. The address has a place for its name.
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

// Fetches files from the content server, the most wanted ones first and never too many at a time.
// A file whose content isn't what its name says is fetched again. For the main thread only.
class AssetDownloads final : public Base::Living {
 public:
  using Communicator = Brannick::Net::INetworkCommunicator<Brannick::Net::BytesResponse>;

  AssetDownloads(AssetServices services, std::shared_ptr<const DownloadedAssets> downloadedAssets,
                 uint32_t maxConcurrentDownloads);

  void SetCommunicator(std::shared_ptr<Communicator> communicator) {
    _communicator = std::move(communicator);
  }
  void Add(std::shared_ptr<AssetRequest> request);
  // Whether the game has to start anew since an address hasn't got the file. It does so once for
  // each file and twice in all, and then without them: else one bad file would keep everybody out.
  bool MustRestartFor(const std::string& fileName);
  // Asks the next address, unless each has been asked.
  bool TryElsewhere(const std::shared_ptr<AssetRequest>& request);
  // It can't be had: the next one takes its place.
  void GiveUp(const std::shared_ptr<AssetRequest>& request);
  // What waits is dropped, and nothing more is fetched.
  void ShutDown();

 private:
  using Request = std::shared_ptr<AssetRequest>;
  using Answer = std::shared_ptr<Brannick::Net::BytesResponse>;

  void SendNext();
  void Send(const Request& request);
  void Check(const Request& request, const Answer& answer);
  void OnSound(const Request& request);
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
