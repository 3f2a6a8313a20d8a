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

// Loads the file that all screens share, which then stays for the whole run.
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

// Brings files to the device that the first screens need. Once loaded they are let go: they are at
// hand then, and in the caches.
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

// What is seen and heard of the heroes who defend the player's place in the arena.
class HeroesPreloader final : public AssetsPreloader {
 public:
  using AssetsPreloader::AssetsPreloader;

 protected:
  Handles GetAssetsToLoad() override;
};

// The popups of events that the player has yet to be told about.
class EventsPreloader final : public AssetsPreloader {
 public:
  using AssetsPreloader::AssetsPreloader;

 protected:
  Handles GetAssetsToLoad() override;
};

// Its file stays until the home screen has had time to ask for it.
class HomeBackgroundPreloader final : public AssetsPreloader {
 public:
  using AssetsPreloader::AssetsPreloader;

 protected:
  Handles GetAssetsToLoad() override;
  void OnHandleLoaded(AssetHandle& handle) override;
};

}  // namespace Brannick::App
