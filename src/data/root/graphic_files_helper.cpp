#include "data/root/graphic_files_helper.h"

#include "app/contract/app_info.h"
#include "app/contract/send.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/root/graphic_files_cache.h"
#include "data/tables/player/files.h"
#include "net/requests/start_requests.h"

namespace Brannick::Data {
namespace {

constexpr int32_t LowestQuality = 50;

}  // namespace

int64_t GraphicFilesHelper::RemoteUpdateTimestamp() const {
  return _services.DataRoot()->FilesUpdate().Ts();
}

void GraphicFilesHelper::UpdateIfRequired(std::function<void()> onFinished) {
  if (_updateInProgress || !IsUpdateRequired()) {
    if (onFinished) onFinished();
    return;
  }
  _updateInProgress = true;
  _serverUpdateTimestamp = RemoteUpdateTimestamp();
  _onFinished = std::move(onFinished);
  RequestFiles(LowestQuality, [this, own = _services.DataRoot()->FilesWithQuality()](bool hasList) {
    if (hasList) {
      KeepLowestQualityFiles();
      Restore(own);
    }
    RequestFiles(_device.GraphicQuality(), [this](bool hasOwnList) { Finish(hasOwnList); });
  });
}

void GraphicFilesHelper::RequestFiles(int32_t quality, std::function<void(bool)> onAnswer) {
  Send<Net::GetFilesRequest>(_services, this, AppInfo::AppVersion(), quality)
      .Finally([onAnswer = std::move(onAnswer)](const FlatBuffersNetworkResponse& response) {
        if (response.IsGameStopped()) return;
        onAnswer(response.WasTypeUpdated<Tables::FilesWithQuality>());
      });
}

// The last list is the one that counts. Until the device's own one comes, or if it never does, that
// is the one it had.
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

// An answer without a list says nothing about the files of the device: they stay. So do those that
// have left the list, for their ids still stand for them until the game restarts.
void GraphicFilesHelper::Finish(bool hasList) {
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
