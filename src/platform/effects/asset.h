#pragma once

#include <concepts>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "base/type_name.h"
#include "platform/frame/runtime.h"
#include "platform/scene/engine_object.h"

namespace Platform {

// Something that scenes show but don't contain, such as a picture or a material. Its users share
// it, and it is freed with the last of them. A component can have a field such as the following,
// whose value in a scene is the asset's name:
//
//   std::shared_ptr<Material> _lockedMaterial;
class Asset : public EngineObject {
 public:
  const std::string& Name() const { return _name; }
  void SetName(std::string name) { _name = std::move(name); }

 protected:
  Asset() = default;
  explicit Asset(std::string name) : _name(std::move(name)) {}

 private:
  std::string _name;
};

// Finds assets by the names that scenes use. While an asset is in use, everybody who asks for its
// name gets the same object. If there is no asset with a name, a new, empty one is created.
class NamedAssets : public RuntimeSystem {
 public:
  template <std::derived_from<Asset> T>
  static std::shared_ptr<T> Get(std::string_view name) {
    std::weak_ptr<Asset>& known =
        Runtime::Current().System<NamedAssets>().At(Base::TypeName<T>(), name);
    if (const std::shared_ptr<Asset> asset = known.lock())
      return std::static_pointer_cast<T>(asset);
    auto asset = std::make_shared<T>();
    asset->SetName(std::string(name));
    known = asset;
    return asset;
  }
  // Registers the asset under its name, in place of any other.
  template <std::derived_from<Asset> T>
  static void Add(const std::shared_ptr<T>& asset) {
    Runtime::Current().System<NamedAssets>().At(Base::TypeName<T>(), asset->Name()) = asset;
  }

 private:
  std::weak_ptr<Asset>& At(std::string_view type, std::string_view name);

  std::map<std::pair<std::string_view, std::string>, std::weak_ptr<Asset>> _known;
};

template <std::derived_from<Asset> T>
bool ParseField(std::string_view name, std::shared_ptr<T>& to) {
  to = name.empty() ? nullptr : NamedAssets::Get<T>(name);
  return true;
}

}  // namespace Platform
