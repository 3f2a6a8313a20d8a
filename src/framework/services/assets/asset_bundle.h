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

// Several assets in one zip file: NAME.tree is a template, NAME.png a sprite and NAME.skeleton the
// data of a skeleton. Trees name the other assets of their bundle, and a skeleton's materials take
// the pictures of their names. Where two assets share a name, it stands for the first one.
class AssetBundle {
 public:
  // On any thread: all that takes long is done here. Throws std::runtime_error with the reason when
  // this is no sound bundle.
  explicit AssetBundle(const std::vector<uint8_t>& file);
  AssetBundle(const AssetBundle&) = delete;
  AssetBundle& operator=(const AssetBundle&) = delete;
  ~AssetBundle();

  // Both on the main thread. A text with a mistake throws.
  std::shared_ptr<Platform::Asset> LoadAsset(std::string_view name);  // null when there is none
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
    std::shared_ptr<const void> Memory;  // that its unpacked file takes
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

// An open bundle together with the file name under which its closing is remembered. It is closed
// at the latest with this.
class AssetBundleWrapper {
 public:
  AssetBundleWrapper(AssetBundleUnloadHelper* unloadHelper, std::unique_ptr<AssetBundle> bundle,
                     std::string fileName);
  ~AssetBundleWrapper();

  bool IsValid() const { return _assetBundle != nullptr; }
  // As the bundle; nothing once it is closed.
  std::shared_ptr<Platform::Asset> LoadAsset(std::string_view name) const;
  std::vector<std::shared_ptr<Platform::Asset>> LoadAllAssets() const;
  // What was loaded stays good for those who hold it.
  void Unload();

 private:
  const Platform::Handle<AssetBundleUnloadHelper> _unloadHelper;
  std::unique_ptr<AssetBundle> _assetBundle;
  const std::string _fileName;
};

}  // namespace Ostrel::Vantic::Assets
