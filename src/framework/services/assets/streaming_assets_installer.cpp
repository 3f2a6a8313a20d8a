/*
 * Copies the included files from the package to the directory for installed assets, once per game
 * version. `Install` starts a background job and then checks on it in each frame, reading its
 * progress from atomics in the shared `Installation`. The version is recorded only after a
 * complete run, so an interrupted one is repeated from the beginning.
 */
#include "framework/services/assets/streaming_assets_installer.h"

#include <atomic>

#include "base/format.h"
#include "framework/services/assets/assets_config.h"
#include "framework/services/assets/included_assets.h"
#include "platform/device/host.h"

namespace Ostrel::Vantic::Assets {

// The data and the work of the background job.
struct StreamingAssetsInstaller::Installation {
  void Run(const Core::Threading::IThreadRun& run) {
    try {
      // Removes the files of an earlier version first, because `StreamingAssetLoader` prefers
      // installed copies to the package.
      Files->RemoveDirectory(AssetsConfig::INSTALLED_ASSETS_DIR, true);
      for (const StreamingAssetInfo& asset : Assets) {
        // Leaves `IsComplete` false, so the version isn't recorded.
        if (run.IsShutdown()) return;
        Install(asset.FileName);
      }
      IsComplete = true;
    } catch (const std::exception& error) {
      Logger->Error("cannot install the included assets", {error.what()});
    }
  }

  void Install(const std::string& fileName) {
    const std::string packed = GetAssetPath(fileName);
    // A listed file that isn't in the package is skipped without an error and isn't counted.
    if (!Package.Has(packed)) return;
    Files->SaveFile(Base::Format("{0}/{1}", AssetsConfig::INSTALLED_ASSETS_DIR, fileName),
                    Package.Read(packed), Safety::PowerCut);
    ++InstalledCount;
  }

  const std::shared_ptr<Core::IOstrelLogger> Logger;
  const std::shared_ptr<FileStorage> Files;
  const Platform::PackedFiles Package;
  const std::vector<StreamingAssetInfo> Assets;
  std::atomic<size_t> InstalledCount = 0;
  std::atomic<bool> IsComplete = false;
  // Set when the job ends, even after a failure; `IsComplete` is set only on success.
  std::atomic<bool> IsOver = false;
};

StreamingAssetsInstaller::StreamingAssetsInstaller(const Services& services,
                                                   std::string gameVersion)
    : _logger(std::make_shared<Core::OstrelLoggerWrapper>(services.Logger, "INSTALLER")),
      _services(services),
      _gameVersion(std::move(gameVersion)) {}

Platform::Routine StreamingAssetsInstaller::Install(Base::Callback<void(float)> onProgress) {
  if (_gameVersion.empty() || _services.InstalledVersion.Get() == _gameVersion) co_return;
  const Platform::PackedFiles& package = Platform::Host::Current().Packed();
  const auto assets = GetAssetsPaths(package, *_logger);
  if (!assets) co_return;

  // Shared, so that the job keeps its data even if the coroutine is destroyed first.
  const std::shared_ptr<Installation> installation(
      new Installation{_logger, _services.FileStorage, package, *assets});
  onProgress(0);
  const auto job = _services.BackgroundWorker->TryExecuteOnBackgroundThread(
      [installation](auto&, const auto& run) {
        installation->Run(*run);
        installation->IsOver = true;
      },
      "StreamingAssetsInstaller.Install");
  size_t reported = 0;
  for (bool isOver = !job; !isOver;) {
    co_await Platform::NextFrame();
    // Read before the count. In the opposite order, files finished between the two reads could be
    // missed in the last pass.
    isOver = installation->IsOver;
    // Catches up on several files in one frame: with 2 of 4 files done, it reports 0.25 and then
    // 0.5. An empty list never gets to the division.
    while (reported < installation->InstalledCount)
      onProgress(static_cast<float>(++reported) / static_cast<float>(assets->size()));
  }
  // Skipped files leave the count short of the total, so the end is reported separately.
  onProgress(1);
  _logger->Info(Base::Format("installed assets count: {0}", reported));
  if (installation->IsComplete) _services.InstalledVersion.Set(_gameVersion);
}

}  // namespace Ostrel::Vantic::Assets
