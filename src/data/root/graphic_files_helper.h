#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_set>

#include "app/contract/forward.h"
#include "base/callback.h"
#include "base/liveness.h"
#include "base/ordered_map.h"
#include "data/tables/player/files.h"
#include "framework/services/assets/asset_interfaces.h"

namespace Brannick::Data {

// Keeps the list of downloadable files up to date. For each id, the list has the file in the
// device's quality.
class GraphicFilesHelper final : public Ostrel::Vantic::Assets::IAssetsVerifier,
                                 public Base::Living {
 public:
  // Functions that depend on the device.
  struct Device {
    Base::Callback<int32_t()> GraphicQuality;
    // Deletes the downloaded files whose names aren't in `currentNames`.
    Base::Callback<void(std::unordered_set<std::string> currentNames)> ClearOldFiles;
  };

  GraphicFilesHelper(ServiceLocator& services, Device device)
      : _services(services), _device(std::move(device)) {}

  // Calls `onFinished` when the list is up to date, or at once if an update is already running.
  void UpdateIfRequired(Base::Callback<void()> onFinished);
  bool IsUpdateRequired() const { return LocalUpdateTimestamp() != RemoteUpdateTimestamp(); }
  bool IsUpdateInProgress() const { return _updateInProgress; }
  // Returns the server's timestamp of the list that the client has. The next function returns the
  // timestamp of the server's latest list.
  int64_t LocalUpdateTimestamp() const { return _localUpdateTimestamp; }
  int64_t RemoteUpdateTimestamp() const;

  // Whether the name belongs to the file in its lowest quality.
  bool IsValidForLowestQuality(uint64_t fileId, std::string_view fileName) override;

 private:
  void RequestFiles(int32_t quality, Base::Callback<void(bool hasList)> onAnswer);
  void KeepLowestQualityFiles();
  void Restore(const Tables::FilesWithQuality& own) const;
  void Finish(bool hasList);

  ServiceLocator& _services;
  const Device _device;
  int64_t _localUpdateTimestamp = 0;
  int64_t _serverUpdateTimestamp = 0;  // RemoteUpdateTimestamp when the update began
  bool _updateInProgress = false;
  Base::Callback<void()> _onFinished;
  Base::OrderedMap<uint64_t, std::string> _lowestQualityFiles;
};

}  // namespace Brannick::Data
