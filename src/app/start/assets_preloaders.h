#pragma once

#include <memory>
#include <vector>

#include "base/liveness.h"

namespace Ostrel::Vantic::Assets {
class AssetHandle;
}
namespace Brannick {
class ServiceLocator;
}

namespace Brannick::App {

// Loads the file that all screens share, and keeps it for the whole run.
class InitialAssetsPreloader : public Base::Living {
 public:
  explicit InitialAssetsPreloader(ServiceLocator& services) : _services(services) {}

  void PreloadAssets();
  bool AreAllAssetsPreloaded() const;

 private:
  using AssetHandle = Ostrel::Vantic::Assets::AssetHandle;

  ServiceLocator& _services;
  std::shared_ptr<AssetHandle> _shared;
};

// Loads files that the first screens need. They are released once they are loaded, but stay on the
// device and in the caches.
class AssetsPreloader : public Base::Living {
 public:
  using AssetHandle = Ostrel::Vantic::Assets::AssetHandle;
  using Handles = std::vector<std::shared_ptr<AssetHandle>>;

  explicit AssetsPreloader(ServiceLocator& services) : _services(services) {}
  virtual ~AssetsPreloader();

  void PreLoad();
  bool IsLoading() const { return !_toLoad.empty(); }

 protected:
  virtual Handles GetAssetsToLoad() = 0;
  virtual void OnHandleLoaded(AssetHandle& handle);

  ServiceLocator& _services;

 private:
  void OnAssetLoaded(AssetHandle& handle);

  Handles _toLoad;
};

// Loads the pictures and sounds of the player's defence team in the arena.
class HeroesPreloader final : public AssetsPreloader {
 public:
  using AssetsPreloader::AssetsPreloader;

 protected:
  Handles GetAssetsToLoad() override;
};

// Loads the welcome popups of events that the player hasn't seen yet.
class EventsPreloader final : public AssetsPreloader {
 public:
  using AssetsPreloader::AssetsPreloader;

 protected:
  Handles GetAssetsToLoad() override;
};

// Loads the background of the home screen, and keeps it for some seconds, until the screen requests
// it.
class HomeBackgroundPreloader final : public AssetsPreloader {
 public:
  using AssetsPreloader::AssetsPreloader;

 protected:
  Handles GetAssetsToLoad() override;
  void OnHandleLoaded(AssetHandle& handle) override;
};

}  // namespace Brannick::App
