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

// Keeps a copy of every static table on the device, in step with the server by their hashes: the
// server lists them, what has changed is fetched table by table and checked, what has not is loaded
// from the device.
class StaticDataHelper final : public Base::Living {
 public:
  using Communicator = Net::INetworkCommunicator<FlatBuffersNetworkResponse>;

  StaticDataHelper(ServiceLocator& services, std::shared_ptr<Ostrel::Core::IOstrelLogger> logger);

  // Without one nothing can be fetched.
  void SetNetworkCommunicator(Communicator* communicator) { _networkCommunicator = communicator; }

  // Calls back when all tables are there; at once when they are, or when a sync is under way.
  void LoadStaticData(Base::Callback<void()> finished);
  bool IsUpdateRequired() const;
  bool IsUpdateInProgress() const { return _isUpdateInProgress; }
  bool IsDownloadingData() const;

  // The hashes of all tables taken together. The local one is empty until everything is there.
  const std::string& LocalCrc() const { return _localCrc; }
  std::string RemoteCrc() const;

  // Whether an answer brings the very table that was asked for.
  static bool IsExpected(const DataUpdatedNotification& table, const Net::INetworkRequest& request);

  // For developers: the files, not what is in use.
  void ClearFiles();
  void ClearFiles(std::string_view name);

 private:
  static constexpr std::string_view DIR = "static_data";

  struct StoredData {
    std::string Name;
    std::string Hash;
    std::vector<uint8_t> Data;
    bool IsLoaded = false;  // by this sync
  };
  struct ServerData {
    std::string Hash;  // empty when the server doesn't tell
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
  Base::OrderedMap<std::string, int> _takenWithoutHash;  // by this sync

  std::string _localCrc;
  std::string _downloadingServerCrc;  // the server's when its list was fetched
  std::string _syncedServerCrc;       // the server's when the last sync ended
  int64_t _bytesToDownload = 0;       // when the list was fetched
  int _mismatches = 0;                // in a row
  bool _isUpdateInProgress = false;
  Base::Callback<void()> _onFinished;
};

}  // namespace Brannick::Data
