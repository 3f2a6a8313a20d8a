#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "framework/services/assets/asset_bundle_unload_helper.h"
#include "platform/effects/png.h"
#include "platform/scene/handle.h"

namespace Platform {
class Asset;
class Sprite;
}  // namespace Platform

namespace Ostrel::Vantic::Assets {

// A zip file of assets: NAME.tree is a template, NAME.png a sprite and NAME.skeleton the data of a
// skeleton. Templates refer to other assets of the bundle by name, and each material of a skeleton
// uses the picture with its name. If assets of different kinds share a name, references find the
// right kind, and LoadAsset returns the first one.
class AssetBundle {
 public:
  // Does all the slow work and may run on any thread. Throws std::runtime_error if the file isn't a
  // valid bundle.
  explicit AssetBundle(const std::vector<uint8_t>& file);
  AssetBundle(const AssetBundle&) = delete;
  AssetBundle& operator=(const AssetBundle&) = delete;
  ~AssetBundle();

  // These two functions are only for the main thread. They throw if a template or skeleton is
  // invalid.
  std::shared_ptr<Platform::Asset> LoadAsset(std::string_view name);  // null if there is none
  std::vector<std::shared_ptr<Platform::Asset>> LoadAllAssets();      // in the order of the file

 private:
  struct Tree {
    std::string Text;
  };
  struct Skeleton {
    std::string Text;
  };
  struct Entry {
    std::string Name;
    std::variant<Platform::Bitmap, Tree, Skeleton> Content;
    std::shared_ptr<const void> Memory;  // counts the unpacked file towards the memory limit
    std::shared_ptr<Platform::Asset> Loaded = {};
  };

  void AddEntry(Entry entry, const std::vector<uint8_t>& content);
  const std::shared_ptr<Platform::Asset>& Load(Entry& entry);
  std::shared_ptr<Platform::Asset> Make(const std::string& name, Platform::Bitmap& image);
  std::shared_ptr<Platform::Asset> Make(const std::string& name, const Tree& tree);
  std::shared_ptr<Platform::Asset> Make(const std::string& name, const Skeleton& skeleton);
  std::shared_ptr<Platform::Sprite> FindPicture(std::string_view name);

  std::vector<Entry> _entries;
};

// An open bundle. It is closed by Unload or by the destructor. The unload helper then makes sure
// that the file isn't opened again too soon.
class AssetBundleWrapper {
 public:
  AssetBundleWrapper(AssetBundleUnloadHelper* unloadHelper, std::unique_ptr<AssetBundle> bundle,
                     std::string fileName);
  ~AssetBundleWrapper();

  bool IsValid() const { return _assetBundle != nullptr; }
  // These functions work like those of AssetBundle, but return nothing once the bundle is closed.
  std::shared_ptr<Platform::Asset> LoadAsset(std::string_view name) const;
  std::vector<std::shared_ptr<Platform::Asset>> LoadAllAssets() const;
  // Assets that were loaded before remain valid.
  void Unload();

 private:
  const Platform::Handle<AssetBundleUnloadHelper> _unloadHelper;
  std::unique_ptr<AssetBundle> _assetBundle;
  const std::string _fileName;
};

}  // namespace Ostrel::Vantic::Assets
