#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "app/contract/forward.h"
#include "app/contract/game_response.h"
#include "base/callback.h"
#include "base/liveness.h"
#include "base/ordered_map.h"
#include "framework/core/events/event_args.h"
#include "framework/core/log/logger.h"
#include "net/contract/network_communicator.h"

namespace Brannick::Net {
class GetStaticDataRequest;
}

namespace Brannick::Data {

// Keeps a copy of every static table on the device and syncs it with the server. The server lists
// the hashes of its tables. Changed tables are downloaded one by one and checked, and the others
// are loaded from the device.
class StaticDataHelper final : public Base::Living {
 public:
  using Communicator = Net::INetworkCommunicator<FlatBuffersNetworkResponse>;

  StaticDataHelper(ServiceLocator& services, std::shared_ptr<Ostrel::Core::IOstrelLogger> logger);

  // Without a communicator nothing can be downloaded.
  void SetNetworkCommunicator(Communicator* communicator) { _networkCommunicator = communicator; }

  // Calls `finished` when all tables are loaded, or at once if they are up to date or a sync is
  // already running.
  void LoadStaticData(Base::Callback<void()> finished);
  bool IsUpdateRequired() const;
  bool IsUpdateInProgress() const { return _isUpdateInProgress; }
  bool IsDownloadingData() const;

  // LocalCrc is one hash for all tables on the device, and RemoteCrc for all tables on the server.
  // LocalCrc is empty until all tables are downloaded.
  const std::string& LocalCrc() const { return _localCrc; }
  std::string RemoteCrc() const;

  // Returns false if the table isn't the one that the request asked for, or has the wrong hash.
  static bool IsExpected(const DataUpdatedNotification& table, const Net::INetworkRequest& request);

  // For developers. Deletes the files, but not the data in use.
  void ClearFiles();
  void ClearFiles(std::string_view name);

 private:
  static constexpr std::string_view DIR = "static_data";

  struct StoredData {
    std::string Name;
    std::string Hash;
    std::vector<uint8_t> Data;
    bool IsLoaded = false;  // whether the current sync has loaded the table
  };
  struct ServerData {
    std::string Hash;  // empty if the server doesn't send it
    uint32_t Size = 0;
  };

  void LoadLocalCrc();
  void ClearLoadedData();
  StoredData* FindStored(std::string_view name);
  void Store(std::string name, std::vector<uint8_t> bytes, bool isLoaded);

  void DownloadDetailedCrc();
  void OnDetailedCrc();
  void CacheServerData();
  void RemoveOldFiles();
  void CheckLocalData(bool isFirstCheck);
  std::vector<std::string> CrcToUpdate();
  std::string GetNextDataToUpdate(const std::vector<std::string>& toUpdate) const;
  int64_t SizeOf(const std::vector<std::string>& names) const;
  void Download(const std::string& name, int64_t bytesLeft);
  void OnStaticDataDownloaded(const std::string& name, const FlatBuffersNetworkResponse* response);
  void NotifyLoadingState(const std::string& name, int64_t bytesLeft) const;
  void LoadLocalData();
  void CalculateGlobalCrc();
  std::string ListDifferences() const;
  void Finish();
  void OnApplicationReload(const Ostrel::Core::EventArgs& args);

  std::string FileOf(std::string_view name) const;

  ServiceLocator& _services;
  const std::shared_ptr<Ostrel::Core::IOstrelLogger> _logger;
  Communicator* _networkCommunicator = nullptr;

  std::vector<StoredData> _localData;
  Base::OrderedMap<std::string, ServerData> _serverData;
  // The tables that this sync has downloaded although the server sends no hash for them. Used as a
  // set of names, so the values don't matter.
  Base::OrderedMap<std::string, int> _takenWithoutHash;

  std::string _localCrc;
  std::string _downloadingServerCrc;  // the server's hash when its list was downloaded
  std::string _syncedServerCrc;       // the server's hash when the last sync ended
  int64_t _bytesToDownload = 0;       // total when the sync began
  int _mismatches = 0;                // number of failed downloads in a row
  bool _isUpdateInProgress = false;
  Base::Callback<void()> _onFinished;
};

}  // namespace Brannick::Data
