#pragma once

#include <functional>
#include <memory>
#include <string>

#include "framework/core/log/logger.h"
#include "framework/services/storage/local_data.h"
#include "platform/frame/routine.h"

namespace Ostrel::Vantic {
class FileStorage;
}

namespace Ostrel::Vantic::Assets {

// Copies the asset files that come with the game to the device, once for each version of the game.
class StreamingAssetsInstaller final : public Base::Living {
 public:
  // The setting has the version whose files are installed.
  StreamingAssetsInstaller(std::shared_ptr<Core::IOstrelLogger> logger,
                           std::shared_ptr<FileStorage> fileStorage,
                           LocalDataSetting<std::string>& installedVersion,
                           std::string gameVersion);

  // The progress goes from 0 to 1; it isn't called when there is nothing to do.
  Platform::Routine Install(std::function<void(float)> onProgress);

 private:
  const std::shared_ptr<Core::IOstrelLogger> _logger;
  const std::shared_ptr<FileStorage> _fileStorage;
  LocalDataSetting<std::string>& _installedVersion;
  const std::string _gameVersion;
};

}  // namespace Ostrel::Vantic::Assets
