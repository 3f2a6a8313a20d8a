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

// What scenes show but don't contain, such as pictures and materials. Its users share it, and it
// goes with the last of them. In components it is a field like any other, written as its name:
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

// The assets that scenes name. As long as one is used, everybody who names it gets the same; one
// that is not there yet is an empty one at first.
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
  // From now on the asset is what its name stands for.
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

template <std::derived_from<Asset> T>
std::string PrintField(const std::shared_ptr<T>& asset) {
  return asset ? asset->Name() : std::string();
}

}  // namespace Platform
