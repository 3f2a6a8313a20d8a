#include "data/root/graphic_files_helper.h"

#include "app/contract/app_info.h"
#include "app/contract/game_master.h"
#include "app/contract/send.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/root/graphic_files_cache.h"
#include "data/root/trouble.h"
#include "data/tables/player/files.h"
#include "net/contract/network_communicator.h"
#include "net/requests/start_requests.h"

namespace Brannick::Data {
namespace {

constexpr int32_t kLowestQuality = 50;

}  // namespace

int64_t GraphicFilesHelper::RemoteUpdateTimestamp() const {
  return _services.DataRoot()->FilesUpdate().Ts();
}

void GraphicFilesHelper::UpdateIfRequired(Base::Callback<void()> onFinished) {
  if (_updateInProgress || !IsUpdateRequired()) {
    if (onFinished) onFinished();
    return;
  }
  _updateInProgress = true;
  _serverUpdateTimestamp = RemoteUpdateTimestamp();
  _onFinished = std::move(onFinished);
  RequestFiles(
      kLowestQuality, [this, own = _services.DataRoot()->FilesWithQuality()](bool hasList) {
        if (hasList) {
          KeepLowestQualityFiles();
          Restore(own);
        }
        RequestFiles(_device.GraphicQuality(), [this](bool hasOwnList) { Finish(hasOwnList); });
      });
}

void GraphicFilesHelper::RequestFiles(int32_t quality, Base::Callback<void(bool)> onAnswer) {
  const auto receive = [onAnswer = std::move(onAnswer)](
                           const std::shared_ptr<FlatBuffersNetworkResponse>& response) {
    if (response && response->IsGameStopped()) return;
    onAnswer(response && response->WasTypeUpdated<Tables::FilesWithQuality>());
  };
  _services.NetworkCommunicator()->SendRequest(
      std::make_shared<Net::GetFilesRequest>(LoginOf(_services), AppInfo::AppVersion(), quality),
      {.ResponseReceived = {this, receive}});
}

// Puts back `own`, the list of files in the device's quality, after the list for the lowest quality
// has replaced it. The client keeps using `own` if the server doesn't send a newer list.
void GraphicFilesHelper::Restore(const Tables::FilesWithQuality& own) const {
  if (own.Collection().empty()) return;
  const auto name = Tables::FilesWithQuality::TypeName;
  _services.DataRoot()->Store(name, own.ByteBuffer());
  _services.DataRoot()->NotifyDataUpdated({{.Name = std::string(name)}});
}

void GraphicFilesHelper::KeepLowestQualityFiles() {
  _lowestQualityFiles.Clear();
  for (const Tables::FileWithQuality& file : _services.DataRoot()->FilesWithQuality().Collection())
    _lowestQualityFiles[file.Id()] = file.Name().value_or("");
}

// Ends an update. If the client has no list at all, it can't load any pictures, so the game
// restarts. If the server has sent a new list, deletes old versions of downloaded files. Files that
// the new list no longer contains stay, because their ids are valid until the next start.
void GraphicFilesHelper::Finish(bool hasList) {
  if (!hasList && _services.DataRoot()->FilesWithQuality().Collection().empty()) {
    return IGameMaster::Reload(
        _services.ApplicationController(),
        Explain(_services, Trouble::Server, "the server has sent no list of pictures"), true);
  }
  _localUpdateTimestamp = _serverUpdateTimestamp;
  if (hasList && _device.ClearOldFiles) {
    _device.ClearOldFiles(_services.DataRoot()->GraphicFilesCache().GetCurrentFileNames());
  }
  _updateInProgress = false;
  const auto finished = std::exchange(_onFinished, nullptr);
  if (finished) finished();
}

bool GraphicFilesHelper::IsValidForLowestQuality(uint64_t fileId, std::string_view fileName) {
  const std::string* const name = _lowestQualityFiles.Find(fileId);
  return name && *name == fileName;
}

}  // namespace Brannick::Data
