#pragma once

#include <memory>
#include <string>

#include "base/callback.h"
#include "base/liveness.h"
#include "framework/core/log/logger.h"
#include "framework/core/threading/background_worker.h"
#include "framework/services/storage/file_storage.h"
#include "framework/services/storage/local_data.h"
#include "platform/frame/routine.h"

namespace Ostrel::Vantic::Assets {

// Copies the asset files that come with the game to the device, once for each version of the game.
// Files that can't be copied are read from the package.
class StreamingAssetsInstaller final : public Base::Living {
 public:
  struct Services {
    std::shared_ptr<Core::IOstrelLogger> Logger;
    std::shared_ptr<Core::Threading::IBackgroundWorker> BackgroundWorker;
    std::shared_ptr<Vantic::FileStorage> FileStorage;
    LocalDataSetting<std::string>& InstalledVersion;
  };

  StreamingAssetsInstaller(const Services& services, std::string gameVersion);

  // `onProgress` receives values from 0 to 1, with a step for each file. It isn't called if there
  // is nothing to do.
  Platform::Routine Install(Base::Callback<void(float)> onProgress);

 private:
  struct Installation;

  const std::shared_ptr<Core::IOstrelLogger> _logger;
  const Services _services;
  const std::string _gameVersion;
};

}  // namespace Ostrel::Vantic::Assets
