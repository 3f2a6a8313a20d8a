#include "data/root/static_data_helper.h"

#include <algorithm>
#include <array>
#include <filesystem>

#include "app/contract/application_controller.h"
#include "app/contract/game_master.h"
#include "app/contract/send.h"
#include "app/contract/service_locator.h"
#include "base/digest.h"
#include "base/format.h"
#include "base/text.h"
#include "data/root/data_root.h"
#include "data/root/flatbuffers_data_handler.h"
#include "data/root/player_login_manager.h"
#include "data/root/trouble.h"
#include "data/tables/building.h"
#include "data/tables/player/server_state.h"
#include "data/tables/static/versions.h"
#include "framework/core/kernel/dispatcher.h"
#include "framework/services/storage/file_storage.h"
#include "framework/services/storage/remove_file.h"
#include "net/requests/start_requests.h"

namespace Brannick::Data {
using Ostrel::Vantic::FileStorage;

namespace {

constexpr uint32_t kAssumedSize = 10240;
constexpr int kMaxMismatches = 3;

// Two tables that are read together. `NeedsFirst` is downloaded before `Table`.
struct Dependency {
  std::string_view Table;
  std::string_view NeedsFirst;
};
constexpr auto kDependencies = std::to_array<Dependency>({{"PlayerOfferRef", "StaticOffers"},
                                                          {"StaticOfferSections", "StaticOffers"},
                                                          {"StaticSummons", "StaticHeroes"},
                                                          {"StaticSummons", "StaticLoots"},
                                                          {"StaticLoots", "StaticHeroes"},
                                                          {"StaticEvents", "StaticHeroes"}});

// Returns whether the name is safe as a file name. Names of tables come from the server.
bool IsPlainName(std::string_view name) {
  return !name.empty() && std::ranges::all_of(name, [](char letter) {
    return (letter >= 'a' && letter <= 'z') || (letter >= 'A' && letter <= 'Z') ||
           (letter >= '0' && letter <= '9') || letter == '_';
  });
}

bool IsSameHash(std::string_view a, std::string_view b) {
  return !a.empty() && Base::EqualIgnoringCase(a, b);
}

}  // namespace

StaticDataHelper::StaticDataHelper(ServiceLocator& services,
                                   std::shared_ptr<Ostrel::Core::IOstrelLogger> logger)
    : _services(services),
      _logger(
          std::make_shared<Ostrel::Core::OstrelLoggerWrapper>(std::move(logger), "STATIC_DATA")) {
  if (_services.ApplicationController()) {
    _services.ApplicationController()->AddOnApplicationReload(
        {this, &StaticDataHelper::OnApplicationReload});
  }
  LoadLocalCrc();
}

void StaticDataHelper::LoadLocalCrc() {
  FileStorage& files = *_services.FileStorage();
  for (const std::string& path : files.GetAllFilesInDirectory(DIR, false)) {
    const std::string name = std::filesystem::path(path).filename();
    try {
      std::vector<uint8_t> bytes = files.LoadFile(FileOf(name));
      std::string hash = Base::Sha1(bytes);
      _localData.push_back({name, std::move(hash), std::move(bytes)});
    } catch (const std::exception& error) {
      _logger->Warning("cannot read " + name, {error.what()});  // the table is downloaded again
    }
  }
}

std::string StaticDataHelper::FileOf(std::string_view name) const {
  return std::string(DIR).append("/").append(name);
}

StaticDataHelper::StoredData* StaticDataHelper::FindStored(std::string_view name) {
  const auto found = std::ranges::find(_localData, name, &StoredData::Name);
  return found == _localData.end() ? nullptr : &*found;
}

std::string StaticDataHelper::RemoteCrc() const {
  return _services.DataRoot()->StaticDataGlobalCrc().Crc().value_or("");
}

// Requires only one sync for each hash that the server sends, even if the local hash still differs
// from it afterwards. Otherwise, the client might sync again after every response.
bool StaticDataHelper::IsUpdateRequired() const {
  const std::string remote = RemoteCrc();
  if (remote.empty()) return _localCrc.empty();
  return _localCrc != remote && _syncedServerCrc != remote;
}

bool StaticDataHelper::IsDownloadingData() const {
  return _networkCommunicator && _networkCommunicator->IsWaitingForResponse();
}

void StaticDataHelper::LoadStaticData(Base::Callback<void()> finished) {
  if (_isUpdateInProgress || !IsUpdateRequired()) {
    if (finished) finished();
    return;
  }
  _isUpdateInProgress = true;
  _mismatches = 0;
  _takenWithoutHash.Clear();
  ClearLoadedData();
  _onFinished = std::move(finished);
  DownloadDetailedCrc();
}

void StaticDataHelper::ClearLoadedData() {
  for (StoredData& stored : _localData)
    stored.IsLoaded = false;
}

void StaticDataHelper::DownloadDetailedCrc() {
  Send<Net::GetStaticDataCrcRequest>(_services, this)
      .Finally([this](const FlatBuffersNetworkResponse& response) {
        if (!response.IsGameStopped()) OnDetailedCrc();
      });
}

// If the server's list of tables is missing or empty, the last list remains valid. If there has
// never been a list, the tables on the device are used unchecked. Without any tables, the game
// restarts.
void StaticDataHelper::OnDetailedCrc() {
  _logger->Info("downloaded static data crc");
  CacheServerData();
  if (_serverData.empty() && _localData.empty()) {
    return IGameMaster::Reload(
        _services.ApplicationController(),
        Explain(_services, Trouble::Server, "the server has sent no list of static data"), true);
  }
  if (_serverData.empty()) {
    _logger->Warning("the server has sent no list of static data");
    return Finish();
  }
  RemoveOldFiles();
  _downloadingServerCrc = RemoteCrc();
  CheckLocalData(true);
}

void StaticDataHelper::CacheServerData() {
  _logger->Info("caching server data");
  const Tables::StaticDataCrc list = _services.DataRoot()->StaticDataCrc();
  const auto entries = list.Data();
  const auto sizes = list.Sizes();
  if (!entries.empty()) _serverData.Clear();
  for (size_t i = 0; i < entries.size(); ++i) {
    const std::string entry = entries[i].value_or("");
    const auto parts = Base::Split(entry, "/");
    const std::string_view name = parts[0];
    if (name.empty()) continue;
    if (!IsPlainName(name)) {
      _logger->Warning("refused a static table because of its name");
      continue;
    }
    _serverData[name] = {parts.size() > 1 ? std::string(parts[1]) : "",
                         i < sizes.size() ? sizes[i] : kAssumedSize};
  }
  std::vector<std::string> hashes;
  for (const auto& [name, server] : _serverData)
    hashes.push_back(server.Hash);
  _logger->Info("global crc from server data crc: " + Tables::GlobalCrc(std::move(hashes)) +
                "\nserver global crc: " + RemoteCrc());
}

void StaticDataHelper::RemoveOldFiles() {
  _logger->Info("removing old files");
  std::erase_if(_localData, [this](const StoredData& stored) {
    const ServerData* const server = _serverData.Find(stored.Name);
    if (server && IsSameHash(stored.Hash, server->Hash)) return false;
    TryRemoveFile(*_services.FileStorage(), FileOf(stored.Name));
    return true;
  });
}

void StaticDataHelper::CheckLocalData(bool isFirstCheck) {
  if (RemoteCrc() != _downloadingServerCrc) {
    _logger->Info("old static data crc, updating...");
    return DownloadDetailedCrc();
  }
  const std::vector<std::string> toUpdate = CrcToUpdate();
  const int64_t bytesLeft = SizeOf(toUpdate);
  if (isFirstCheck) _bytesToDownload = bytesLeft;
  _logger->Info(toUpdate.empty() ? "all data up to date"
                                 : "keys needs update:\n" + Base::Join(toUpdate, "\n"));
  if (toUpdate.empty()) {
    CalculateGlobalCrc();
    _logger->Info("no files to update");
    return Finish();
  }
  _localCrc.clear();
  _logger->Info(Base::Format("files to download: {0}", toUpdate.size()));
  const std::string next = GetNextDataToUpdate(toUpdate);
  NotifyLoadingState(next, bytesLeft);
  Download(next, bytesLeft);
}

int64_t StaticDataHelper::SizeOf(const std::vector<std::string>& names) const {
  int64_t size = 0;
  for (const std::string& name : names)
    size += _serverData.Get(name).Size;
  return size;
}

std::vector<std::string> StaticDataHelper::CrcToUpdate() {
  std::vector<std::string> names;
  for (const auto& [name, server] : _serverData) {
    const StoredData* const stored = FindStored(name);
    const bool isCurrent = server.Hash.empty() ? _takenWithoutHash.Contains(name)
                                               : stored && IsSameHash(stored->Hash, server.Hash);
    if (!isCurrent) names.push_back(name);
  }
  return names;
}

std::string StaticDataHelper::GetNextDataToUpdate(const std::vector<std::string>& toUpdate) const {
  const auto isFree = [&](const std::string& name) {
    return std::ranges::none_of(kDependencies, [&](const Dependency& dependency) {
      return dependency.Table == name &&
             std::ranges::find(toUpdate, dependency.NeedsFirst) != toUpdate.end();
    });
  };
  const auto next = std::ranges::find_if(toUpdate, isFree);
  return next == toUpdate.end() ? toUpdate.front() : *next;
}

void StaticDataHelper::Download(const std::string& name, int64_t bytesLeft) {
  if (!_networkCommunicator) {
    return IGameMaster::Reload(
        _services.ApplicationController(),
        Explain(_services, Trouble::Game, "broken settings for static data download"), false);
  }
  const Base::Callback<void(int64_t)> tell(
      this, [this, name](int64_t left) { NotifyLoadingState(name, left); });
  // Called on another thread. The download may transfer fewer bytes than the table has, so the
  // progress is scaled to the table's size.
  const auto tellProgress = [tell, dispatcher = _services.Dispatcher(), bytesLeft,
                             size = int64_t{_serverData.Get(name).Size}](
                                const Net::DownloadProgress& progress) {
    const int64_t total = progress.TotalBytesToDownload;
    const int64_t received = total > 0 ? size * progress.DownloadedBytes / total
                                       : std::min(size, progress.DownloadedBytes);
    dispatcher->TryExecuteOnMainThreadAsync([tell, left = bytesLeft - received] { tell(left); });
  };
  _networkCommunicator->SendRequest(
      std::make_shared<Net::GetStaticDataRequest>(*_services.LoginManager(), name,
                                                  _serverData.Get(name).Hash),
      {.ResponseReceived = {this,
                            [this, name](const auto& response) {
                              OnStaticDataDownloaded(name, response.get());
                            }},
       .OnProgress = tellProgress});
}

void StaticDataHelper::NotifyLoadingState(const std::string& name, int64_t bytesLeft) const {
  IGameMaster* const gameMaster = IGameMaster::FindGameMaster();
  if (!gameMaster) return;
  GameLoadingEventArgs args(GameLoadingState::DownloadingStaticData);
  args.Info = name;
  const int64_t downloaded = _bytesToDownload - bytesLeft;
  args.TotalBytes = _bytesToDownload;
  args.DownloadedBytes = downloaded;
  if (_bytesToDownload > 0) {
    args.Pct = static_cast<float>(downloaded) / static_cast<float>(_bytesToDownload);
  }
  gameMaster->LoadingStateChanged(args);
}

bool StaticDataHelper::IsExpected(const DataUpdatedNotification& table,
                                  const Net::INetworkRequest& request) {
  if (table.Name == Tables::Alert::TypeName) return true;  // the server may send an alert instead
  const auto* const wanted = dynamic_cast<const Net::GetStaticDataRequest*>(&request);
  if (!wanted || table.Name != wanted->StaticDataName()) return !wanted;
  return wanted->Hash().empty() || IsSameHash(Base::Sha1(table.Buffer), wanted->Hash());
}

void StaticDataHelper::OnStaticDataDownloaded(const std::string& name,
                                              const FlatBuffersNetworkResponse* response) {
  if (response && response->IsGameStopped()) return;
  const DataUpdatedNotification* table = nullptr;
  if (response) {
    const auto& all = response->Notifications();
    const auto found = std::ranges::find(all, name, &DataUpdatedNotification::Name);
    if (found != all.end()) table = &*found;
  }
  if (table) {
    _mismatches = 0;
    Store(name, table->Buffer, true);
    if (_serverData.Get(name).Hash.empty()) _takenWithoutHash[name] = 1;
    return CheckLocalData(false);
  }
  if (++_mismatches >= kMaxMismatches) {
    _services.NetworkSettings()->SwitchStaticDataUrl();
    return IGameMaster::Reload(
        _services.ApplicationController(),
        Explain(_services, Trouble::DamagedData, "static data doesn't match its hash: " + name),
        true);
  }
  _logger->Warning("static data doesn't match its hash", {name});
  DownloadDetailedCrc();  // the server's list of tables may be newer by now
}

void StaticDataHelper::Store(std::string name, std::vector<uint8_t> bytes, bool isLoaded) {
  _logger->Info("saving file: " + name);
  try {
    _services.FileStorage()->SaveFile(FileOf(name), bytes);
  } catch (const std::exception& error) {
    // The next start downloads the table again.
    _logger->Warning("cannot save " + name, {error.what()});
  }
  std::erase_if(_localData, [&](const StoredData& stored) { return stored.Name == name; });
  std::string hash = Base::Sha1(bytes);
  _localData.push_back({std::move(name), std::move(hash), std::move(bytes), isLoaded});
}

// Deletes tables that can't be read, since they would fail at every start. The next sync downloads
// them again.
void StaticDataHelper::LoadLocalData() {
  _logger->Info("loading local data start");
  std::vector<DataUpdatedNotification> loaded;
  std::erase_if(_localData, [&](StoredData& stored) {
    if (stored.IsLoaded) return false;
    try {
      if (StoreTable(*_services.DataRoot(), stored.Name, stored.Data)) {
        loaded.push_back({stored.Name, {}, true});
        stored.IsLoaded = true;
      }
      return false;
    } catch (const std::exception& error) {
      _logger->Error("cannot load static data", {stored.Name, error.what()});
      TryRemoveFile(*_services.FileStorage(), FileOf(stored.Name));
      return true;
    }
  });
  _logger->Info("loading local data finished");
  _services.DataRoot()->NotifyDataUpdated(loaded);
}

void StaticDataHelper::CalculateGlobalCrc() {
  std::vector<std::string> hashes;
  for (const StoredData& stored : _localData)
    hashes.push_back(stored.Hash);
  _localCrc = Tables::GlobalCrc(std::move(hashes));
  const std::string remote = RemoteCrc();
  const std::string both = "server global crc: " + remote + "\nclient global crc: " + _localCrc;
  _logger->Info(both);
  if (remote.empty()) {
    _logger->Info("static data global crc is empty");
  } else if (remote != _localCrc) {
    _logger->Warning("static data global crc is different",
                     {both + "\ncrc keys:\n" + ListDifferences()});
  }
}

std::string StaticDataHelper::ListDifferences() const {
  std::vector<const StoredData*> tables;
  for (const StoredData& stored : _localData)
    tables.push_back(&stored);
  std::ranges::sort(tables, {}, &StoredData::Hash);
  std::string report;
  for (size_t i = 0; i < tables.size(); ++i) {
    const StoredData& table = *tables[i];
    const ServerData* const server = _serverData.Find(table.Name);
    const std::string remote = server ? server->Hash : "";
    report += Base::Format("{0} = {1} -> {2} [{3}]\n", i, table.Name, table.Hash,
                           remote == table.Hash ? "==" : remote);
  }
  for (const auto& [name, server] : _serverData) {
    if (std::ranges::find(_localData, name, &StoredData::Name) != _localData.end()) continue;
    report += name + " -> " + server.Hash + " MISSING IN CLIENT\n";
  }
  return report;
}

void StaticDataHelper::Finish() {
  LoadLocalData();
  _syncedServerCrc = RemoteCrc();
  const auto finished = std::exchange(_onFinished, nullptr);
  if (finished) finished();
  _isUpdateInProgress = false;
}

void StaticDataHelper::OnApplicationReload(const Ostrel::Core::EventArgs& /*args*/) {
  _onFinished = nullptr;
}

void StaticDataHelper::ClearFiles() {
  _logger->Info("removing static data dir: " + std::string(DIR));
  _services.FileStorage()->RemoveDirectory(DIR, true);
}

void StaticDataHelper::ClearFiles(std::string_view name) {
  FileStorage& files = *_services.FileStorage();
  for (const std::string& path : files.GetAllFilesInDirectory(DIR, false)) {
    const std::string file = std::filesystem::path(path).filename();
    if (Base::ToLower(file).find(Base::ToLower(name)) == file.npos) continue;
    _logger->Info("removing file: " + path);
    TryRemoveFile(files, path);
  }
}

}  // namespace Brannick::Data
